/*
 * Checks that the template folder chosen last is stored in the settings, with the default folder
 * as fallback, and that a template set file is split into its texts, variables and default
 * template. Both tests work in a temporary folder.
 */
#include "core/quorvanesettings.h"
#include "project/templates.h"
#include "project/templatesetreader.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_Templates : public QObject
{
    Q_OBJECT

private slots:
    void lastFolder()
    {
        const QTemporaryDir folder;
        // Points the user's INI settings at an empty folder, so the first query finds nothing
        // stored and gives the default.
        QSettings::setPath(QSettings::IniFormat, QSettings::UserScope, folder.path());
        QCOMPARE(Templates::lastTemplateFolder(), Templates::defaultTemplatesFolder());
        Templates::setLastTemplateFolder(u"/gone"_s);
        QCOMPARE(Templates::lastTemplateFolder(), u"/gone"_s);
    }

    void description()
    {
        const QTemporaryDir folder;
        QFile file(folder.filePath(u"cpp.tt2set"_s));
        QVERIFY(file.open(QIODevice::WriteOnly));
        const QByteArray longLine(600, 'x');
        // A backslash keeps a section open across notes and blank lines. "NAME = x" therefore
        // continues the tooltip, and the name stays "Classes". "no keyword" is dropped, because
        // "b" ends without a backslash.
        file.write("NAME = Classes\n"
                   "TOOLTIP = first \\\n# note\n\nNAME = x \\\nlast\n"
                   "DESCRIPTION = "
                   + longLine
                   + " \\\nb\nno keyword\n"
                     "VARIABLES = \\\nAlpha \\\nBeta\n"
                     "DEFAULTTEMPLATE = ../main.tt2\n");
        file.close();

        QString name;
        QString toolTip;
        QString description;
        QStringList variables;
        QString defaultTemplate;
        QVERIFY(TemplateSetReader::readAll(file.fileName(), name, toolTip, description, variables,
                                           defaultTemplate));
        QCOMPARE(name, u"Classes"_s);
        QCOMPARE(toolTip, u"first NAME = x last"_s);
        QCOMPARE(description, QString::fromLatin1(longLine) + "\nb"_L1);
        QCOMPARE(variables, (QStringList{ QString(), u"Alpha"_s, u"Beta"_s }));
        // The path is only joined to the folder of the file, so "/../" stays in it.
        QCOMPARE(defaultTemplate, folder.path() + "/../main.tt2"_L1);
        QVERIFY(!TemplateSetReader::name(folder.filePath(u"none"_s), name));
    }
};

QTEST_GUILESS_MAIN(tst_Templates)
#include "tst_templates.moc"
