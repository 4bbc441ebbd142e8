/*
 * Checks how the resolver turns the path of a template set into a set applied to a project.
 * Depending on what lies in the folder, it takes the set as it is, refuses it because of its
 * version, offers or takes a sibling with a higher number, or hands over to a chooser. Each test
 * writes sets below a temporary folder, calls resolve() and compares the state of the project and
 * the titles of the messages shown. Answers to questions are laid down in Messages before the
 * call.
 */
#include "project/projectmodel.h"
#include "project/projectwriter.h"
#include "project/templatesetchooser.h"
#include "project/templatesetresolver.h"
#include "support/messages.h"
#include "support/testtemplates.h"

#include <QTemporaryDir>
#include <QTest>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

/// Chooses the set in the folder of that name.
struct Chooser final : TemplateSetChooser
{
    // The object is the current chooser for just as long as it lives, so its scope in a test
    // decides from when on somebody can choose.
    Chooser() { setCurrent(this); }
    ~Chooser() override { setCurrent(nullptr); }

    bool chooseTemplateSet(ProjectModel *project, const QMap<QString, QString> &variables) override
    {
        // The added "!" marks a value that came through the chooser, so a test can tell "Ann!"
        // from the "Ann" passed in by resolve().
        project->addProjectVariable({ u"Author"_s, {}, {}, TemplateSetVariable::String },
                                    variables.value(u"Author"_s) + "!"_L1);
        project->setTemplateSet(choice);
        // Without a choice it reports failure, and the resolver has to give up.
        return !choice.isEmpty();
    }

    QString choice;
};

class tst_TemplateSetResolver : public QObject
{
    Q_OBJECT

private slots:
    // Runs before each test and each data row, so sets and remembered versions do not carry over.
    void init()
    {
        m_pFolder = std::make_unique<QTemporaryDir>();
        m_pProject = std::make_unique<ProjectModel>();
    }
    void cleanup() { m_pProject.reset(); }

    void appliesTheSet()
    {
        const Messages messages;
        write(u"cpp"_s, 1);
        QVERIFY(resolve(u"cpp"_s));
        QCOMPARE(m_pProject->templateSet(), path(u"cpp"_s));
        QCOMPARE(m_pProject->defaultTemplate(), m_pFolder->filePath(u"cpp/main.tt2"_s));
        QCOMPARE(m_pProject->description(), u"Version 1"_s);
        QCOMPARE(m_pProject->variables().size(), 1);
        // The set declares no other. Its next version may.
        QCOMPARE(m_pProject->projectVariables().values(), QStringList(u"Ann"_s));
        // Old is not among the declared variables, but its value is still written behind Author.
        // Otherwise saving the project would lose it.
        QVERIFY(ProjectWriter(m_pProject.get())
                    .text()
                    .contains("PROJECTVARIABLES += Author = Ann \\\n    Old = x\n"_L1));
        QCOMPARE(messages.titles, QStringList());
    }

    void versions_data()
    {
        QTest::addColumn<QByteArray>("version");
        QTest::addColumn<QStringList>("messages");
        // A set without a number counts as too old. 1.3.1 is still accepted, while 1.4.0 asks for
        // a newer program.
        const QStringList tooOld{ u"TemplateSet is out of Date"_s };
        QTest::newRow("no number") << ""_ba << tooOld;
        QTest::newRow("too old") << "0.9.9"_ba << tooOld;
        QTest::newRow("newest") << "1.3.1"_ba << QStringList();
        QTest::newRow("too new") << "1.4.0"_ba << QStringList{ u"Quorvane is out of Date"_s };
    }
    void versions()
    {
        QFETCH(const QByteArray, version);
        QFETCH(const QStringList, messages);
        const Messages shown;
        // This line comes behind the "VERSIONNUMBER = 1.0.0" that write() puts into each set, and
        // the later one counts, even when it is empty.
        write(u"cpp"_s, 1, "VERSIONNUMBER = " + version);
        QCOMPARE(resolve(u"cpp"_s), messages.isEmpty());
        QCOMPARE(shown.titles, messages);
    }

    void newerVersion()
    {
        write(u"t2"_s, 2);
        write(u"t5"_s, 5);
        write(u"t3"_s, 3);
        // Three sets with higher folder numbers must not be offered: t8 asks for SDK 2.0.0, t9x
        // has more than a number behind the "t", and t7 is a copy cut to 100 bytes. That leaves 5
        // as the highest version, though t3 was written after it.
        write(u"t8"_s, 8, "SDKVERSIONNUMBER = 2.0.0");
        write(u"t9x"_s, 9);
        QVERIFY(QDir(m_pFolder->path()).mkpath(u"t7"_s));
        QVERIFY(QFile::copy(path(u"t2"_s), path(u"t7"_s)));
        QFile damaged(path(u"t7"_s));
        QVERIFY(damaged.resize(100));

        Messages messages;
        messages.answers = { Answer::No };
        messages.dontAskAgain = true;
        QVERIFY(resolve(u"t2"_s));
        QVERIFY(messages.texts.first().contains("\"Sample\" with version 2 but version 5"_L1));
        QCOMPARE(m_pProject->templateSet(), path(u"t2"_s));
        // The refused version is remembered in the project, so the next call asks nothing and the
        // count of titles stays at 1.
        QCOMPARE(m_pProject->checkedTemplateVersion(), 5);
        QVERIFY(resolve(u"t2"_s));
        QCOMPARE(messages.titles.size(), 1);

        // 5 is higher than the remembered 4, so the question comes back. Accepting it switches to
        // t5 and resets the remembered version to 0.
        m_pProject->setCheckedTemplateVersion(4);
        messages.answers = { Answer::Yes };
        QVERIFY(resolve(u"t2"_s));
        QCOMPARE(m_pProject->templateSet(), path(u"t5"_s));
        QCOMPARE(m_pProject->checkedTemplateVersion(), 0);
    }

    void missingVersion()
    {
        const Messages messages;
        write(u"t3"_s, 3);
        // t2 does not exist, so its successor t3 is taken without a question and only a message
        // tells of it.
        QVERIFY(resolve(u"t2"_s));
        QCOMPARE(messages.titles, QStringList{ u"TemplateSet for code generation updated"_s });
        QCOMPARE(m_pProject->templateSet(), path(u"t3"_s));
    }

    void missingSet()
    {
        const QString notFound = u"TemplateSet for code generation not found"_s;
        Messages messages;
        QVERIFY(!resolve(u"gone"_s)); // nobody can choose
        QCOMPARE(messages.takeTitles(), QStringList{ notFound });

        Chooser chooser;
        // No answer is laid down here, so the chooser is not used and only the first message
        // appears.
        QVERIFY(!resolve(u"gone"_s));
        QCOMPARE(messages.takeTitles(), QStringList{ notFound });

        messages.answers = { Answer::Yes };
        // The chosen set is missing as well, which gives a second message instead of another round
        // of choosing.
        chooser.choice = path(u"gone"_s);
        QVERIFY(!resolve(u"gone"_s));
        QCOMPARE(messages.takeTitles(), (QStringList{ notFound, u"Invalid TemplateSet"_s }));

        write(u"cpp"_s, 1);
        messages.answers = { Answer::Yes };
        chooser.choice = path(u"cpp"_s);
        QVERIFY(resolve(u"gone"_s));
        QCOMPARE(m_pProject->templateSet(), path(u"cpp"_s));
        // The value set by the chooser survives applying the set and is not overwritten with
        // "Ann".
        QCOMPARE(m_pProject->projectVariable(u"Author"_s), u"Ann!"_s);
    }

private:
    QString path(const QString &folder) const
    {
        return m_pFolder->filePath(folder + "/sample.tt2set"_L1);
    }

    // QVERIFY leaves only this function when it fails: the test is marked as failed but goes on
    // behind the call.
    void write(const QString &folder, int version, const QByteArray &more = {}) const
    {
        QVERIFY(QDir(m_pFolder->path()).mkpath(folder));
        const QByteArray number = QByteArray::number(version);
        QVERIFY(m_templates.write(path(folder),
                                  "NAME = Sample\nDESCRIPTION = Version " + number
                                      + "\nVERSIONNUMBER = 1.0.0\nTEMPLATEVERSIONNUMBER = " + number
                                      + "\nVARIABLES = [Prefix]\nPROJECTVARIABLES = [Author]\n"
                                        "MASTERTEMPLATE = main.tt2\n"
                                      + more));
    }

    // Makes a new resolver for each call, so what one call leaves for the next is in the project
    // or on disk.
    bool resolve(const QString &folder)
    {
        const QMap<QString, QString> variables{ { u"Author"_s, u"Ann"_s }, { u"Old"_s, u"x"_s } };
        return TemplateSetResolver(m_pProject.get(), variables).readTemplateSet(path(folder));
    }

    const TestTemplates m_templates;
    std::unique_ptr<QTemporaryDir> m_pFolder;
    std::unique_ptr<ProjectModel> m_pProject;
};

QTEST_MAIN(tst_TemplateSetResolver)
#include "tst_templatesetresolver.moc"
