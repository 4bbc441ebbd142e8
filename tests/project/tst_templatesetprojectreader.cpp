/*
 * Checks the parser for template set files on four levels: single lines fed to readLine(), the
 * list of faults for a whole text, the resolving of relative paths and the reading of files from
 * disk. The parser keeps the section opened last, so what a line means depends on the lines before
 * it. The tests for lines and faults therefore build short sequences in which a line follows a
 * section on purpose.
 */
#include "project/templatesetprojectreader.h"
#include "support/testtemplates.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_TemplateSetProjectReader : public QObject
{
    Q_OBJECT

private slots:
    void texts()
    {
        // "VERSIONNUMBER" as the value of TOOLTIP must not open a section. "NAME Sample" has no
        // "=", yet it opens one, and the next line gives the name. Blank lines and notes vanish
        // from the description, so "a", "", "# note", "b" become "a\nb". "3a" is no number and
        // leaves the 7 in place, and a second line does not replace the master template.
        const TemplateSetProject set = read(
            { "TOOLTIP = VERSIONNUMBER"_L1, "NAME Sample"_L1, "Second"_L1, "DESCRIPTION ="_L1,
              "a"_L1, ""_L1, "# note"_L1, "b"_L1, "VERSIONNUMBER = 1.2.3"_L1, "ignored"_L1,
              "TEMPLATEVERSIONNUMBER = 7"_L1, "TEMPLATEVERSIONNUMBER = 3a"_L1, "TEMPLATEFILES ="_L1,
              "a.tt2"_L1, "MASTERTEMPLATE = main.tt2"_L1, "other.tt2"_L1 });
        QCOMPARE(set.toolTip, u"VERSIONNUMBER"_s);
        QCOMPARE(set.name, u"Second"_s);
        QCOMPARE(set.description, u"a\nb"_s);
        QCOMPARE(set.version, VersionNumber(1, 2, 3));
        QCOMPARE(set.templateVersion, 7);
        // The first entry is empty because nothing stands behind the "=" of TEMPLATEFILES.
        QCOMPARE(set.templateFiles, (QStringList{ QString(), u"a.tt2"_s }));
        QCOMPARE(set.masterTemplate, u"main.tt2"_s);
    }

    void variables()
    {
        // The parts between the bars are name, description, example, type and short description.
        // An escaped bar does not split, and its backslash stays in the text. "no variable" has no
        // brackets and adds nothing, which leaves two model variables.
        const TemplateSetProject set
            = read({ "VARIABLES = [A|b\\|c|d|Bool|e]"_L1, "[B]"_L1, "no variable"_L1,
                     "PROJECTVARIABLES = [C|||Radio one two  three|]"_L1 });
        QCOMPARE(set.modelVariables.size(), 2);
        const TemplateSetVariable &first = set.modelVariables.first();
        QCOMPARE(first.name, u"A"_s);
        QCOMPARE(first.description, u"b\\|c"_s);
        QCOMPARE(first.example, u"d"_s);
        QCOMPARE(first.type, TemplateSetVariable::Bool);
        QCOMPARE(first.shortDescription(), u"e"_s);
        // "[B]" has only a name, which then serves as its short description.
        QCOMPARE(set.modelVariables.last().shortDescription(), u"B"_s);
        // The double space between "two" and "three" must not give an empty option.
        QCOMPARE(set.projectVariables.first().radioOptions,
                 (QStringList{ u"one"_s, u"two"_s, u"three"_s }));
    }

    void standardModelsAndSteps()
    {
        const TemplateSetProject set
            = read({ "STANDARDMODELS = ($MODELS)/base.ua [Alpha=1 | Beta = two = words | x]"_L1,
                     "b.ua"_L1, "POSTBUILDSTEPS = ExportXml  out.xml"_L1, "exportXml"_L1 });
        QCOMPARE(set.standardModels, (QStringList{ u"($MODELS)/base.ua"_s, u"b.ua"_s }));
        // Only the first "=" splits, so Beta keeps "two = words", and "x" without "=" is dropped.
        // "b.ua" has no brackets and adds no map: two models stand beside one map here, so the
        // lists need not have the same length.
        QCOMPARE(set.defaultVariables,
                 (QList{ QMap<QString, QString>{ { u"Alpha"_s, u"1"_s },
                                                 { u"Beta"_s, u"two = words"_s } } }));
        QCOMPARE(set.postBuildSteps().first(),
                 std::pair(TemplateSetProject::ExportXml, QStringList{ u"out.xml"_s }));
        // The names of steps are case-sensitive, so "exportXml" is unknown.
        QCOMPARE(set.postBuildSteps().last().first, TemplateSetProject::UnknownStep);
        QVERIFY(!set.exportXmlToCodeGenerationTarget());
    }

    void faults_data()
    {
        QTest::addColumn<QString>("line"); ///< behind a section for variables
        QTest::addColumn<QString>("fault");
        const auto row = [](const char *line, const char *fault) {
            QTest::newRow(line) << QString::fromLatin1(line) << QString::fromLatin1(fault);
        };
        row("[Short | | | Bool | Short names]", "");
        row("[Kind | | | Radio One Two]", "");
        row("[Short | | | Boolean]", "2: unknown type \"Boolean\"");
        row("[Short | | | Bool", "2: a variable has to stand between \"[\" and \"]\"");
        row("VARIABLES += [Short]", "2: expected \"=\" behind VARIABLES");
        row("STANDARDMODELS = a.ua [Short=true",
            "2: the variables of the model have no \"]\" at the end");
        row("STANDARDMODELS = a.ua [Prefix=A | Short=true]", "2: unknown variable \"Short\"");
        // Variables may be declared below the model that sets them, so names can be compared only
        // once the whole text is read.
        row("STANDARDMODELS = a.ua [Short=true]\nVARIABLES = [Short | | | Bool]", "");
        row("STANDARTMODELS = a.ua", "2: unknown keyword \"STANDARTMODELS\"");
        row("POSTBUILDSTEPS = Compile all", "2: unknown build step \"Compile\"");
        row("POSTBUILDSTEPS = ExportXmlToCodeGenerationTarget", "");
        row("MASTERTEMPLATE = main.tt2\nother.tt2", "3: the line belongs to no keyword");
    }
    void faults()
    {
        QFETCH(const QString, line);
        const QString text = "VARIABLES = [Prefix | | | String]\n"_L1 + line + u'\n';
        // Joining the faults makes a second, unexpected one fail the row too.
        QTEST(TemplateSetProjectReader::faults(text).join(u'\n'), "fault");
    }

    void absoluteFilename_data()
    {
        QTest::addColumn<QString>("path");
        QTest::addColumn<QString>("expected");
        // Needs the application object, which QTEST_GUILESS_MAIN creates before the tests run.
        const QString program = QCoreApplication::applicationDirPath();
        QTest::newRow("program") << u"($TEMPLATES)/cpp/../main.tt2"_s
                                 << program + "/templates/main.tt2"_L1;
        // Relative paths start at the folder of the set, here /opt/q/templates/cpp, and "." and
        // ".." are resolved: "../common/x.tt2" becomes /opt/q/templates/common/x.tt2.
        QTest::newRow("parent") << u"../common/x.tt2"_s << u"/opt/q/templates/common/x.tt2"_s;
        QTest::newRow("below") << u"sub/./y.tt2"_s << u"/opt/q/templates/cpp/sub/y.tt2"_s;
        QTest::newRow("absolute") << u"/abs/z.tt2"_s << u"/abs/z.tt2"_s;
    }
    void absoluteFilename()
    {
        QFETCH(const QString, path);
        TemplateSetProject set;
        set.fileName = u"/opt/q/templates/cpp/set.tt2set"_s;
        QTEST(set.absoluteFilename(path), "expected");
    }

    void signedFile()
    {
        const TestTemplates templates;
        const QTemporaryDir folder;
        const QString fileName = folder.filePath(u"a.tt2set"_s);
        QVERIFY(templates.write(fileName, "TEMPLATEFILES = a.tt2\n"));
        TemplateSetProjectReader reader;
        QVERIFY(reader.readTemplateSetProject(fileName));
        // The same reader reads a second file while TEMPLATEFILES was the last section of the
        // first. "b.tt2" must not end up in that list, and the "\r" of the line ends must not end
        // up in the name.
        QVERIFY(templates.write(fileName, "b.tt2\r\nNAME = b\r\n"));
        const auto set = reader.readTemplateSetProject(fileName);
        QCOMPARE(set->templateFiles, QStringList()); // no section is open at the start of a file
        QCOMPARE(set->name, u"b"_s);
        QVERIFY(!reader.readTemplateSetProject(QString()));
    }

private:
    // Uses one reader for all lines, because the open section has to last from one line to the
    // next.
    static TemplateSetProject read(const QStringList &lines)
    {
        TemplateSetProject set;
        TemplateSetProjectReader reader;
        for (const QString &line : lines)
            reader.readLine(line, &set);
        return set;
    }
};

QTEST_GUILESS_MAIN(tst_TemplateSetProjectReader)
#include "tst_templatesetprojectreader.moc"
