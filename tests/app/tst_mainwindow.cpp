/*
 * Opens a small project from disk in a real main window, triggers its commands, and compares
 * titles, messages, nodes and files with what is expected. The bytes of the model files are made
 * once from nodes in memory; before each test they are written again and loaded into a new window.
 * Messages records the titles of message boxes and holds the answers to them. A modal dialog
 * blocks the command that opens it, so its handling is queued beforehand with a timer. Models are
 * addressed by row or namespace index: 0 is the base model, 1 is "a" and 2 is "b".
 */
#include "app/mainwindow.h"
#include "app/nodesearch.h"
#include "app/outputedit.h"
#include "app/projectlifecycle.h"
#include "core/savefile.h"
#include "dialogs/project/dialogfindgraphicsnode.h"
#include "modelfiles/binaryexporter.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/treeviewproject.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/filecontent.h"
#include "support/messages.h"
#include "support/testtemplates.h"
#include "support/user.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

#include <QCheckBox>
#include <QFileDialog>
#include <QLineEdit>
#include <QMenu>
#include <QStatusBar>
#include <QTemporaryDir>
#include <QTest>
#include <QTimer>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

/// Works with a project that has a base model and the models "a" and "b", as its users do.
class tst_MainWindow : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // Keeps the iteration order of hashes the same in each run, so that files can be compared
        // byte for byte.
        QHashSeed::setDeterministicGlobalSeed();
        QVERIFY(QDir(m_folder.path()).mkpath(u"tmp"_s));
        QVERIFY(QDir(m_folder.path()).mkpath(u"out"_s));
        // Copies of unsaved models then land below the test's own folder, where
        // closingAsksForEachModel() counts them.
        qputenv("TMPDIR", QFile::encodeName(path(u"tmp"_s)));
        // The order matters: it gives the indexes 0, 1 and 2 that the tests use in their NodeIds.
        const QStringList uris{ u"http://opcfoundation.org/UA/"_s, u"urn:a"_s, u"urn:b"_s };
        for (const QString &uri : uris)
            UaNodeId::createNamespaces(uri);
        BaseModel::create();
        // Both models get a node with the same identifier and the same name, so that only the
        // namespace index tells 1:5001 from 2:5001.
        for (quint16 index = 1; index <= 2; ++index)
            BaseModel::addChild(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), ZuVideNode::Object,
                                { 5001, index }, u"Pump"_s, BaseNodeId::BaseObjectType);
        // Taken before clearLoadedModels(), while the nodes that go into the files still exist.
        m_modelFiles = { { u"base.ua"_s, BinaryExporter::fileContent(0) },
                         { u"a.ua"_s, BinaryExporter::fileContent(1) },
                         { u"b.ua"_s, BinaryExporter::fileContent(2) } };
        clearLoadedModels();
        QVERIFY(m_templates.write(path(u"set.tt2set"_s),
                                  "VERSIONNUMBER = 1.0.0\nMASTERTEMPLATE = main.tt2\n"));
        // Writes one file per generated model, named after it, with "x" as its only line.
        QVERIFY(
            m_templates.write(path(u"main.tt2"_s), "% file \"${ModelFilename}.txt\"\nx\n% end\n"));
    }
    void init()
    {
        // The folder is shared by all tests, so files that an earlier one has changed are put
        // back. Files with other names, such as q.tt2pro, stay where they are.
        for (const auto &[name, bytes] : m_modelFiles.asKeyValueRange())
            QCOMPARE(saveFile(path(name), bytes), QString());
        // The base model is loaded but not listed under GENERATE, so only "a" and "b" produce
        // output.
        QCOMPARE(saveFile(path(u"p.tt2pro"_s),
                          "PROJECTNAME = Plant\nTEMPLATESET = set.tt2set\n"
                          "MODELS += base.ua \\\n    a.ua \\\n    b.ua\n"
                          "OUTPUTPATH = out\nGENERATE += a.ua \\\n    b.ua\n"),
                 QString());
        m_pWindow = std::make_unique<MainWindow>();
        // Has to exist before the project is opened, so that messages from loading are recorded as
        // well.
        m_pMessages = std::make_unique<Messages>();
        m_pWindow->lifeCycle()->checkClearLoad(path(u"p.tt2pro"_s));
        QVERIFY(MainWindow::currentProject());
    }
    void cleanup()
    {
        // The project is cleared while its window and Messages still exist; only then do these go.
        m_pWindow->lifeCycle()->clearProject(false);
        m_pWindow.reset();
        m_pMessages.reset();
    }

    void opensAndClears()
    {
        QCOMPARE(m_pWindow->windowTitle(), u"Plant - Velmora Quorvane"_s);
        const auto *nodes = m_pWindow->findChild<TreeView *>();
        const auto *project = m_pWindow->findChild<TreeViewProject *>();
        QCOMPARE(nodes->selectedNode().data().toString(), u"Objects"_s);
        QVERIFY(project->model());
        QVERIFY(isEnabled(Command::Compile));
        QVERIFY(isEnabled(Command::SaveAll));
        QVERIFY(!isEnabled(Command::CancelGeneration));
        QVERIFY(isEnabled(Command::DeleteNode));

        // Nothing has been changed, so clearing succeeds without any message.
        QVERIFY(m_pWindow->lifeCycle()->clearProject(true));
        QVERIFY(!MainWindow::currentProject());
        // The views belong to the window and outlive the project, so the pointers from above are
        // still good; only their models are gone.
        QVERIFY(!nodes->model() && !project->model());
        QVERIFY(!isEnabled(Command::Compile));
        QVERIFY(!isEnabled(Command::SaveAll));
        QCOMPARE(m_pMessages->takeTitles(), QStringList());

        // The menu is found by its title, and its first entry has to lead back to the project that
        // was just cleared.
        const QList<QMenu *> menus = m_pWindow->findChildren<QMenu *>();
        const auto recent = std::ranges::find(menus, u"Recent Projects"_s, &QMenu::title);
        QVERIFY(recent != menus.end());
        (*recent)->actions().constFirst()->trigger();
        QVERIFY(MainWindow::currentProject());
    }

    void savesUnderAnotherName()
    {
        // The folder "missing" does not exist, so writing fails, and the window has to keep its
        // old project name and file.
        m_pWindow->lifeCycle()->saveProjectAs(path(u"missing/q.tt2pro"_s));
        QCOMPARE(m_pWindow->windowTitle(), u"Plant - Velmora Quorvane"_s);
        QCOMPARE(MainWindow::currentProject()->projectFile(), path(u"p.tt2pro"_s));

        m_pWindow->lifeCycle()->saveProjectAs(path(u"q.tt2pro"_s));
        QCOMPARE(m_pWindow->windowTitle(), u"q - Velmora Quorvane"_s);
        QVERIFY(content(u"q.tt2pro"_s).contains("PROJECTNAME = q\n"));
        // Both attempts are in this list: the first one failed, the second one made q.tt2pro.
        QCOMPARE(m_pMessages->takeTitles(),
                 (QStringList{ u"Output error"_s, u"Project cloned."_s }));

        // The dialog takes "2" for a suffix, and does not know that the file is there.
        const QString asked = u"Project already exists"_s;
        // The first "Plant 1.2" creates the file and the second one meets it. "q" meets the
        // q.tt2pro from above, with and without its suffix.
        for (const auto &[name, title] :
             { std::pair(u"Plant 1.2"_s, u"Project cloned."_s), std::pair(u"Plant 1.2"_s, asked),
               std::pair(u"q"_s, asked), std::pair(u"q.tt2pro"_s, asked) }) {
            chooseFile(name);
            m_pWindow->commands().action(Command::SaveProjectAs)->trigger();
            QCOMPARE(m_pMessages->takeTitles(), QStringList(title));
        }
        QVERIFY(content(u"Plant 1.2.tt2pro"_s).contains("PROJECTNAME = Plant 1.2\n"));
    }

    // With "discard" the bad path does no harm, since nothing is written. "cancel" and "cannot
    // save" end at the first model, so the second one is not asked about and the window stays
    // open.
    void closingAsksForEachModel_data()
    {
        QTest::addColumn<QList<Answer>>("answers");
        QTest::addColumn<bool>("isWritable");
        QTest::addColumn<bool>("isClosed");
        QTest::addColumn<int>("questions");
        QTest::newRow("save") << QList{ Answer::Save, Answer::Save } << true << true << 2;
        QTest::newRow("discard") << QList{ Answer::Discard, Answer::Discard } << false << true << 2;
        QTest::newRow("cancel") << QList{ Answer::Cancel } << true << false << 1;
        QTest::newRow("cannot save") << QList{ Answer::Save } << false << false << 1;
    }
    void closingAsksForEachModel()
    {
        QFETCH(const QList<Answer>, answers);
        QFETCH(const bool, isWritable);
        QFETCH(const bool, isClosed);
        QFETCH(const int, questions);
        change(1);
        change(2);
        // A path in a folder that does not exist makes saving fail without relying on file
        // permissions, which some accounts may ignore.
        if (!isWritable)
            MainWindow::currentProject()->modelNode(path(u"a.ua"_s))->setFileName(missingFile());
        m_pMessages->answers = answers;
        QCOMPARE(m_pWindow->close(), isClosed);
        QCOMPARE(m_pMessages->takeTitles().count(u"Save Changes"_s), questions);
        // The copies that change() has caused must be gone once the window is closed, and must
        // still be there if it stays open.
        QCOMPARE(QDir(path(u"tmp/velmora/quorvane"_s)).entryList({ u"*.ua"_s }).isEmpty(),
                 isClosed);
    }

    void savesWhatItCan()
    {
        change(1);
        change(2);
        // Only "a" cannot be written. This must not keep "b" from being saved, and "a" has to stay
        // marked as modified, which keeps the command enabled.
        MainWindow::currentProject()->modelNode(path(u"a.ua"_s))->setFileName(missingFile());
        m_pWindow->commands().action(Command::SaveAll)->trigger();
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(1));
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(2));
        QVERIFY(content(u"b.ua"_s) != m_modelFiles.value(u"b.ua"_s));
        QVERIFY(isEnabled(Command::SaveAll));

        // With its proper path back, "a" can be saved on the second attempt. Nothing is left to
        // save then, until the next change enables the command again.
        MainWindow::currentProject()->models().at(1)->setFileName(path(u"a.ua"_s));
        m_pWindow->commands().action(Command::SaveAll)->trigger();
        QVERIFY(!isEnabled(Command::SaveAll));
        change(1);
        QVERIFY(isEnabled(Command::SaveAll));
    }

    void tellsWhatItNeverSaves()
    {
        ModelLocking::createInstace()->setPermanentlyLockedModel(1);
        change(1);
        // The file of a permanently locked model keeps its bytes, yet the model no longer counts
        // as modified. The line in the output is what tells the user about it.
        m_pWindow->commands().action(Command::SaveAll)->trigger();
        QCOMPARE(content(u"a.ua"_s), m_modelFiles.value(u"a.ua"_s));
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(1));
        QVERIFY(m_pWindow->findChild<OutputEdit *>()->toPlainText().contains("a.ua is perm"_L1));
    }

    /// The NodeSet file stays, and so does a model file that belongs to something else.
    void nodeSetGetsModelFile()
    {
        ProjectModelNodeModel *model = MainWindow::currentProject()->models().at(1);
        // Model "a" now claims to come from b.xml. The matching name b.ua belongs to model "b", so
        // a number is added and the file becomes b-2.ua.
        model->setFileName(path(u"b.xml"_s));
        change(1);
        const QByteArray other = BinaryExporter::fileContent(2);
        m_pWindow->commands().action(Command::SaveAll)->trigger();
        QCOMPARE(model->fileName(), path(u"b-2.ua"_s));
        QCOMPARE(content(u"b.ua"_s), other);
        // The project file has to name the new model file, or the next opening would look for the
        // old one.
        QVERIFY(content(u"p.tt2pro"_s).contains("b-2.ua"));
        // There was no b.xml on disk to begin with, so this shows that saving did not write one.
        QVERIFY(!QFile::exists(path(u"b.xml"_s)));
    }

    void generatesAndLetsNothingElseHappen()
    {
        int started = 0;
        QAction *save = m_pWindow->commands().action(Command::SaveProjectAs);
        // Ends the connection when the test function returns. It is declared after the counter and
        // so destroyed before it, which keeps the lambda from touching a dead variable in
        // cleanup().
        const QObject untilTheEnd;
        // Counts how often the action reports a change while it is disabled; one run has to give
        // exactly 1.
        connect(save, &QAction::changed, &untilTheEnd,
                [&] { started += save->isEnabled() ? 0 : 1; });
        m_pWindow->commands().action(Command::Compile)->trigger();
        QCOMPARE(started, 1);
        QVERIFY(save->isEnabled());
        QCOMPARE(content(u"out/a.txt"_s), "x\n"_ba);
        QCOMPARE(content(u"out/b.txt"_s), "x\n"_ba);
    }

    void closingEndsTheRun()
    {
        // Earlier runs leave a.txt and b.txt here. Without them, any file found at the end must
        // come from this run.
        QVERIFY(QDir(path(u"out"_s)).removeRecursively() && QDir().mkpath(path(u"out"_s)));
        m_pWindow->show();
        // Queued first, because trigger() returns only when the run is over; the close gets its
        // turn when the run handles events.
        QTimer::singleShot(0, m_pWindow.get(), &QWidget::close);
        m_pWindow->commands().action(Command::Compile)->trigger();
        QVERIFY(!m_pWindow->isVisible());
        QCOMPARE(QDir(path(u"out"_s)).entryList(QDir::Files), QStringList());
    }

    void selectedModel()
    {
        auto *tree = m_pWindow->findChild<TreeViewProject *>();
        const ProjectModelNodeModel *model = MainWindow::currentProject()->models().at(1);
        // The first child of the project's row holds the models, one row for each.
        const QModelIndex models = tree->model()->index(0, 0, tree->model()->index(0, 0));
        tree->setCurrentIndex(models); // no model
        m_pWindow->commands().action(Command::ExportXml)->trigger();
        QCOMPARE(QDir(m_folder.path()).entryList({ u"*.xml"_s }), QStringList());

        select(1);
        m_pWindow->commands().action(Command::ExportXml)->trigger();
        QVERIFY(content(u"a.xml"_s).contains("urn:a"));
        // A file that does not look like an export stands in the way now, and exporting again must
        // leave it alone.
        QCOMPARE(saveFile(path(u"a.xml"_s), "<!-- mine -->"), QString());
        m_pWindow->commands().action(Command::ExportXml)->trigger();
        QCOMPARE(content(u"a.xml"_s), "<!-- mine -->"_ba);
        // A former list of nodes is replaced by one that contains 5001, while the text "mine"
        // stays, so there the search for 5001 has to fail.
        for (const QByteArray &former : { "a,1,Object\n"_ba, "mine"_ba }) {
            QCOMPARE(saveFile(path(u"a.csv"_s), former), QString());
            m_pWindow->commands().action(Command::ExportNodeIds)->trigger();
            QCOMPARE(content(u"a.csv"_s).contains("5001"), former != "mine");
        }

        m_pWindow->commands().action(Command::DontGenerate)->trigger();
        QVERIFY(!model->generate());
        // The choice is only in memory so far. The file still begins its list with a.ua, and
        // SaveAll turns that into b.ua.
        QVERIFY(content(u"p.tt2pro"_s).contains("GENERATE += a.ua"));
        m_pWindow->commands().action(Command::SaveAll)->trigger();
        QVERIFY(content(u"p.tt2pro"_s).contains("GENERATE += b.ua"));
    }

    void findsNodes()
    {
        const auto *tree = m_pWindow->findChild<TreeView *>();
        // The search starts from the view of types, although the pumps hang below the Objects
        // folder.
        m_pWindow->commands().action(Command::ViewTypes)->trigger();
        m_pWindow->commands().action(Command::FindNode)->trigger();
        auto *dialog = m_pWindow->findChild<DialogFindGraphicsNode *>();
        const QWidget *middle = m_pWindow->centralWidget(); // where the graph shows the node
        QVERIFY(!dialog->geometry().contains(middle->mapToGlobal(middle->rect().center())));
        // Accepting the dialog starts the search but does not close it, so the same dialog serves
        // all the searches below.
        const auto find = [&](const QString &text) {
            dialog->findChild<QLineEdit *>()->setText(text);
            dialog->accept();
            return UaInformationModel::node(tree->selectedNode());
        };
        QCOMPARE(find(u"2:5001"_s), ZuVideNode::findNode({ 5001, 2 }));
        // Gives the message only if the selection is still on 2:5001. If a failed search moves it,
        // the empty string makes the comparison fail.
        const auto complaint = [&](const QString &text) {
            return find(text) == ZuVideNode::findNode({ 5001, 2 })
                ? m_pWindow->statusBar()->currentMessage()
                : QString();
        };
        QCOMPARE(complaint(u" no thing "_s), u"No node has the BrowseName no thing."_s);
        QCOMPARE(complaint(u"2:5002"_s), u"There is no node 2:5002."_s);

        // Nodes that nothing holds have no row, and are passed over.
        BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Pump"_s);
        BaseModel::add(ZuVideNode::Object, { 2, 1 }, u"Loose"_s);
        // The selection goes from 2:5001 to 1:5001, although the loose node 1:1 has the same name.
        // The spaces around the text do not count.
        QCOMPARE(find(u" Pump "_s), ZuVideNode::findNode({ 5001, 1 }));
        // The only node of this name has no row, so the selection stays on 1:5001 and the status
        // bar gives the reason.
        QCOMPARE(find(u"Loose"_s), ZuVideNode::findNode({ 5001, 1 }));
        QCOMPARE(m_pWindow->statusBar()->currentMessage(),
                 u"The node Loose has no place in the tree."_s);
        QVERIFY(dialog->isVisible());

        QVERIFY(QTest::qWaitForWindowActive(dialog));
        User::click(dialog, u"Cancel"_s);
        // After Cancel the command brings back the same dialog object, and Return in its focused
        // field must not close it.
        m_pWindow->commands().action(Command::FindNode)->trigger();
        QVERIFY(QTest::qWaitForWindowActive(dialog));
        QTest::keyClick(dialog->focusWidget(), Qt::Key_Return);
        QVERIFY(dialog->isVisible());
    }

    void findsWhatIsTypedBeforeTheDialogIsActive()
    {
        m_pWindow->show();
        QVERIFY(QTest::qWaitForWindowActive(m_pWindow.get()));
        m_pWindow->commands().action(Command::FindNode)->trigger();
        auto *dialog = m_pWindow->findChild<DialogFindGraphicsNode *>();
        QVERIFY(!dialog->isActiveWindow());
        // The dialog is open but not active yet, so the key still arrives at the main window. It
        // has to end up in the search field, in front of the "u" that the dialog receives itself.
        QTest::keyClick(m_pWindow->windowHandle(), Qt::Key_P);
        QVERIFY(QTest::qWaitForWindowActive(dialog));
        QTest::keyClick(dialog->windowHandle(), Qt::Key_U);
        QCOMPARE(dialog->findChild<QLineEdit *>()->text(), u"pu");
    }

    void keysOfAnImpossibleCommandDoNothing()
    {
        User::show(m_pWindow.get());
        auto *tree = m_pWindow->findChild<TreeView *>();
        ZuVideNode *node = ZuVideNode::findNode({ 5001, 2 });
        QVERIFY(tree->showNode(node));
        tree->setFocus();
        QVERIFY(!isEnabled(Command::Back));
        // A disabled command does not take its shortcut, so the key goes on to the tree, where
        // Left could collapse the node or move to its parent. The selection must stay.
        QTest::keyClick(tree, Qt::Key_Left, Qt::AltModifier);
        QCOMPARE(UaInformationModel::node(tree->selectedNode()), node);
    }

    void showsChosenNamespaces()
    {
        const auto *tree = m_pWindow->findChild<TreeView *>();
        // Runs inside the dialog's own event loop, since the command below does not return before
        // the dialog is closed.
        QTimer::singleShot(0, this, [] {
            auto *dialog = qobject_cast<QDialog *>(QApplication::activeModalWidget());
            const QList<QCheckBox *> boxes = dialog->findChildren<QCheckBox *>();
            // Takes out namespace 1. The last box stands for all the others together, so it is now
            // neither on nor off.
            boxes.at(1)->click();
            QCOMPARE(boxes.last()->checkState(), Qt::PartiallyChecked);
            dialog->accept();
        });
        m_pWindow->commands().action(Command::SelectNamespaces)->trigger();
        QAbstractItemModel *model = tree->model();
        // The tree model loads children on demand, so they have to be fetched before they are
        // counted.
        model->fetchMore(model->index(0, 0));
        QCOMPARE(model->rowCount(model->index(0, 0)), 1); // the other pump

        m_pWindow->commands().action(Command::ViewTypes)->trigger();
        m_pWindow->findChild<NodeSearch *>()->sltFindNode(u"1:5001"_s);
        QCOMPARE(m_pWindow->statusBar()->currentMessage(),
                 u"The node 1:5001 is hidden: the tree does not show its namespace."_s);
    }

    void removesModels()
    {
        const ZuVideNode *type
            = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 10, 1 }, u"PumpType"_s);
        // The pump of "b" now has a type from "a", so "a" cannot be removed, whatever the user
        // might answer.
        ZuVideNode::findNode({ 5001, 2 })->setTypeDefinitionId(type->nodeId());
        for (const int row : { 0, 1 }) { // all need the base model, and the last one needs "a"
            select(row);
            m_pWindow->commands().action(Command::RemoveModel)->trigger();
            QCOMPARE(m_pMessages->takeTitles(), QStringList(u"Cannot remove model."_s));
        }

        // Plain references go only when the user agrees, and never those of a locked model.
        ZuVideNode *pump = ZuVideNode::findNode({ 5001, 2 });
        pump->setTypeDefinitionId(BaseNodeId::BaseObjectType);
        // With the type changed back, this reference is all that ties "b" to "a".
        pump->addReference(ZuVideNode::findNode({ 5001, 1 }), BaseNodeId::GeneratesEvent);
        // The first pass asks, and without an answer nothing is removed. The lock set at the end
        // of that pass makes the second one refuse without asking, because the reference in "b"
        // could not be taken out.
        for (const QString &title : { u"Remove Model"_s, u"Cannot remove model."_s }) {
            select(1);
            m_pWindow->commands().action(Command::RemoveModel)->trigger();
            QCOMPARE(m_pMessages->takeTitles(), QStringList(title));
            QVERIFY(ZuVideNode::findNode({ 5001, 1 }));
            ModelLocking::createInstace()->lockModel(2);
        }
        ModelLocking::createInstace()->unlockModel(2);

        // The same holds for BrowseNames.
        delete pump->reference({ 5001, 1 }, BaseNodeId::GeneratesEvent, false);
        // The node stays in namespace 2, but its name now belongs to namespace 1, which ties "b"
        // to "a" again. Without consent the name has to keep that index.
        pump->setBrowseName({ u"Pump"_s, 1 });
        select(1);
        m_pWindow->commands().action(Command::RemoveModel)->trigger();
        QCOMPARE(m_pMessages->takeTitles(), QStringList(u"Remove Model"_s));
        QCOMPARE(pump->browseName().namespaceIndex(), 1);

        change(2);
        select(2);
        // No other model needs "b", so the only question is about its unsaved change: Cancel keeps
        // all three models, Discard leaves two.
        m_pMessages->answers = { Answer::Cancel };
        m_pWindow->commands().action(Command::RemoveModel)->trigger();
        QCOMPARE(MainWindow::currentProject()->models().size(), 3);
        m_pMessages->answers = { Answer::Discard };
        m_pWindow->commands().action(Command::RemoveModel)->trigger();
        QCOMPARE(MainWindow::currentProject()->models().size(), 2);
        QVERIFY(!ZuVideNode::findNode({ 5001, 2 }));
        QVERIFY(QFile::exists(path(u"b.ua"_s)));
        // Removing takes the model out of the project but leaves b.ua on disk. The project file
        // itself is now unsaved, and it names b.ua until SaveAll has run.
        QVERIFY(isEnabled(Command::SaveAll));
        m_pWindow->commands().action(Command::SaveAll)->trigger();
        QVERIFY(!content(u"p.tt2pro"_s).contains("b.ua"));
    }

    void readsModelsAgain()
    {
        // QFile::copy() does not overwrite, so a file of this name has to go first.
        QFile::remove(path(u"other.ua"_s));
        QVERIFY(QFile::copy(path(u"a.ua"_s), path(u"other.ua"_s)));
        const QString name = ZuVideNode::findNode({ 5001, 1 })->browseName().name();
        change(1);
        select(1);
        // No answer is queued, so the question is not agreed to and "Pumpx" stays.
        m_pWindow->commands().action(Command::UpdateFromFile)->trigger(); // keeps the changes
        QCOMPARE(m_pMessages->takeTitles(), QStringList(u"Model modified"_s));
        QVERIFY(ZuVideNode::findNode({ 5001, 1 })->browseName().name() != name);

        m_pMessages->answers = { Answer::Yes };
        chooseFile(u"other.ua"_s);
        m_pWindow->commands().action(Command::UpdateFromFile)->trigger();
        QCOMPARE(ZuVideNode::findNode({ 5001, 1 })->browseName().name(), name);
        // The content came from other.ua, but the model still belongs to a.ua and will be saved
        // there.
        QCOMPARE(MainWindow::currentProject()->models().at(1)->fileName(), path(u"a.ua"_s));
    }

    /// Saving the models that build on it must not write over what another program has made.
    void keepsTheFileThatItShallRead()
    {
        // A node of "b" below a node of "a" makes "b" build on "a", so reading "a" again concerns
        // both.
        BaseModel::addChild(ZuVideNode::findNode({ 5001, 1 }), ZuVideNode::Object, { 5002, 2 },
                            u"Motor"_s, BaseNodeId::BaseObjectType);
        change(1);
        change(2);
        select(1);
        m_pMessages->answers = { Answer::Yes, Answer::Yes, Answer::Yes };
        chooseFile(u"a.ua"_s);
        m_pWindow->commands().action(Command::UpdateFromFile)->trigger();
        // The name "Pumpx" existed only in memory. Had "a" been saved on the way, the file would
        // have lost the bytes that are to be read.
        QCOMPARE(content(u"a.ua"_s), m_modelFiles.value(u"a.ua"_s));
        QCOMPARE(ZuVideNode::findNode({ 5001, 1 })->browseName().name(), u"Pump"_s);
        // The unsaved change of "b" is dropped along with that of "a".
        QCOMPARE(ZuVideNode::findNode({ 5001, 2 })->browseName().name(), u"Pump"_s);
    }

    /// An unsaved reference may name a NodeId that goes with the other unsaved changes.
    void dropsWhatRefersToDroppedChanges()
    {
        change(1);
        change(2);
        ZuVideNode::findNode({ 5001, 2 })
            ->addReference(ZuVideNode::findNode({ 5001, 1 }), BaseNodeId::GeneratesEvent);
        select(1);
        // One answer for two questions: the dependencies are accepted, but the loss of the changes
        // is not, so both models stay as they are.
        m_pMessages->answers = { Answer::Yes };
        m_pWindow->commands().action(Command::UpdateFromFile)->trigger(); // keeps the changes
        QCOMPARE(m_pMessages->takeTitles(),
                 (QStringList{ u"Model dependencies"_s, u"Model modified"_s }));
        // The text has to name both models, since both would lose changes.
        QVERIFY(m_pMessages->texts.last().contains("urn:a"_L1)
                && m_pMessages->texts.last().contains("urn:b"_L1));
        QCOMPARE(ZuVideNode::findNode({ 5001, 2 })->browseName().name(), u"Pumpx"_s);

        m_pMessages->answers = { Answer::Yes, Answer::Yes };
        chooseFile(u"a.ua"_s);
        m_pWindow->commands().action(Command::UpdateFromFile)->trigger();
        // The references to the parent and to the type definition are left; the unsaved one to
        // 1:5001 is gone.
        QCOMPARE(ZuVideNode::findNode({ 5001, 2 })->references().size(), 2);
        QCOMPARE(content(u"b.ua"_s), m_modelFiles.value(u"b.ua"_s));
    }

    /// Locked models stay as they are.
    void repairsModels()
    {
        const auto *output = m_pWindow->findChild<OutputEdit *>();
        // Both models get the same three cases: a node that nothing refers to, one reached only as
        // an event source, and a method that wrongly has a type definition.
        for (const quint16 index : { 1, 2 }) {
            BaseModel::add(ZuVideNode::Object, { 9, index }, u"Lost"_s);
            ZuVideNode::findNode({ 5001, index })
                ->addReference(BaseModel::add(ZuVideNode::Object, { 7, index }, u"Source"_s),
                               BaseNodeId::HasEventSource); // not in the tree, but hierarchical
            ZuVideNode *method
                = BaseModel::addChild(ZuVideNode::findNode({ 5001, index }), ZuVideNode::Method,
                                      { 8, index }, u"Start"_s, BaseNodeId::BaseObjectType);
            QCOMPARE(method->references().size(), 2);
        }
        select(2);
        m_pWindow->commands().action(Command::LockModel)->trigger();
        m_pWindow->commands().action(Command::FindUnreferencedNodes)->trigger();
        // Ending with 1:9 means that nothing from the locked model is listed after it.
        QVERIFY(output->toPlainText().endsWith("\nUnreferenced node Lost (1:9)\n"_L1));
        ZuVideNode *user = BaseModel::add(ZuVideNode::Variable, { 11, 1 }, u"Level"_s);
        ZuVideNode::findNode({ 5001, 1 })->addReference(user, BaseNodeId::HasComponent);
        // Nothing refers to this data type by a reference, but a variable uses it, so it has to
        // survive. It shares the name "Lost" with the node that goes, so the name cannot decide.
        user->setDataTypeId(BaseModel::add(ZuVideNode::DataType, { 10, 1 }, u"Lost"_s)->nodeId());
        m_pWindow->commands().action(Command::RemoveUnreferencedNodes)->trigger();
        QVERIFY(ZuVideNode::findNode({ 10, 1 }));
        QVERIFY(!ZuVideNode::findNode({ 9, 1 }));
        QVERIFY(ZuVideNode::findNode({ 9, 2 }));
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(1));

        // In the open model the method keeps only the reference to its parent, so 2 becomes 1; in
        // the locked one it stays at 2.
        m_pWindow->commands().action(Command::RemoveTypesOfMethods)->trigger();
        QCOMPARE(ZuVideNode::findNode({ 8, 1 })->references().size(), 1);
        QCOMPARE(ZuVideNode::findNode({ 8, 2 })->references().size(), 2);
    }

private:
    /// One of the models in the project's tree.
    void select(int row) const
    {
        // Rows follow the order of MODELS in the project file: 0 is base.ua, 1 is a.ua and 2 is
        // b.ua.
        auto *tree = m_pWindow->findChild<TreeViewProject *>();
        const QModelIndex models = tree->model()->index(0, 0, tree->model()->index(0, 0));
        tree->setCurrentIndex(tree->model()->index(row, 0, models));
    }
    /// In the file dialog that the next command opens.
    void chooseFile(const QString &name)
    {
        // The path is captured by value, since the timer fires after this function has returned
        // and the name may be gone.
        QTimer::singleShot(0, this, [file = path(name)] {
            auto *dialog = qobject_cast<QFileDialog *>(QApplication::activeModalWidget());
            dialog->selectFile(file);
            // accept() is protected in QFileDialog, so it is called by name through the
            // meta-object.
            QMetaObject::invokeMethod(dialog, "accept");
        });
    }
    [[nodiscard]] QString path(const QString &name) const { return m_folder.filePath(name); }
    // No test creates this folder, so saving to this path fails.
    [[nodiscard]] QString missingFile() const { return path(u"missing/a.ua"_s); }
    [[nodiscard]] bool isEnabled(Command command) const
    {
        return m_pWindow->commands().action(command)->isEnabled();
    }
    [[nodiscard]] QByteArray content(const QString &name) const { return fileContent(path(name)); }

    /// The copy for a crash is written when the event loop runs again.
    static void change(quint16 index)
    {
        // Each call adds one "x", so "Pump" becomes "Pumpx", and the namespace is then reported as
        // modified.
        ZuVideNode *node = ZuVideNode::findNode({ 5001, index });
        node->setBrowseName({ node->browseName().name() + u'x', index });
        ModifiedNamespaces::getInstance()->namespaceMofified(index);
        QCoreApplication::processEvents();
    }

    QTemporaryDir m_folder;
    TestTemplates m_templates;
    // The original bytes by file name, used both to restore the files before each test and to tell
    // whether a file has been written.
    QMap<QString, QByteArray> m_modelFiles;
    std::unique_ptr<MainWindow> m_pWindow;
    std::unique_ptr<Messages> m_pMessages;
};

QTEST_MAIN(tst_MainWindow)
#include "tst_mainwindow.moc"
