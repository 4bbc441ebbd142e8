/*
 * Drives an example window through the commands that add, rename, compress, publish, export and
 * remove models, then compares tree rows, files, messages and nodes with what is expected. Each
 * test gets its own window from init(). The callback handed to confirm() or addModel() fills in
 * the dialog, and their result tells whether the command was accepted. Nodes, namespaces and the
 * current project are reached through static functions, so the tests look at them without going
 * through the window. Where a test calls reopen(), the checks after it see what was kept in the
 * files and not what was still in memory.
 */
#include "core/filepaths.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/models/modelpublisher.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"
#include "support/examplewindow.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

#include <QDateTimeEdit>
#include <QLabel>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

// The file names also serve as the expected texts of the model rows, where a trailing star marks a
// model with unsaved changes.
static const QString base = u"Opc.Ua.NodeSet2.ua"_s;
static const QString greenhouse = u"greenhouse.ua"_s;
static const QString di = u"Opc.Ua.Di.NodeSet2.ua"_s;
static const QString autoId = u"Opc.Ua.AutoID.NodeSet2.ua"_s;
static const QString diUri = u"http://opcfoundation.org/UA/DI/"_s;
static const QString newUri = u"http://example.org/DI2/"_s;

/// Adds models to the greenhouse example and changes them, as users do.
class tst_ModelCommands : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // Fixes the order in which QHash is walked, so that results which depend on it are the
        // same in each run.
        QHashSeed::setDeterministicGlobalSeed();
        // Tokyo is nine hours ahead of UTC and has no summer time, so a date that is wrongly taken
        // as local time differs from the expected one on whatever machine the tests run.
        qputenv("TZ", "Asia/Tokyo");
    }
    void init() { m_pApp = std::make_unique<ExampleWindow>(); }
    // Destroys the window before init() builds the next one. The assignment in init() alone would
    // build the new window while the old one still existed.
    void cleanup() { m_pApp.reset(); }

    // DI goes in at index 1 and pushes greenhouse from 1 to 2. The export taken beforehand from
    // row 1 must equal the later one from row 2, so the move may not show in the exported node
    // set.
    void addsAStandardModelBelowAnother()
    {
        const QByteArray exported = exportOf(1, "greenhouse.xml");
        QVERIFY(m_pApp->confirm(Command::AddStandardModel, [](QDialog *dialog) {
            // This prefix is replaced by Di and locked while DI is chosen, and must come back once
            // a model without a fixed prefix is chosen.
            User::type(dialog, "NamespacePrefix", u"Mine"_s);
            User::browse(User::field<QAbstractButton>(dialog, "browse"),
                         FilePaths::installedModels() + u'/' + di);
            QCOMPARE(text(dialog, "namespaceUri"), diUri);
            QCOMPARE(text(dialog, "NamespacePrefix"), u"Di"_s);
            QVERIFY(!User::field(dialog, "NamespacePrefix")->isEnabled());
            User::browse(User::field<QAbstractButton>(dialog, "browse"),
                         FilePaths::installedModels() + "/Opc.Ua.AMB.NodeSet2.ua"_L1);
            QCOMPARE(text(dialog, "NamespacePrefix"), u"Mine"_s);
            User::browse(User::field<QAbstractButton>(dialog, "browse"),
                         FilePaths::installedModels() + u'/' + di);
            // At the index first offered, DI would come after greenhouse, which could then not
            // refer to it. Index 1 puts DI in front, so the hint disappears.
            auto *hint = User::field<QLabel>(dialog, "modelsBelow");
            QCOMPARE(hint->text(), u"There greenhouse.ua cannot build on it."_s);
            User::type(dialog, "namespaceIndex", u"1"_s);
            QVERIFY(hint->isHidden());
            User::type(dialog, "fileName", di);
            QCOMPARE(text(dialog, "NamespacePrefix"), u"Di"_s);
        }));
        // The reopening sits in the loop's increment: the first pass checks the project as the
        // command left it, the second one as it is loaded from its files.
        for (int opening = 0; opening < 2; ++opening, m_pApp->reopen()) {
            QCOMPARE(m_pApp->modelRows(), (QStringList{ base, di, greenhouse }));
            QVERIFY(!ModelLocking::createInstace()->canUnlockModel(1));
            // VentType had namespace index 1 before DI took that place.
            QCOMPARE(nameOf({ 1002, 2 }), u"VentType"_s);
            QVERIFY(m_pApp->window()
                        ->lifeCycle()
                        ->informationModel()
                        ->provideRow(ZuVideNode::findNode({ 5001, 1 }))
                        .isValid());
            QCOMPARE(exportOf(2, "greenhouse.xml"), exported);
        }
    }

    // Adding a locked model leaves both the highlight and the default namespace on greenhouse, as
    // new nodes could not go into the locked one. Adding a model that can be edited moves both to
    // it, here to index 3.
    void newNodesGoToTheHighlightedModel()
    {
        const auto highlighted = [this] {
            const auto *model = User::field<TreeViewProject>(m_pApp->window())->selectedModel();
            return model ? model->namespaceIndex() : -1;
        };
        m_pApp->selectModel(1);
        QVERIFY(m_pApp->confirm(Command::AddStandardModel, [](QDialog *dialog) { // a locked one
            User::browse(User::field<QAbstractButton>(dialog, "browse"),
                         FilePaths::installedModels() + u'/' + di);
        }));
        QCOMPARE(highlighted(), 1);
        QCOMPARE(ProjectModel::defaultNamespaceIndex(), 1);
        // Index 2 is DI, so this shows a type of the locked model. The button for subtypes must
        // then be disabled and name the namespace that is the reason.
        User::field<TreeView>(m_pApp->window(), "tvInformationModel")
            ->showNode(ZuVideNode::findNode({ 1002, 2 }));
        const auto *button = User::field<QPushButton>(m_pApp->document(), "addSubtypeButton");
        QVERIFY(!button->isEnabled() && button->toolTip().contains(diUri));

        m_pApp->copyNodeSet("Opc.Ua.AutoID.NodeSet2.xml");
        QVERIFY(m_pApp->addModel("Opc.Ua.AutoID.NodeSet2.xml"));
        QCOMPARE(highlighted(), 3);
        QCOMPARE(ProjectModel::defaultNamespaceIndex(), 3);
    }

    // AutoID builds on DI. It is refused while DI is absent, and accepted afterwards even when the
    // dialog asks for an index that is too low.
    void addsNodeSetsAfterThoseThatTheyNeed()
    {
        m_pApp->copyNodeSet("Opc.Ua.AutoID.NodeSet2.xml");
        const QByteArray original = m_pApp->content("Opc.Ua.AutoID.NodeSet2.xml");
        QVERIFY(!m_pApp->addModel("Opc.Ua.AutoID.NodeSet2.xml"));
        QVERIFY(m_pApp->messages.texts.last().endsWith(
            u"Please check if namespace %1 can be imported before importing this file."_s.arg(
                diUri)));

        m_pApp->copyNodeSet("Opc.Ua.Di.NodeSet2.xml");
        QVERIFY(m_pApp->addModel(qPrintable(m_pApp->path("Opc.Ua.Di.NodeSet2.xml")))); // pasted
        // Index 1 lies below DI, which has index 2, so the model is put at 3 instead, the first
        // place after what it needs.
        QVERIFY(m_pApp->addModel("Opc.Ua.AutoID.NodeSet2.xml", atIndexOne)); // which is too low
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, greenhouse, di, autoId }));
        QCOMPARE(UaNodeId::namespaceIndex(diUri), 2);
        // Adding a node set may read the XML file but not rewrite it.
        QCOMPARE(m_pApp->content("Opc.Ua.AutoID.NodeSet2.xml"), original);

        m_pApp->messages.takeTitles();
        QVERIFY(!m_pApp->addModel("Opc.Ua.Di.NodeSet2.xml"));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Model already imported"_s));
        // After this, the prefix of the added model has to come from the project's files.
        m_pApp->reopen();
        QCOMPARE(ProjectModel::variableValue(u"NamespacePrefix"_s, 3), u"Added"_s);
        QCOMPARE(ProjectModel::current()->generators().size(), 3);
    }

    // A .ua file with other content already lies beside the node set. With the default answer No
    // that file stays as it is, and the project lists the XML file itself.
    void keepsAModelFileBesideTheNodeSet()
    {
        m_pApp->copyNodeSet("Opc.Ua.Di.NodeSet2.xml");
        QVERIFY(writeFile(m_pApp->path("Opc.Ua.Di.NodeSet2.ua"), "edited"));
        QVERIFY(m_pApp->addModel("Opc.Ua.Di.NodeSet2.xml")); // No is the harmless answer
        QCOMPARE(m_pApp->content("Opc.Ua.Di.NodeSet2.ua"), "edited");
        QCOMPARE(m_pApp->modelRows().last(), u"Opc.Ua.Di.NodeSet2.xml"_s);

        m_pApp->messages.takeTitles();
        // The export is given the folder and base name of the files that are already there, and
        // must be refused.
        QVERIFY(!m_pApp->confirm(Command::ExportModels, [this](QDialog *dialog) {
            User::click(dialog, diUri);
            User::type(dialog, "fileName", u"Opc.Ua.Di.NodeSet2"_s);
            User::type(dialog, "location", m_pApp->path());
        }));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Cannot export models."_s));

        // A variable alone makes no model file.
        m_pApp->selectModel(2);
        QVERIFY(m_pApp->confirm(Command::ModelSettings, [](QDialog *dialog) {
            User::type(dialog, "NamespacePrefix", u"Devices"_s);
        }));
        // QDir sorts without regard to case by default, which puts greenhouse before Opc. The DI
        // file in this list is the one written above, not a new one.
        QCOMPARE(QDir(m_pApp->path()).entryList({ u"*.ua"_s }), (QStringList{ greenhouse, di }));
        // The prefix is stored in the project file, under the name of the XML file.
        QVERIFY(m_pApp->content("greenhouse.tt2pro")
                    .contains("Opc.Ua.Di.NodeSet2.xml: NamespacePrefix=Devices"));
    }

    void aDamagedFileChangesNothing()
    {
        const QByteArray whole
            = fileContent(FilePaths::installedModels() + u"/Opc.Ua.PackML.NodeSet2.ua"_s);
        // Cuts the file off in the middle, so that reading starts well and fails later. The
        // installed file must have at least 20000 bytes, as first() requires.
        QVERIFY(writeFile(m_pApp->path("cut.ua"), whole.first(20'000)));
        // Index 1 is asked for on purpose: had the failed attempt made room there, greenhouse
        // would now be at 2 and VentType would not be found at 1.
        QVERIFY(!m_pApp->addModel("cut.ua", atIndexOne));
        QCOMPARE(m_pApp->messages.texts,
                 QStringList(u"Could not read file "_s + m_pApp->path("cut.ua")));
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, greenhouse }));
        QCOMPARE(UaNodeId::namespaceNumber(), 2);
        QCOMPARE(nameOf({ 1002, 1 }), u"VentType"_s);
    }

    // Reopens the project while the file of DI is missing, then adds DI again. In between, AutoID
    // must not be exported, as its references to DI would be lost for good.
    void takesBackAModelThatCouldNotBeLoaded()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        QVERIFY(QFile::rename(m_pApp->path("Opc.Ua.Di.NodeSet2.ua"), m_pApp->path("away")));
        m_pApp->reopen();

        // AutoID has lost its references to DI.
        const QByteArray original = m_pApp->content("Opc.Ua.AutoID.NodeSet2.xml");
        m_pApp->messages.takeTitles();
        // exportOf() returns what the file holds afterwards, so equality means that the refused
        // export left the old content alone.
        QCOMPARE(exportOf(2, "Opc.Ua.AutoID.NodeSet2.xml"), original);
        QVERIFY(m_pApp->messages.texts.last().endsWith(diUri));
        QVERIFY(!m_pApp->confirm(Command::ExportModels, [this](QDialog *dialog) {
            User::click(dialog, u"http://opcfoundation.org/UA/AutoID/"_s);
            User::type(dialog, "fileName", u"part"_s);
            User::type(dialog, "location", m_pApp->path());
        }));
        // Two equal titles are expected, one from the single export and one from the export of
        // several models.
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(2, u"Cannot export model."_s));

        QVERIFY(QFile::rename(m_pApp->path("away"), m_pApp->path("Opc.Ua.Di.NodeSet2.ua")));
        // The index stays reserved for the missing model. DI has to get the same one back, because
        // the ids in AutoID that refer to it carry that index.
        const int reserved = UaNodeId::namespaceIndex(diUri);
        QVERIFY(m_pApp->addModel("Opc.Ua.Di.NodeSet2.ua"));
        QCOMPARE(UaNodeId::namespaceIndex(diUri), reserved);
        // Base, greenhouse, DI and AutoID make four; a fifth entry would mean that DI was listed
        // twice.
        QCOMPARE(ProjectModel::current()->listedModels().size(), 4);
        m_pApp->reopen();
        QCOMPARE(superTypeOfAutoIdDevice(), u"DeviceType"_s);
    }

    // Plant gets a variable whose data type and value are taken from greenhouse. Plant is then
    // loaded without greenhouse, and the value must be complete as soon as greenhouse is added,
    // without another reopen().
    void valuesThatWaitedForAModelAreThereWithIt()
    {
        QVERIFY(m_pApp->confirm(Command::AddNewModel, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Plant"_s);
            User::type(dialog, "NamespacePrefix", u"Plant"_s);
        }));
        const ZuVideNode *targets = ZuVideNode::findNode({ 6027, 1 });
        ZuVideNode *variable = BaseModel::add(ZuVideNode::Variable, { 1, 2 }, u"Targets"_s);
        variable->setDataTypeId(targets->dataTypeId());
        variable->setValue(targets->value());
        // The node was changed directly and not through a command, so its namespace is marked as
        // modified by hand before saving.
        ModifiedNamespaces::createInstance()->namespaceMofified(2);
        m_pApp->action(Command::SaveAll)->trigger();

        QVERIFY(QFile::rename(m_pApp->path("greenhouse.ua"), m_pApp->path("away")));
        m_pApp->reopen();
        // The file has to be back under its own name before it can be added.
        QVERIFY(QFile::rename(m_pApp->path("away"), m_pApp->path("greenhouse.ua")));
        QVERIFY(m_pApp->addModel("greenhouse.ua"));
        QVERIFY(ZuVideNode::findNode({ 1, 2 })->value()
                == ZuVideNode::findNode({ 6027, 1 })->value());
    }

    void aModelBelowWhatItNeedsIsNotWritten()
    {
        // Registering this URI first gives it index 2, ahead of DI, so AutoID ends up below the
        // model that it needs. Until that order is put right it can neither be edited nor have a
        // model file written.
        UaNodeId::createNamespaces(
            u"http://opcfoundation.org/UA/AutoID/"_s); // as another file names it
        QVERIFY(m_pApp->addDiAndAutoId());
        QVERIFY(!ModelLocking::createInstace()->canEditModel(2));
        QVERIFY(!QFile::exists(m_pApp->path("Opc.Ua.AutoID.NodeSet2.ua")));
        for (int opening = 0; opening < 2; ++opening) // the first one converts it
            m_pApp->reopen();
        // After the second opening AutoID stands at index 3, behind DI, and can be edited.
        QVERIFY(ModelLocking::createInstace()->canEditModel(3));
        QCOMPARE(superTypeOfAutoIdDevice(), u"DeviceType"_s);
    }

    void theBaseModelComesFirst()
    {
        // Replaces the project by one that lists no model at all, not even the base model. Other
        // models are refused until the base model has been added.
        QVERIFY(writeFile(m_pApp->path("greenhouse.tt2pro"),
                          "TEMPLATESET = ($TEMPLATES)/cpp/cpp.tt2set\n"));
        m_pApp->reopen();
        QVERIFY(!m_pApp->confirm(Command::AddNewModel));
        QVERIFY(!m_pApp->addModel("greenhouse.ua"));
        QCOMPARE(m_pApp->messages.takeTitles(),
                 (QStringList{ u"Cannot add model."_s, u"Cannot import file"_s }));
        QVERIFY(m_pApp->addModel("Opc.Ua.NodeSet2.ua", [](QDialog *dialog) {
            User::type(dialog, "location", FilePaths::installedModels());
        }));
        QVERIFY(m_pApp->action(Command::FindNode)->isEnabled());
        QVERIFY(m_pApp->addModel("greenhouse.ua"));
        QCOMPARE(nameOf({ 1002, 1 }), u"VentType"_s);
    }

    void addsANewModel()
    {
        // Used for two attempts, so that the second one meets the file name of the first. The file
        // name and URI are derived from the model name: "My Model" gives my_model.ua and a URI
        // that ends in My_Model/.
        const auto fill = [](QDialog *dialog) {
            User::type(dialog, "modelName", u"My Model"_s);
            QCOMPARE(text(dialog, "fileName"), u"my_model.ua"_s);
            QCOMPARE(text(dialog, "namespaceUri"), u"http://example.org/My_Model/"_s);
            // There is no prefix yet, and without one the dialog cannot be accepted.
            QVERIFY(!User::okButton(dialog)->isEnabled());
            // Neither a leading digit nor a hyphen may stand in an identifier of the generated
            // code, so "1My-Model" is stored as "MyModel".
            User::type(dialog, "NamespacePrefix", u"1My-Model"_s);
            atIndexOne(dialog);
        };
        QVERIFY(m_pApp->confirm(Command::AddNewModel, fill));
        m_pApp->reopen();
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, u"my_model.ua"_s, greenhouse }));
        QVERIFY(ProjectModel::current()->modelOfNamespace(1)->generate());
        QCOMPARE(ProjectModel::variableValue(u"NamespacePrefix"_s, 1), u"MyModel"_s);

        m_pApp->selectModel(1);
        m_pApp->action(Command::RemoveModel)->trigger();
        // Puts a file with foreign content where the new model would be written, to see that it is
        // not overwritten unasked.
        QVERIFY(writeFile(m_pApp->path("my_model.ua"), "edited"));
        QVERIFY(!m_pApp->confirm(Command::AddNewModel, fill)); // No is the harmless answer
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"File already exists"_s));
        QCOMPARE(m_pApp->content("my_model.ua"), "edited");
        // Only base and greenhouse are left: neither the removed model nor the refused one keeps a
        // namespace.
        QCOMPARE(UaNodeId::namespaceNumber(), 2);
    }

    // Each row spoils one field of an otherwise acceptable dialog and lists the message titles
    // that follow. An empty list means that the dialog is refused without any message.
    void refusesWhatIsTaken_data()
    {
        QTest::addColumn<Command>("command");
        QTest::addColumn<QByteArray>("field");
        QTest::addColumn<QString>("value");
        QTest::addColumn<QStringList>("titles");
        const QString baseUri = u"http://opcfoundation.org/UA/"_s;
        const QStringList taken(u"Model already imported"_s);
        QTest::newRow("new, URI") << Command::AddNewModel << "namespaceUri"_ba << baseUri
                                  << QStringList(u"Warning"_s);
        // Neither the leading "./" nor the absent suffix may hide that this is greenhouse.ua,
        // which is already in the project.
        QTest::newRow("new, file")
            << Command::AddNewModel << "fileName"_ba << u"./greenhouse"_s << taken;
        QTest::newRow("new, no folder")
            << Command::AddNewModel << "location"_ba << u"/no/where"_s << QStringList();
        QTest::newRow("new, name with a folder")
            << Command::AddNewModel << "fileName"_ba << u"no/where"_s << QStringList();
        QTest::newRow("rename, URI")
            << Command::ModelSettings << "namespaceUri"_ba << baseUri << QStringList(u"Warning"_s);
        // Together with the file name typed in the test, this folder leads to the installed base
        // model.
        QTest::newRow("rename, file")
            << Command::ModelSettings << "location"_ba << FilePaths::installedModels() << taken;
    }
    void refusesWhatIsTaken()
    {
        QFETCH(const Command, command);
        QFETCH(const QByteArray, field);
        QFETCH(const QString, value);
        QFETCH(const QStringList, titles);
        m_pApp->selectModel(1);
        QVERIFY(!m_pApp->confirm(command, [&](QDialog *dialog) {
            User::type(dialog, "fileName", base);
            User::type(dialog, "NamespacePrefix", u"Other"_s);
            // Typed last, so that the value under test replaces what the lines above put into the
            // same field.
            User::type(dialog, field.constData(), value);
        }));
        QCOMPARE(m_pApp->messages.takeTitles(), titles);
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, greenhouse }));
        QCOMPARE(UaNodeId::namespaceNumber(), 2);
        // "Other" was typed into the dialog, so the old prefix shows that a refused dialog stores
        // nothing.
        QCOMPARE(ProjectModel::variableValue(u"NamespacePrefix"_s, 1), u"Greenhouse"_s);
    }

    void neverCompressesTheBaseModel()
    {
        // Row 0 is the base model, whose node ids are fixed by the OPC UA standard and used by the
        // other models.
        m_pApp->selectModel(0);
        QVERIFY(!m_pApp->confirm(Command::CompressNodeIds));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Cannot compress model."_s));
    }

    // Compressing gives the nodes of a model new ids, so the models that refer to them must be
    // changed as well. That works while AutoID can be edited and is refused once it is locked.
    void compressesUnlessALockedModelUsesIt()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        m_pApp->selectModel(2);
        QVERIFY(m_pApp->confirm(Command::CompressNodeIds));
        QCOMPARE(nameOf({ 240, 2 }), u"DeviceType"_s);
        QCOMPARE(nameOf({ 245, 2 }), u"DeviceSet"_s);
        // Both rows carry the star: DI for its new ids, AutoID for its references to them.
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, greenhouse, di + u'*', autoId + u'*' }));
        m_pApp->action(Command::SaveAll)->trigger();
        m_pApp->reopen();
        // The supertype is looked up through the saved reference, so it is only found if both
        // files were saved with matching ids.
        QCOMPARE(superTypeOfAutoIdDevice(), u"DeviceType"_s);

        ModelLocking::createInstace()->lockModel(3);
        m_pApp->selectModel(2);
        QVERIFY(!m_pApp->confirm(Command::CompressNodeIds));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Cannot compress model."_s));
    }

    void neverCompressesBesideAModelThatCouldNotBeLoaded()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        // With its file gone, AutoID is still part of the project but its references to DI cannot
        // be adapted. Compressing DI would leave them pointing at old ids.
        QVERIFY(QFile::remove(m_pApp->path("Opc.Ua.AutoID.NodeSet2.ua")));
        m_pApp->reopen();
        m_pApp->selectModel(2);
        // Drops earlier messages, so that the comparison below sees those of this command alone.
        m_pApp->messages.takeTitles();
        QVERIFY(!m_pApp->confirm(Command::CompressNodeIds));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Cannot compress model."_s));
    }

    // The compression is not saved, so the file of DI still has the old ids. Updating DI from that
    // file must bring them back and make AutoID, which was adapted in memory, follow.
    void takesBackACompression()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        m_pApp->selectModel(2);
        QVERIFY(m_pApp->confirm(Command::CompressNodeIds));
        const QByteArray user = m_pApp->content("Opc.Ua.AutoID.NodeSet2.ua");
        m_pApp->messages.answers = { Answer::Yes, Answer::Yes };
        // Has to exist before the command is triggered, since the file dialog opens during
        // trigger().
        const User::NextDialog<QFileDialog> next(User::choosingFile(m_pApp->path(qPrintable(di))));
        m_pApp->action(Command::UpdateFromFile)->trigger();
        QCOMPARE(m_pApp->content("Opc.Ua.AutoID.NodeSet2.ua"), user);
        QCOMPARE(superTypeOfAutoIdDevice(), u"DeviceType"_s);
    }

    void installedModelsAreNotUpdated()
    {
        // DI is used here straight from the installed models, not as a copy in the project folder,
        // and is therefore not open to an update.
        QVERIFY(m_pApp->confirm(Command::AddStandardModel, [](QDialog *dialog) {
            User::browse(User::field<QAbstractButton>(dialog, "browse"),
                         FilePaths::installedModels() + u'/' + di);
        }));
        m_pApp->selectModel(2);
        m_pApp->action(Command::UpdateFromFile)->trigger();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Cannot update model."_s));
    }

    void typesThatAreAppliedAlreadyChangeNoModel()
    {
        // A run that finds nothing to apply must not mark the model as modified, or the user would
        // be asked to save it for nothing.
        m_pApp->action(Command::UpdateInstances)->trigger();
        QVERIFY(!ModifiedNamespaces::getInstance()->isNamespaceModified(1));
    }

    // The URI of DI occurs in its own file, in AutoID and in the project. Renaming must reach all
    // of them, as a later opening would otherwise meet two different namespaces.
    void aNewUriReachesAllFiles()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        ModifiedNamespaces::getInstance()->namespaceMofified(2);
        // The recovery copy is not written at once, so the test waits for it.
        QTRY_COMPARE(recoveryCopies(), 1);
        m_pApp->selectModel(2);
        QVERIFY(m_pApp->confirm(Command::ModelSettings, typeNewUri));
        // Lets work that the command has queued finish before the copies are counted.
        QCoreApplication::processEvents();
        QCOMPARE(recoveryCopies(), 0);
        // No row carries a star, so the renaming has saved the models that it changed.
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, greenhouse, di, autoId }));

        m_pApp->reopen();
        // Base, greenhouse, DI and AutoID make four. A leftover of the old URI in one of the files
        // would register a fifth.
        QCOMPARE(UaNodeId::namespaceNumber(), 4);
        QCOMPARE(UaNodeId::namespaceUri(2), newUri);
        QVERIFY(!m_pApp->output().contains("Incomple"_L1));
        QCOMPARE(superTypeOfAutoIdDevice(), u"DeviceType"_s);
        // The published name follows the URI, while version and id range stay as they were.
        const ModelPublishSettings published = ModelPublisher::getSettings(2, {});
        QCOMPARE(published.browseName(), newUri);
        QCOMPARE(published.version(), u"1.05.0"_s);
        QCOMPARE(published.numericNodeIdRange(), QList{ UaNumericRange(1, 2147483647) });
    }

    // Tries two renamings that fail for different reasons. Afterwards both the files and the model
    // in memory must be as before, which the export at the end shows for the latter.
    void aFailedRenamingChangesNothing()
    {
        QVERIFY(m_pApp->addDiAndAutoId());
        const QByteArray exported = exportOf(2, "Opc.Ua.Di.NodeSet2.xml");
        const QByteArray user = m_pApp->content("Opc.Ua.AutoID.NodeSet2.ua");
        QVERIFY(!m_pApp->confirm(Command::ModelSettings, [](QDialog *dialog) {
            typeNewUri(dialog);
            // The folder does not exist, so the file cannot be written.
            User::type(dialog, "location", u"/no/where"_s);
        }));
        QCOMPARE(m_pApp->messages.titles.last(), u"Output error"_s);

        // AutoID refers to DI by its URI and, being locked, cannot take over a new one.
        QVERIFY(ModelLocking::createInstace()->lockModel(3));
        QVERIFY(!m_pApp->confirm(Command::ModelSettings, typeNewUri));
        QCOMPARE(m_pApp->messages.titles.last(), u"Cannot change NamespaceUri"_s);

        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, greenhouse, di, autoId }));
        QCOMPARE(m_pApp->content("Opc.Ua.AutoID.NodeSet2.ua"), user);
        QCOMPARE(exportOf(2, "Opc.Ua.Di.NodeSet2.xml"), exported);
    }

    void aNewFileIsACopy()
    {
        const QByteArray original = m_pApp->content("greenhouse.ua");
        m_pApp->selectModel(1);
        // The first renaming shows the message and sets this answer, so the second one stays
        // silent and just one title is recorded.
        m_pApp->messages.dontAskAgain = true;
        for (const QString &name : { u"Cold House"_s, u"Hot House"_s })
            QVERIFY(m_pApp->confirm(Command::ModelSettings, [&](QDialog *dialog) {
                // A new model name brings a new file name: greenhouse.ua becomes cold_house.ua and
                // then hot_house.ua. The original must survive, and the project must list the last
                // one only.
                User::type(dialog, "modelName", name);
            }));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Filename Changed"_s));
        QCOMPARE(m_pApp->content("greenhouse.ua"), original);
        m_pApp->reopen();
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, u"hot_house.ua"_s }));
        QCOMPARE(nameOf({ 1002, 1 }), u"VentType"_s);
    }

    void publishingAgainKeepsRangesAndDate()
    {
        m_pApp->selectModel(1);
        // Refused are a range that ends before it starts, a part that is no number, 4294967296,
        // which is one more than 32 bits can hold, and a negative start.
        for (const QString &wrong : { u"5;9:3"_s, u"5;x"_s, u"1:4294967296"_s, u"-4:2"_s }) {
            QVERIFY2(
                !m_pApp->confirm(Command::PublishModel,
                                 [&](QDialog *dialog) { User::type(dialog, "ranges", wrong); }),
                qPrintable(wrong));
        }
        QVERIFY(m_pApp->confirm(Command::PublishModel, [](QDialog *dialog) {
            // Empty parts and blanks are dropped, so the next dialog shows "5;10:4294967295". The
            // upper end is the largest 32-bit number and still allowed.
            User::type(dialog, "ranges", u"5;; 10:4294967295"_s);
            User::click(dialog, u"Guid"_s);
        }));
        const QByteArray exported = exportOf(1, "greenhouse.xml");
        constexpr QByteArrayView attribute = "PublicationDate=\"";
        // A date such as 2024-03-31T02:30:15Z has 20 characters. With fractions of a second, the
        // twentieth would be a point and not the Z.
        const QByteArray date = exported.mid(exported.indexOf(attribute) + attribute.size(), 20);
        QVERIFY2(date.endsWith('Z'), date); // after whole seconds
        QVERIFY(m_pApp->confirm(Command::PublishModel, [](QDialog *dialog) {
            QCOMPARE(text(dialog, "ranges"), u"5;10:4294967295"_s);
            // After this click the date published before is kept; otherwise the export below would
            // differ in its PublicationDate.
            User::click(dialog, u"Use Current Time"_s);
        }));
        QCOMPARE(exportOf(1, "greenhouse.xml"), exported);
        QVERIFY(ModelPublisher::getSettings(1, {}).staticNodeIdTypes().contains(UaNodeId::Guid));

        QVERIFY(m_pApp->confirm(Command::PublishModel, [](QDialog *dialog) {
            User::click(dialog, u"Use Current Time"_s);
            User::type(User::field<QDateTimeEdit>(dialog), u"2024-03-31 02:30:15"_s);
        }));
        // The typed time counts as UTC. Read as Tokyo time it would be 17:30:15 on 30 March.
        QCOMPARE(ModelPublisher::getSettings(1, {}).date(),
                 QDateTime(QDate(2024, 3, 31), QTime(2, 30, 15), Qt::UTC));
    }

    void publishesNoEmptyName()
    {
        m_pApp->selectModel(1);
        QVERIFY(!m_pApp->confirm(Command::PublishModel,
                                 [](QDialog *dialog) { User::type(dialog, "browseName", {}); }));
        // The refusal has to come before anything is written to the model.
        QVERIFY(!ModelPublisher::isPublished(1));
    }

    void tellsWhenPublishingFails()
    {
        // In OPC UA the metadata of a namespace belongs below this node, so without it publishing
        // has nowhere to go. The dialog itself is still accepted, which is why confirm() succeeds
        // and only the message tells of the failure.
        delete ZuVideNode::findNode(BaseNodeId::Server_Namespaces);
        m_pApp->selectModel(1);
        QVERIFY(m_pApp->confirm(Command::PublishModel));
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Publish Model"_s));
        QCOMPARE(m_pApp->modelRows(), (QStringList{ base, greenhouse }));
    }

    void keepsSwitchesAndChoicesOfATemplateSet()
    {
        TemplateSetVariable side(u"Side"_s, {}, {}, TemplateSetVariable::Radio);
        side.radioOptions = { u"Client"_s, u"Server"_s };
        // Has to be set before the dialog opens, which offers one field for each variable, found
        // by the variable's name.
        ProjectModel::current()->setVariables(
            { { u"Debug"_s, {}, {}, TemplateSetVariable::Bool }, side });
        QVERIFY(m_pApp->confirm(Command::AddNewModel, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Shed"_s);
            // The space key toggles the check box, which is stored as the text "true".
            QTest::keyClick(User::field(dialog, "Debug"), Qt::Key_Space);
            User::choose(User::field<QComboBox>(dialog, "Side"), u"Server"_s);
        }));
        m_pApp->selectModel(2);
        // Accepts the settings untouched. Both values must be read into the dialog and written
        // back, not reset to their defaults.
        QVERIFY(m_pApp->confirm(Command::ModelSettings));
        QCOMPARE(ProjectModel::variableValue(u"Debug"_s, 2), u"true"_s);
        QCOMPARE(ProjectModel::variableValue(u"Side"_s, 2), u"Server"_s);
    }

    void keepsAColorWithoutAName()
    {
        // This color has no entry among the named ones. Accepting the dialog without a choice must
        // keep it, not replace it by a named color.
        ProjectModel::current()->setColor(1, QColor(0x12, 0x34, 0x56));
        m_pApp->selectModel(1);
        QVERIFY(m_pApp->confirm(Command::SetColor));
        QVERIFY(m_pApp->content("greenhouse.tt2pro").contains("greenhouse.ua: #123456"));
        QVERIFY(m_pApp->confirm(Command::SetColor, [](QDialog *dialog) {
            User::choose(User::field<QComboBox>(dialog), u"red"_s);
        }));
        QVERIFY(m_pApp->content("greenhouse.tt2pro").contains("greenhouse.ua: #ff0000"));
    }

private:
    static QString text(const QDialog *dialog, const char *field)
    {
        return User::field<QLineEdit>(dialog, field)->text();
    }
    static void atIndexOne(QDialog *dialog) { User::type(dialog, "namespaceIndex", u"1"_s); }
    static void typeNewUri(QDialog *dialog) { User::type(dialog, "namespaceUri", newUri); }

    // Gives an empty string for an unknown id, so that a comparison fails with a readable message.
    static QString nameOf(const UaNodeId &id)
    {
        const ZuVideNode *node = ZuVideNode::findNode(id);
        return node ? node->browseName().name() : QString();
    }
    // Expects AutoID at index 3, behind DI. An empty result means that the reference to the
    // supertype was not resolved.
    static QString superTypeOfAutoIdDevice()
    {
        const ZuVideNode *type = ZuVideNode::findNode({ 1001, 3 })->superType();
        return type ? type->browseName().name() : QString();
    }

    // Answers Yes to questions during the export, then clears the answers so that later questions
    // get the default again. The content is read in any case: after a refused export it is that of
    // the older file.
    QByteArray exportOf(int row, const char *file) const
    {
        m_pApp->selectModel(row);
        m_pApp->messages.answers = { Answer::Yes };
        m_pApp->action(Command::ExportXml)->trigger();
        m_pApp->messages.answers.clear();
        return m_pApp->content(file);
    }
    qsizetype recoveryCopies() const
    {
        // A folder that does not exist counts as empty and gives 0.
        return QDir(m_pApp->path("velmora/quorvane")).entryList({ u"*.ua"_s }).size();
    }

    // Set only while a test runs, between init() and cleanup().
    std::unique_ptr<ExampleWindow> m_pApp;
};

QTEST_MAIN(tst_ModelCommands)
#include "tst_modelcommands.moc"
