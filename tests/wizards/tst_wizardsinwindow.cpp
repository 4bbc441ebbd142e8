/*
 * Drives the project wizards and the short new-project dialog through a real main window and
 * checks what ends up on disk and in the loaded project. Each test first registers an answer for
 * the coming dialog, then triggers the command or load that opens it; the answer fills in the
 * pages while that call is still running. Afterwards the test compares file names, namespace
 * indexes, recorded messages and trace text. Settings, project folder, window and recorders are
 * made anew for each test, and the project is cleared before the window goes.
 */
#include "app/mainwindow.h"
#include "app/projectlifecycle.h"
#include "core/filepaths.h"
#include "core/quorvanesettings.h"
#include "dialogs/project/dialogaddexistingmodel.h"
#include "dialogs/project/dialognewproject.h"
#include "support/basemodel.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/testproject.h"
#include "support/tracelines.h"
#include "wizards/wizarduser.h"

#include <QDirIterator>
#include <QProcess>

using namespace Qt::StringLiterals;
using namespace User;
using Answer = UserMessage::Answer;

/// Both wizards as the window runs them, with the official models and the shipped template set.
class tst_WizardsInWindow : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Settings are cleared before the window is built, so nothing a previous test stored can
        // reach the new one.
        SettingsStore().clear();
        // Set before the folder and the window are made, because it affects only temporary paths
        // worked out after this point.
        qputenv("TMPDIR", QFile::encodeName(m_temp.path()));
        m_folder.emplace();
        m_window.emplace();
        m_messages.emplace();
        m_trace.emplace();
    }
    void cleanup()
    {
        // Has to come first: the life cycle is reached through the window, and the message and
        // trace recorders are still in place while the project closes. The resets then run in the
        // reverse order of init().
        m_window->lifeCycle()->clearProject(false);
        m_trace.reset();
        m_messages.reset();
        m_window.reset();
    }

    void leadsToCodeThatCompiles()
    {
        run(Command::NewProject, [this](QWizard *wizard) {
            nameProject(wizard, u"Plant One"_s, m_folder->path());
            QVERIFY(button(wizard, u"C++ classes"_s)->isChecked());
            goOn(wizard);
            QCOMPARE(modelRows(wizard).size(), 38);
            const WizardWidgetModel *base = modelRows(wizard).constFirst();
            QVERIFY(base->isChosen() && !base->isEnabled());

            // One tick has wider effects: the Di model becomes chosen along with Robotics, and the
            // IA row has to be in view because it now needs a prefix as well.
            tick(modelRow(wizard, ".Robotics."));
            QVERIFY(modelRow(wizard, ".Di.")->isChosen());
            QVERIFY(!modelRow(wizard, ".IA.")->visibleRegion().isEmpty());
            // The way forward is checked before each entry, so one missing prefix is enough to
            // block the page: first both are missing, then only that of Robotics. The dots around
            // the name keep "IA" from matching inside a longer word.
            for (const char *name : { "IA", "Robotics" }) {
                QVERIFY(!canGoOn(wizard));
                type(prefix(modelRow(wizard, "."_ba + name + '.')), QString::fromLatin1(name));
            }
            goOn(wizard);
            QCOMPARE(wizard->focusWidget(), field(wizard, "modelName"));
            QVERIFY(!canGoOn(wizard));
            const auto *empty = field<QLineEdit>(wizard->currentPage(), "NamespacePrefix");
            QCOMPARE(empty->placeholderText(), u"Required");
            enter(wizard, "NamespacePrefix", u"Plant"_s);
            goOn(wizard);
        });
        QCOMPARE(files(), (QStringList{ u"plant_one.tt2pro"_s, u"plant_one.ua"_s }));
        // Index 0 is skipped. The rest are DI at 1, IA at 2, Robotics at 3 and the project's own
        // model at 4, which is why the new type below goes into namespace 4.
        QCOMPARE(namespaces().mid(1),
                 (QStringList{ u"http://opcfoundation.org/UA/DI/"_s,
                               u"http://opcfoundation.org/UA/IA/"_s,
                               u"http://opcfoundation.org/UA/Robotics/"_s,
                               u"http://example.org/Plant_One/"_s }));
        QCOMPARE(m_window->windowTitle(), u"Plant One - Velmora Quorvane"_s);

        addType(TestProject::node("Robotics/", 1004), 4);
        QTRY_VERIFY(QDirIterator(m_temp.path(), { u"plant_one.ua"_s }, QDir::Files,
                                 QDirIterator::Subdirectories)
                        .hasNext()); // the copy for a crash
        m_window->commands().action(Command::Compile)->trigger();
        QVERIFY2(m_trace->text().contains("8 files written"_L1), qPrintable(m_trace->text()));
        QVERIFY(files().contains("plant_one.xml"_L1));
        QVERIFY(fileContent(path(u"Plant.h"_s)).contains("ArmType"));
        // Lies beside the generated header, so the quoted include is found without an include
        // path.
        QVERIFY(writeFile(path(u"use.cpp"_s), "#include \"Plant.h\"\n"));
        // Only the syntax is checked, so nothing is linked, but a warning counts as an error. A
        // compiler that can't be started also fails here, since execute() then returns a negative
        // value.
        QCOMPARE(QProcess::execute(u"c++"_s,
                                   { u"-std=c++17"_s, u"-Wall"_s, u"-Werror"_s, u"-fsyntax-only"_s,
                                     path(u"use.cpp"_s) }),
                 0);
    }

    void allModelsKeepTheirIndexes()
    {
        run(Command::NewProject, [this](QWizard *wizard) {
            nameProject(wizard, u"all"_s, m_folder->path());
            goOn(wizard);
            int number = 0;
            for (const WizardWidgetModel *row : modelRows(wizard)) {
                // An earlier tick may already have chosen this row as a dependency, and a further
                // click would toggle it.
                if (!row->isChosen())
                    tick(row);
                if (!row->isStandard())
                    type(prefix(row), u"N%1"_s.arg(++number));
            }
            goOn(wizard);
            enter(wizard, "NamespacePrefix", u"All"_s);
            goOn(wizard);
        });
        const QStringList created = namespaces();
        // The 38 models offered plus the project's own.
        QCOMPARE(created.size(), 39);
        // Reads the project back from disk, so the next comparison shows that the saved order
        // gives each namespace its old index.
        m_window->lifeCycle()->checkClearLoad(path(u"all.tt2pro"_s));
        QCOMPARE(namespaces(), created);
        QVERIFY(!m_trace->text().contains("Incomple reference"_L1));
        QVERIFY(!m_messages->titles.contains("Save Changes"_L1));
    }

    void cancelKeepsTheOpenProject_data()
    {
        QTest::addColumn<bool>("isFinished");
        QTest::newRow("on the last page") << false;
        QTest::newRow("in the save question") << true;
    }
    void cancelKeepsTheOpenProject()
    {
        QFETCH(const bool, isFinished);
        QVERIFY(m_window->lifeCycle()->loadProject(writeProject()));
        const ProjectModel *project = ProjectModel::current();
        // Gives namespace 1 an unsaved change, so that finishing the wizard leads to the save
        // question.
        addType(ZuVideNode::findNode(BaseNodeId::BaseObjectType), 1);
        const QStringList before = files() + namespaces();

        // Used up only in the row that finishes the wizard; the other row stops on the last page
        // and no question comes.
        m_messages->answers = { Answer::Cancel };
        run(Command::NewProject, [=, this](QWizard *wizard) {
            nameProject(wizard, u"other"_s, m_folder->path());
            goOn(wizard);
            goOn(wizard);
            enter(wizard, "NamespacePrefix", u"Other"_s);
            if (isFinished)
                goOn(wizard);
        });
        QCOMPARE(m_messages->titles.count("Save Changes"_L1), isFinished ? 1 : 0);
        QCOMPARE(m_window->lifeCycle()->project(), project);
        QCOMPARE(ProjectModel::current(), project);
        QCOMPARE(files() + namespaces(), before);
        // The change is still marked as unsaved: cancelling neither saved nor dropped it.
        QCOMPARE(TestProject::takeModified(), QList<quint16>{ 1 });
    }

    void mendsAProjectWhoseSetIsGone()
    {
        const QString file = writeProject();
        // The template set now points nowhere, and output goes to the project folder itself, where
        // files() can see it. The appended lines give the AMB model the prefix "Own", hence
        // "Own.h" at the end.
        const QByteArray broken
            = fileContent(file).replace("($TEMPLATES)/cpp/cpp", "gone").replace("generated", ".")
            + "\nVARIABLES += Opc.Ua.AMB.NodeSet2.ua: NamespacePrefix=Own;\n"
              "GENERATE += Opc.Ua.AMB.NodeSet2.ua\n";
        QVERIFY(writeFile(file, broken));
        // Declining the repair makes the load fail and must leave the file byte for byte as it
        // was.
        m_messages->answers = { Answer::Abort };
        QVERIFY(!m_window->lifeCycle()->loadProject(file));
        QCOMPARE(fileContent(file), broken);

        m_messages->answers = { Answer::Yes };
        // Registered before the load, which opens the wizard itself. Nothing is typed, so both
        // pages must already be complete from what the project file holds.
        const NextDialog<QWizard> user([](QWizard *wizard) {
            QCOMPARE(QGuiApplication::overrideCursor()->shape(), Qt::ArrowCursor);
            goOn(wizard);
            goOn(wizard);
        });
        QVERIFY(m_window->lifeCycle()->loadProject(file));
        QVERIFY(ProjectModel::isStandardNamespace(0));
        QVERIFY(fileContent(file).contains("TEMPLATESET = ($TEMPLATES)/cpp/cpp.tt2set"));
        m_window->commands().action(Command::Compile)->trigger();
        QVERIFY(files().contains("Own.h"_L1));
    }

    void projectSettingsAreSaved()
    {
        const QString file = writeProject();
        QVERIFY(m_window->lifeCycle()->loadProject(file));
        run(Command::ProjectSettings, [this](QWizard *wizard) {
            QVERIFY(!canGoOn(wizard) && field(wizard, "missingFolder")->isVisible());
            enter(wizard, "outputPath", u"."_s); // from the project's folder
            goOn(wizard);
            // The base model's prefix can't be edited, so it is the empty AMB prefix that holds
            // the page back.
            QVERIFY(!prefix(modelRows(wizard).constFirst())->isEnabled());
            QVERIFY(!canGoOn(wizard));
            type(prefix(modelRow(wizard, ".AMB.")), u"Assets"_s);
            goOn(wizard);
        });
        // Loading again makes the checks below read saved values, not those left in memory. The
        // relative "." must come back as the project's folder.
        m_window->lifeCycle()->checkClearLoad(file);
        QCOMPARE(ProjectModel::variableValue(u"NamespacePrefix"_s, 1), u"Assets"_s);
        QCOMPARE(QDir(ProjectModel::current()->outputPath()), QDir(m_folder->path()));
        QCOMPARE(m_messages->titles, QStringList());
    }

    void shortDialogMakesAProjectAndAsksForItsFirstModel()
    {
        // Both answers are registered up front, because the second dialog opens within the same
        // sltNewProject() call.
        const NextDialog<DialogNewProject> first([this](QDialog *dialog) {
            show(dialog);
            type(field(dialog, "fileName"), path(u"short"_s));
            // Return in the first field moves on to the project name instead of accepting the
            // dialog; with that name empty, Ok only shows the hint.
            QTest::keyClick(dialog->focusWidget(), Qt::Key_Return);
            QCOMPARE(dialog->focusWidget(), field(dialog, "projectName"));
            click(dialog, u"Ok"_s);
            QVERIFY(field(dialog, "missing")->isVisible());
            type(field(dialog, "projectName"), u"Short"_s);
            QTest::keyClick(dialog->focusWidget(), Qt::Key_Return);
        });
        const NextDialog<DialogAddExistingModel> second([](QDialog *dialog) {
            browse(field<QAbstractButton>(dialog, "browse"),
                   FilePaths::installedModels() + "/Opc.Ua.NodeSet2.ua"_L1);
            click(okButton(dialog));
        });
        m_window->lifeCycle()->sltNewProject();
        QCOMPARE(m_messages->texts, QStringList());
        QVERIFY(m_window->lifeCycle()->informationModel());
        // "short" was typed without a suffix, and the dialog added it.
        QCOMPARE(ProjectModel::current()->projectFile(), path(u"short.tt2pro"_s));
        QVERIFY(ProjectModel::current()->defaultTemplate().endsWith("/cpp/main.tt2"_L1));
    }

private:
    void run(Command command, const std::function<void(QWizard *)> &answer)
    {
        // Must exist before the trigger, which returns only after the wizard has been dealt with.
        // A failed QVERIFY inside the answer leaves just that function, so the test itself carries
        // on.
        const NextDialog<QWizard> user(answer);
        m_window->commands().action(command)->trigger();
        QVERIFY(user.came());
    }
    static QWidget *prefix(const WizardWidgetModel *row) { return field(row, "NamespacePrefix"); }
    QString path(const QString &name) const { return m_folder->filePath(name); }
    // Bare names in sorted order, without subfolders, so callers can compare whole lists.
    QStringList files() const { return QDir(m_folder->path()).entryList(QDir::Files); }
    QString writeProject() const
    {
        return TestProject::writeProject(m_folder->path(),
                                         { .copies = { u"Opc.Ua.AMB.NodeSet2.ua"_s } });
    }
    // The position in the list is the namespace index, so comparing two lists also compares the
    // order.
    static QStringList namespaces()
    {
        QStringList uris;
        for (int index = 0; index < UaNodeId::namespaceNumber(); ++index)
            uris.append(UaNodeId::namespaceUri(quint16(index)));
        return uris;
    }
    // The supertype may belong to another namespace; the new type gets its id in the one given by
    // index, which is then reported as modified.
    static void addType(ZuVideNode *supertype, quint16 index)
    {
        BaseModel::addSubtype(supertype->nodeId(), { 90001, index }, u"ArmType"_s);
        ModifiedNamespaces::createInstance()->namespaceMofified(index);
    }

    QTemporaryDir m_temp;
    // Replaced in each init(), which deletes the previous test's folder, whereas m_temp lasts as
    // long as the test object.
    std::optional<QTemporaryDir> m_folder;
    std::optional<MainWindow> m_window;
    std::optional<Messages> m_messages;
    std::optional<TraceLines> m_trace;
};

QTEST_MAIN(tst_WizardsInWindow)
#include "tst_wizardsinwindow.moc"
