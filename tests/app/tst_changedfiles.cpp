/*
 * Plays the part of a second program that writes, removes or touches files in the project folder
 * while the application has them open. The tests then trigger the commands a user would and
 * compare the message boxes, the files and the rows of the model list. Answers are queued in
 * messages.answers before the command that needs them, and takeTitles empties the list of boxes
 * shown, so that a check covers only what came since the one before. init gives each test its own
 * window, and tests that need a model depending on greenhouse (namespace 1) add one as namespace 2
 * with addModelTwo.
 */
#include "nodes/forwardreferences.h"
#include "project/projectmodel.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "services/models/modifiednamespaces.h"
#include "support/datatypes.h"
#include "support/examplewindow.h"
#include "tree/treeview.h"

#include <QSpinBox>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

/// The greenhouse example while somebody else writes into its folder.
class tst_ChangedFiles : public QObject
{
    Q_OBJECT

private slots:
    // Some tests compare whole saved files byte for byte. A fixed seed keeps the order in which a
    // QHash is walked from differing between runs.
    void initTestCase() { QHashSeed::setDeterministicGlobalSeed(); }
    void init() { m_pApp = std::make_unique<ExampleWindow>(); }
    // It also runs after a failed check. Without it, init would build the new window while the
    // former one still exists, as the assignment destroys the old object last.
    void cleanup() { m_pApp.reset(); }

    // The project file may be written only when the project itself has changed, and over somebody
    // else's version only after a Yes.
    void aProjectFileIsReplacedOnlyByChanges()
    {
        // The added line differs from what was read, so it would be lost with any write of the
        // application.
        const QByteArray pulled = m_pApp->content("greenhouse.tt2pro") + "# pulled\n";
        QVERIFY(writeFile(m_pApp->path("greenhouse.tt2pro"), pulled));
        // Neither command alters what the project file holds, so both must leave it alone and ask
        // nothing.
        for (const Command command : { Command::SaveAll, Command::Compile })
            m_pApp->action(command)->trigger();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList());
        QCOMPARE(m_pApp->content("greenhouse.tt2pro"), pulled);

        // Which models are locked is kept in the project file, so from here on there is something
        // to write to it.
        m_pApp->selectModel(1);
        m_pApp->action(Command::LockModel)->trigger();
        // Cancel keeps the window open, which the rest of the test needs.
        m_pApp->messages.answers = { Answer::Cancel };
        QVERIFY(!m_pApp->window()->close());
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Save Changes"_s));
        m_pApp->action(Command::SaveAll)->trigger(); // No is the harmless answer
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"File Changed"_s));
        QCOMPARE(m_pApp->content("greenhouse.tt2pro"), pulled);
        // There is one answer for two saves. The first writes the file and must take its new state
        // as the known one; if the second asked again, there would be two titles below.
        m_pApp->messages.answers = { Answer::Yes };
        for (int saving = 0; saving < 2; ++saving)
            m_pApp->action(Command::SaveAll)->trigger();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"File Changed"_s));
        // The entry arrives only with the confirmed save. Until then the file was equal to the
        // pulled one.
        QVERIFY(m_pApp->content("greenhouse.tt2pro").contains("LOCKEDMODELS"));
    }

    // The new name changes the model's file name, and with it what the project file has to say.
    // That must lead to one question about each, in this order, and not to a second one about the
    // project file.
    void aNewModelFileAsksOnceAboutTheProjectFile()
    {
        QVERIFY(writeFile(m_pApp->path("greenhouse.tt2pro"), "# pulled"));
        m_pApp->selectModel(1);
        QVERIFY(m_pApp->confirm(Command::ModelSettings, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Hot House"_s);
        }));
        QCOMPARE(m_pApp->messages.takeTitles(),
                 (QStringList{ u"Filename Changed"_s, u"File Changed"_s }));
    }

    // All three commands write something derived from the model in memory, which may differ from
    // the model file on disk.
    void outputTellsOfChangedModels_data()
    {
        QTest::addColumn<Command>("command");
        QTest::newRow("code") << Command::Compile;
        QTest::newRow("NodeSet") << Command::ExportXml;
        QTest::newRow("NodeIds") << Command::ExportNodeIds;
    }
    void outputTellsOfChangedModels()
    {
        QFETCH(const Command, command);
        // Section -2 gives the last two lines: "a\nb\nc" becomes "b\nc". Trimming comes first, as
        // a newline at the end would count as one more, empty line.
        const auto lastLines = [&] {
            m_pApp->selectModel(1);
            m_pApp->action(command)->trigger();
            return m_pApp->output().trimmed().section(u'\n', -2);
        };
        // Only the model file counts. That an exported file has gone is no reason for the hint.
        QVERIFY(QFile::remove(m_pApp->path("greenhouse.xml"))); // by another program
        QVERIFY(!lastLines().contains("since Quorvane read it"_L1));
        QVERIFY(writeFile(m_pApp->path("greenhouse.ua"), "theirs"));
        QVERIFY(lastLines().contains("greenhouse.ua since Quorvane read it"_L1));
    }

    // While the answer is not Yes, nothing of the model may reach the disk: not its own file, not
    // the schema beside it, and not the model that builds on it.
    void aModelFileIsReplacedAfterAQuestion()
    {
        addModelTwo();
        const QByteArray two = m_pApp->content("two.ua");
        // The type of this object is in model 1. So two.ua depends on what greenhouse.ua has to
        // say.
        BaseModel::addChild(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), ZuVideNode::Object,
                            { 5001, 2 }, u"Vent"_s, { 1002, 1 });
        ZuVideNode::findNode({ 1002, 1 })->setDescription({ u"Ours"_s, {} });
        // The nodes were changed directly and not in a document, so the models have to be marked
        // as modified by hand, or there would be nothing to save.
        for (const quint16 model : { 1, 2 })
            ModifiedNamespaces::createInstance()->namespaceMofified(model);

        QVERIFY(writeFile(m_pApp->path("greenhouse.ua"), "theirs"));
        m_pApp->action(Command::SaveAll)->trigger();
        // No answer was queued, so the question is declined. It comes once, although two models
        // wait to be saved.
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"File Changed"_s));
        QCOMPARE(m_pApp->content("greenhouse.ua"), "theirs");
        QVERIFY(!QFile::exists(m_pApp->path("greenhouse.xsd")));
        QCOMPARE(m_pApp->content("two.ua"), two); // it builds on what is not saved
        // The star shows that both are still unsaved, so that the next save can try again.
        QVERIFY(m_pApp->modelRows().contains(u"greenhouse.ua*"_s));
        QVERIFY(m_pApp->modelRows().contains(u"two.ua*"_s));

        // One Yes is enough for both: with greenhouse.ua written, two.ua may follow.
        m_pApp->messages.answers = { Answer::Yes };
        m_pApp->action(Command::SaveAll)->trigger();
        QVERIFY(QFile::exists(m_pApp->path("greenhouse.xsd")));
        QVERIFY(m_pApp->content("two.ua") != two);
        // Reading the files again shows that the description is on the disk and not only in
        // memory.
        m_pApp->reopen();
        QCOMPARE(ZuVideNode::findNode({ 1002, 1 })->description().text(), u"Ours"_s);
    }

    void aModelWhoseFileIsGoneIsOfferedForSaving()
    {
        addModelTwo();
        ProjectLifeCycle *lifeCycle = m_pApp->window()->lifeCycle();
        // The project file goes, too. In that case the missing model file is no reason to ask.
        for (const char *name : { "greenhouse.tt2pro", "two.ua" }) // as on another branch
            QVERIFY(QFile::remove(m_pApp->path(name)));
        QVERIFY(lifeCycle->checkAndSaveModels());
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList());

        // A locked model is not written, even where its file is missing; only unlocking it lets
        // the next save make the file again.
        m_pApp->selectModel(2);
        m_pApp->action(Command::LockModel)->trigger();
        m_pApp->action(Command::SaveAll)->trigger();
        QVERIFY(!QFile::exists(m_pApp->path("two.ua"))); // its owner may have renamed it
        m_pApp->action(Command::UnlockModel)->trigger();
        m_pApp->action(Command::SaveAll)->trigger();
        // Removing fails for a file that does not exist, so this also proves that the save before
        // has written it.
        QVERIFY(QFile::remove(m_pApp->path("two.ua")));
        m_pApp->messages.answers = { Answer::Cancel };
        // The check returns false because its question was cancelled. So a missing file alone,
        // with nothing modified since the save, leads to a question.
        QVERIFY(!lifeCycle->checkAndSaveModels());
    }

    // A drive can be away in two ways: the folder that the link leads to is missing, or it is
    // there but empty.
    void aModelOnADriveThatIsAwayIsNotGone_data()
    {
        QTest::addColumn<bool>("hasMountPoint");
        QTest::newRow("no folder") << false;
        QTest::newRow("empty mount point") << true;
    }
    // The model file is a link whose target disappears after it was read. That must lead neither
    // to a question nor to a failed save, as the file will come back with its drive.
    void aModelOnADriveThatIsAwayIsNotGone()
    {
        QFETCH(const bool, hasMountPoint);
        addModelTwo();
        QDir folder(m_pApp->path("."));
        QVERIFY(folder.mkdir(u"drive"_s) && folder.rename(u"two.ua"_s, u"drive/two.ua"_s));
        // A relative target is resolved from the folder of the link, so it leads to drive/two.ua
        // until that folder gets another name.
        QVERIFY(QFile::link(u"drive/two.ua"_s, m_pApp->path("two.ua")));
        // The model has to be read by way of the link while the target is still there.
        m_pApp->reopen();
        QVERIFY(folder.rename(u"drive"_s, u"away"_s));
        if (hasMountPoint) {
            const QString mountPoint = m_pApp->path("drive");
            // The folder must not be writable, or a save that follows the link could make a new
            // two.ua in the empty mount point.
            QVERIFY(folder.mkdir(mountPoint)
                    && QFile::setPermissions(mountPoint, QFile::ReadOwner | QFile::ExeOwner));
            // The permissions do not bind root, so the situation cannot be made for that user.
            if (QFileInfo(mountPoint).isWritable())
                QSKIP("root may write everywhere");
        }
        m_pApp->action(Command::SaveAll)->trigger();
        QVERIFY(m_pApp->window()->lifeCycle()->checkAndSaveModels());
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList());
    }

    // The first column is the class of the node that greenhouse.ua loses, the second that of the
    // node in two.ua that refers to it. The first row is the check without a loss.
    void aModelKeepsWhatALowerOneLacks_data()
    {
        QTest::addColumn<ZuVideNode::NodeClass>("goneClass");
        QTest::addColumn<ZuVideNode::NodeClass>("userClass");
        QTest::newRow("nothing") << ZuVideNode::NoClass << ZuVideNode::Object;
        QTest::newRow("supertype") << ZuVideNode::ObjectType << ZuVideNode::ObjectType;
        QTest::newRow("type") << ZuVideNode::ObjectType << ZuVideNode::Object;
        QTest::newRow("data type of a field") << ZuVideNode::DataType << ZuVideNode::DataType;
    }
    // two.ua is opened and saved beside a greenhouse.ua without the node it refers to, then beside
    // the one that has it. After that it must be byte for byte what it was.
    void aModelKeepsWhatALowerOneLacks()
    {
        QFETCH(const ZuVideNode::NodeClass, goneClass);
        QFETCH(const ZuVideNode::NodeClass, userClass);
        using enum BaseNodeId;
        addModelTwo();
        // Taken before the node is added, so this is the version that lacks it.
        const QByteArray older = m_pApp->content("greenhouse.ua");
        const UaNodeId gone(9001, 1);
        const UaNodeId user(9001, 2);
        if (goneClass != ZuVideNode::NoClass)
            BaseModel::addSubtype(goneClass == ZuVideNode::DataType ? Int32 : BaseObjectType, gone,
                                  u"Gone"_s);
        // The user refers to the lost node as its supertype, as the data type of its field or as
        // its type definition. In the row without a loss findNode gives null, and the object gets
        // BaseObjectType.
        if (userClass == ZuVideNode::ObjectType)
            BaseModel::addSubtype(gone, user, u"User"_s);
        else if (userClass == ZuVideNode::DataType)
            DataTypes::addStructure(Structure, user, u"User"_s, { DataTypes::field(u"F"_s, gone) });
        else
            BaseModel::addChild(ZuVideNode::findNode(ObjectsFolder), userClass, user, u"User"_s,
                                ZuVideNode::findNode(gone) ? gone : UaNodeId(BaseObjectType));
        for (const quint16 model : { 1, 2 })
            ModifiedNamespaces::createInstance()->namespaceMofified(model);
        m_pApp->action(Command::SaveAll)->trigger();

        const QByteArray newer = m_pApp->content("greenhouse.ua");
        const QByteArray two = m_pApp->content("two.ua");
        // Only model 2 is marked, so that greenhouse.ua stays as the test has written it.
        const auto save = [&](const QString &description) {
            ZuVideNode::findNode(user)->setDescription({ description, {} });
            ModifiedNamespaces::createInstance()->namespaceMofified(2);
            m_pApp->action(Command::SaveAll)->trigger();
        };

        QVERIFY(writeFile(m_pApp->path("greenhouse.ua"), older));
        m_pApp->reopen();
        // No row has a star: reading a model whose references lead nowhere does not count as a
        // change.
        QCOMPARE(m_pApp->modelRows(),
                 (QStringList{ u"Opc.Ua.NodeSet2.ua"_s, u"greenhouse.ua"_s, u"two.ua"_s }));
        save(u"Changed"_s);
        QVERIFY(m_pApp->content("two.ua") != two);
        QVERIFY(writeFile(m_pApp->path("greenhouse.ua"), newer));
        m_pApp->reopen();
        // An empty description was the state at first. Had the save in between dropped or replaced
        // the reference, the files would differ here.
        save({});
        QCOMPARE(m_pApp->content("two.ua"), two);
    }

    /// By way of a new model, as the handbook tells it.
    void aTypeReachesAColleaguesModel()
    {
        addModelTwo();
        // The colleague's file, from before PumpType was added to it.
        const QByteArray theirs = m_pApp->content("greenhouse.ua");
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1501, 1 }, u"PumpType"_s);
        BaseModel::addChild(ZuVideNode::findNode(BaseNodeId::ObjectsFolder), ZuVideNode::Object,
                            { 5001, 2 }, u"Pump"_s, { 1501, 1 });
        for (const quint16 model : { 1, 2 })
            ModifiedNamespaces::createInstance()->namespaceMofified(model);
        m_pApp->action(Command::SaveAll)->trigger();

        // Index 2 goes to the new model, which moves Two up to 3. So the pump is { 5001, 3 } until
        // the new model is removed.
        QVERIFY(m_pApp->confirm(Command::AddNewModel, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Mine"_s);
            User::type(dialog, "NamespacePrefix", u"Mine"_s);
            User::field<QSpinBox>(dialog, "namespaceIndex")->setValue(2);
        }));
        // PumpType leaves greenhouse for the new model, so it survives when the colleague's file,
        // which lacks it, takes that place.
        moveTypeOf({ 5001, 3 }, 2);
        m_pApp->action(Command::SaveAll)->trigger();
        QVERIFY(writeFile(m_pApp->path("greenhouse.ua"), theirs));
        m_pApp->reopen();
        // Now it goes into the colleague's version. The new model has done its work and can be
        // removed, after which Two has index 2 again.
        moveTypeOf({ 5001, 3 }, 1);
        m_pApp->selectModel(2);
        m_pApp->messages.answers = { Answer::Discard };
        m_pApp->action(Command::RemoveModel)->trigger();
        m_pApp->action(Command::SaveAll)->trigger();
        m_pApp->reopen();
        QCOMPARE(m_pApp->modelRows().size(), 3);
        const ZuVideNode *type = typeOf({ 5001, 2 });
        // The type must have moved for good, and not be a copy left in another model.
        QVERIFY(type && type->nodeId().namespaceIndex() == 1);
        QCOMPARE(type->browseName(), UaQualifiedName(u"PumpType"_s, 1));
    }

    /// A colleague changes a type; the instances of my model were not open then.
    void onlyWhatNobodyEnteredFollowsALowerModel()
    {
        using enum BaseNodeId;
        addModelTwo();
        ZuVideNode *flow
            = BaseModel::addChild(ZuVideNode::findNode({ 1002, 1 }), ZuVideNode::Variable,
                                  { 6901, 1 }, u"Flow"_s, BaseDataVariableType, Mandatory);
        // A scalar Double; -1 is the OPC UA value rank for a scalar.
        flow->setDataTypeId(Double);
        flow->setValueRank(-1);
        flow->setValue(UaValue(5.0));
        ZuVideNode *vent
            = BaseModel::addChild(ZuVideNode::findNode(ObjectsFolder), ZuVideNode::Object,
                                  { 5001, 2 }, u"Vent"_s, { 1002, 1 });
        Instantiator::createComponents(vent, { 1002, 1 }, false, false);
        // Nodes are made anew by reopen, so the test keeps the id of the instance's part and no
        // pointer to it.
        const UaNodeId part = forwardTarget(vent, Aggregates, flow->browseName())->nodeId();
        // The value equals the type's 5.0, so it does not count as entered. The description
        // differs and does.
        enter(part, u"Mine"_s, 5.0);
        m_pApp->action(Command::SaveAll)->trigger();
        // From before the type changes. Writing it back later undoes whatever the edit of the type
        // did to the open instance.
        const QByteArray mine = m_pApp->content("two.ua");
        enter({ 6901, 1 }, u"Theirs"_s, 7.0);
        m_pApp->action(Command::SaveAll)->trigger();

        QVERIFY(writeFile(m_pApp->path("two.ua"), mine));
        m_pApp->reopen();
        // Opening alone changes nothing; the new default comes with the command.
        QCOMPARE(ZuVideNode::findNode(part)->value(), UaValue(5.0));
        m_pApp->action(Command::UpdateInstances)->trigger();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList());
        QCOMPARE(ZuVideNode::findNode(part)->value(), UaValue(7.0));
        QCOMPARE(ZuVideNode::findNode(part)->description().text(), u"Mine"_s);
    }

    /// A file that is as it was, or gone, is written without a word.
    void nothingIsAskedInVain()
    {
        // In the first round the file has a new time and the same content, in the second it is
        // gone.
        for (const bool isTouched : { true, false }) {
            QFile file(m_pApp->path("greenhouse.ua"));
            if (isTouched) {
                // ReadWrite keeps the content, and setFileTime needs an open file. Ten seconds
                // ahead is a clear difference from the time noted before, even where file times
                // are coarse.
                QVERIFY(file.open(QIODevice::ReadWrite));
                QVERIFY(file.setFileTime(QDateTime::currentDateTime().addSecs(10),
                                         QFileDevice::FileModificationTime));
                file.close();
            } else {
                QVERIFY(file.remove());
            }
            // The text is different in each round, so there is a real change to save.
            ZuVideNode::findNode({ 1002, 1 })->setDescription({ u"%1"_s.arg(isTouched), {} });
            ModifiedNamespaces::createInstance()->namespaceMofified(1);
            m_pApp->action(Command::SaveAll)->trigger();
            // The missing star shows that the save went through and was not just silently left
            // out.
            QCOMPARE(m_pApp->modelRows().last(), u"greenhouse.ua"_s);
        }
        // After cloning, the saves go by the copy's files, which nobody else has touched.
        m_pApp->window()->lifeCycle()->saveProjectAs(m_pApp->path("copy.tt2pro"));
        m_pApp->action(Command::SaveAll)->trigger();
        QCOMPARE(m_pApp->messages.takeTitles(), QStringList(u"Project cloned."_s));
    }

private:
    void addModelTwo() const
    {
        QVERIFY(m_pApp->confirm(Command::AddNewModel, [](QDialog *dialog) {
            User::type(dialog, "modelName", u"Two"_s);
            User::type(dialog, "NamespacePrefix", u"Two"_s);
        }));
    }
    // Does what a document does on OK: the state before has to be remembered before the node
    // changes, and report comes last, when the edit is complete.
    static void enter(const UaNodeId &nodeId, const QString &description, double value)
    {
        ZuVideNode *node = ZuVideNode::findNode(nodeId);
        NodeEdit edit;
        edit.remember(node);
        node->setDescription({ description, {} });
        node->setValue(UaValue(value));
        edit.touch(node);
        edit.report();
    }
    // The instance must exist. The result is null when its type is not there.
    static ZuVideNode *typeOf(const UaNodeId &instance)
    {
        return ZuVideNode::findNode(ZuVideNode::findNode(instance)->typeDefinitionId());
    }
    // Moves the type by choosing another namespace in its document. This changes its id, so the
    // check at the end looks the type up again from the instance.
    void moveTypeOf(const UaNodeId &instance, quint16 model) const
    {
        QVERIFY(User::field<TreeView>(m_pApp->window(), "tvInformationModel")
                    ->showNode(typeOf(instance)));
        AbstractNodeDocument *document = m_pApp->document();
        User::choose(User::field<QComboBox>(document, "nodeNamespace"),
                     u"%1: %2"_s.arg(QString::number(model), UaNodeId::namespaceUri(model)));
        User::click(document, u"OK"_s);
        QCOMPARE(typeOf(instance)->nodeId().namespaceIndex(), model);
    }

    std::unique_ptr<ExampleWindow> m_pApp;
};

QTEST_MAIN(tst_ChangedFiles)
#include "tst_changedfiles.moc"
