/*
 * Drives the commands that delete, change and add nodes, references and method arguments through a
 * real window, then checks the nodes, the messages and the output pane. A test selects a node in
 * the tree, puts a handler in place for the dialog that the command will open, and triggers the
 * command. Questions in message boxes are answered from a list that has to be filled beforehand.
 * Several tests save and load the project again before their last checks, so that these see what
 * the files hold and not what was left in memory.
 */
#include "core/daabstractencoding.h"
#include "documents/childrentable.h"
#include "nodes/forwardreferences.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "project/modeloutput.h"
#include "services/datatypes/methodarguments.h"
#include "services/instances/instantiator.h"
#include "support/examplewindow.h"
#include "support/testproject.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "views/modelview.h"
#include "widgets/choosers/dialogwidgetbrowsenodeid.h"
#include "widgets/choosers/dialogwidgettype.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/values/dialogwidgetargumentline.h"

#include <QComboBox>
#include <QLabel>
#include <QTest>

using namespace Qt::StringLiterals;

class tst_NodeEditCommands : public QObject
{
    Q_OBJECT

    using enum BaseNodeId;

    // Looks the node up in namespace 1 on each call and gives null once it is gone, which the
    // tests use to prove a deletion. Namespace 1 is the greenhouse example at first, but DI after
    // open().
    static ZuVideNode *own(quint32 number) { return ZuVideNode::findNode({ number, 1 }); }
    static bool isModified(quint16 model)
    {
        return ModifiedNamespaces::createInstance()->isNamespaceModified(model);
    }
    // The dialog stays open after the click, so one handler can press several times and compare
    // each outcome with the text of the result label.
    static QString press(QDialog *dialog, const QString &button)
    {
        User::click(dialog, button);
        return User::field<QLabel>(dialog, "result")->text();
    }
    static void chooseType(QDialog *dialog, const char *chooser, const QString &name)
    {
        User::type(dialog, chooser, name);
        // QLineEdit sends this signal by itself only on Return or when it loses the focus. It is
        // sent by hand here so that the chooser takes over the typed name before the next step.
        emit User::field<QLineEdit>(User::field(dialog, chooser))->editingFinished();
    }

    void select(ZuVideNode *node) const
    {
        // A failed QVERIFY leaves only this helper. The calling test is marked as failed but runs
        // on, possibly with another node selected.
        QVERIFY(User::field<TreeView>(m_example->window(), "tvInformationModel")->showNode(node));
    }
    void run(Command command, ZuVideNode *node, const std::function<void(QDialog *)> &use) const
    {
        select(node);
        // Has to exist before the trigger, because the dialog opens while trigger() is still
        // running. came() afterwards fails the test if no dialog appeared and the handler was
        // never used.
        const User::NextDialog<> next(use);
        m_example->action(command)->trigger();
        QVERIFY(next.came());
    }
    // Passes on what confirm() reports. The tests read false as a refused deletion and then look
    // at the last message for the reason.
    bool deleteNode(ZuVideNode *node) const
    {
        select(node);
        return m_example->confirm(Command::DeleteNode);
    }
    void saveAndReopen() const
    {
        m_example->action(Command::SaveAll)->trigger();
        m_example->reopen();
    }
    // Replaces the example by a project made of the base model, a copy of DI and the given models.
    // Their order gives the namespace indexes: base 0, di.ua 1, the first of the given models 2,
    // the next 3. With IA and robotics.ua, for example, Robotics has index 3. The copies lie in
    // the example's directory, whereas paths with ($MODELS) lead to the installed files.
    void open(const QStringList &models) const
    {
        QFile::copy(QDir(FilePaths::installedModels()).filePath(u"Opc.Ua.Di.NodeSet2.ua"_s),
                    m_example->path("di.ua"));
        QFile::copy(QDir(FilePaths::installedModels()).filePath(u"Opc.Ua.Robotics.NodeSet2.ua"_s),
                    m_example->path("robotics.ua"));
        // saveFile() gives an empty text on success, so a failure shows its message in the test
        // log. The entries are joined with a backslash at each line end except the last, which
        // ends the list of models.
        QCOMPARE(saveFile(m_example->path("di.tt2pro"),
                          "TEMPLATESET = ($TEMPLATES)/cpp/cpp.tt2set\n"
                          "MODELS += ($MODELS)/Opc.Ua.NodeSet2.ua \\\ndi.ua \\\n"
                              + models.join(" \\\n"_L1).toUtf8()),
                 QString());
        m_example->window()->lifeCycle()->clearProject(false);
        m_example->window()->lifeCycle()->loadProject(m_example->path("di.tt2pro"));
    }
    // Gives an empty array if the export fails. Callers have to check for that, or two failed
    // exports would count as equal.
    QByteArray exportedXml() const
    {
        const ProjectModelNodeModel *model = ProjectModel::current()->modelOfNamespace(1);
        if (!ModelOutput::exportXml(model))
            return {};
        const QByteArray xml = fileContent(ModelOutput::exportFile(model));
        return xml.mid(xml.indexOf("<Aliases>")); // dates stand before them
    }

    // Optional, so that init() can build a new window for each test and cleanup() can destroy it.
    // No test sees the nodes or messages of the one before.
    std::optional<ExampleWindow> m_example;

private slots:
    void init() { m_example.emplace(); }
    void cleanup() { m_example.reset(); }

    // Deleting VentType takes its subtype BigVentType along. The instances of both stay and become
    // plain BaseObjectType objects.
    void instancesOutliveTheirTypes()
    {
        ZuVideNode *subtype = ZuVideNode::createInstance(ZuVideNode::ObjectType, { 1003, 1 });
        subtype->setBrowseName({ u"BigVentType"_s, 1 });
        own(1002)->addReference(subtype, HasSubtype);
        const UaNodeId instance
            = Instantiator::createInstance(own(5005), { 1003, 1 }, 1, false, {})->nodeId();

        // Rejecting the dialog has to leave both the type and the modified state of the model as
        // they were.
        run(Command::DeleteNode, own(1002), [](QDialog *dialog) { dialog->reject(); });
        QVERIFY(own(1002) && !isModified(1));
        m_example->messages.answers = { UserMessage::Answer::Yes }; // a vent has a position
        // The instances end up with this type. Making it abstract forces the deletion to report
        // them, and the output has to count 2.
        ZuVideNode::findNode(BaseObjectType)->setAbstract(true);
        QVERIFY(deleteNode(own(1002)));
        QVERIFY(m_example->output().contains("NodeId 1:1002, VentType deleted."_L1));
        QVERIFY(m_example->output().contains("abstract type now: 2 (North House/RoofVent"_L1));
        QVERIFY(m_example->action(Command::ViewModel)->isChecked());
        saveAndReopen();
        QVERIFY(!own(1002) && !own(1003));
        for (const ZuVideNode *node : { ZuVideNode::findNode(instance), own(5006) }) {
            QCOMPARE(node->typeDefinitionId(), UaNodeId(BaseObjectType));
            // Exactly one type definition may be left: zero would mean that the old one was
            // removed without a replacement, two that it stayed beside the new one.
            QCOMPARE(std::ranges::count(node->outgoingReferences(), UaNodeId(HasTypeDefinition),
                                        &UaReference::referenceType),
                     1);
        }
        QVERIFY(!m_example->output().contains("Incomple reference"_L1));
    }

    void deletesDeclarationsAndStructures()
    {
        QVERIFY(deleteNode(own(7001))); // Move and its arguments, in the type and three vents
        // The example starts with 50 nodes. The method and its arguments are two nodes in each of
        // four places, the type and three vents, so 50 - 4 * 2 = 42 remain.
        QCOMPARE(nodesOfModel(1).size(), 42);
        select(own(3003)); // it has no children, but values
        // No answer is prepared for this first attempt, so the question is asked but the structure
        // stays. The second attempt finds a Yes and deletes it, together with 5001 and 5002.
        m_example->action(Command::DeleteNode)->trigger();
        QVERIFY(own(3003) && !m_example->messages.takeTitles().isEmpty());
        m_example->messages.answers = { UserMessage::Answer::Yes };
        m_example->action(Command::DeleteNode)->trigger();
        saveAndReopen();
        QVERIFY(!own(3003) && !own(5001) && !own(5002));
        // A variable and a method argument outlive the structure. Neither may keep the id of a
        // missing data type, so both have BaseDataType after loading.
        QCOMPARE(own(6027)->dataTypeId(), UaNodeId(BaseDataType));
        QCOMPARE(MethodArguments(own(7005), u"InputArguments"_s).arguments().first().dataTypeId(),
                 UaNodeId(BaseDataType));
    }

    // Three cases in turn: a node of the base model, a DI node that cannot go because of the
    // locked ADI, and a DI node used by a Robotics copy that may be changed.
    void lockedModelsStay()
    {
        QVERIFY(!deleteNode(ZuVideNode::findNode(FolderType)));
        QCOMPARE(m_example->messages.texts.last(), u"Node with namespace index 0 selected"_s);

        open({ u"($MODELS)/Opc.Ua.Adi.NodeSet2.ua"_s });
        QVERIFY(!deleteNode(TestProject::node("DI/", 1002)));
        // The message has to name the model in the way, ADI at index 2, and not the model of the
        // selected node.
        QVERIFY(m_example->messages.texts.last().contains(UaNodeId::namespaceUri(2)));
        QVERIFY(TestProject::node("DI/", 1002) && !isModified(1) && !isModified(2));

        open({ u"($MODELS)/Opc.Ua.IA.NodeSet2.ua"_s, u"robotics.ua"_s });
        QVERIFY(deleteNode(TestProject::node("DI/", 15106)));
        QCOMPARE(nodesOfModel(1).size(), 443);
        // The Robotics node gets another DI type in place of the deleted one. That changes both
        // files, so 1 and 3 are modified while IA at index 2 is not.
        QCOMPARE(TestProject::node("Robotics/", 18847)->typeDefinitionId(), UaNodeId(15063, 1));
        QCOMPARE(TestProject::takeModified(), (QList<quint16>{ 1, 3 }));
    }

    // Without a prepared Yes the question counts as declined, so the position stays and the model
    // is unmodified.
    void mandatoryPartsStay()
    {
        select(own(6030)); // the position of a vent
        m_example->action(Command::DeleteNode)->trigger();
        // value(0) gives an empty text if no message came, so the comparison fails properly where
        // an index access would stop the whole run.
        QCOMPARE(m_example->messages.texts.value(0),
                 u"Position is a mandatory part of GreenhouseType. Delete it all the same?"_s);
        QVERIFY(own(6030) && !isModified(1));
    }

    // Nodes are deleted while the view is still moving its items. The view has to forget them at
    // once, and neither the rest of the movement nor going back may touch them again.
    void deletesWhileTheViewSlides()
    {
        User::show(m_example->window());
        m_example->action(Command::ViewModel)->trigger();
        select(own(5006));
        auto *view = User::field<ModelView>(m_example->window());
        view->sltReceivedBaseNode(own(5005));
        view->insertReferences(own(5006), true, true);
        // Makes sure that the movement has started. Without it the deletion would meet a view at
        // rest and the test would prove nothing.
        QVERIFY(view->isMoving());
        m_example->messages.answers = { UserMessage::Answer::Yes };
        QVERIFY(m_example->confirm(Command::DeleteNode));
        // 6030 is the position of the vent 5006, so the view has to drop the children of a deleted
        // node as well.
        QVERIFY(!own(5006) && !view->node({ 5006, 1 }) && !view->node({ 6030, 1 }));
        QTRY_VERIFY_WITH_TIMEOUT(!view->isMoving(), 20'000);
        // Nothing is compared after this. Going back and painting the view would crash if it still
        // held pointers to deleted nodes.
        view->sltBack();
        view->grab();
    }

    // A description that is typed but not yet saved has to be settled before another command
    // changes the node. Cancel stops the command, Save stores the text first and then lets it run.
    void theDocumentIsSettledAndReloaded()
    {
        select(own(5005));
        const auto rows = [this] {
            // Widgets released with deleteLater() live on until such events are handled. They are
            // handled here so that an outdated table or row is not counted.
            QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
            return User::field<ChildrenTable>(m_example->window())->rows().size();
        };
        const qsizetype rowsBefore = rows();
        User::type(User::field(m_example->window(), "description"), "text", u"Typed"_s);
        const auto tick = [](QDialog *dialog) { User::click(dialog, u"SideVent"_s); };

        m_example->messages.answers = { UserMessage::Answer::Cancel };
        QVERIFY(!m_example->confirm(Command::CheckChildren, tick));
        m_example->messages.answers = { UserMessage::Answer::Save };
        QVERIFY(m_example->confirm(Command::CheckChildren, tick));
        QCOMPARE(own(5005)->description().text(), u"Typed"_s);
        // Ticking SideVent adds four nodes to the 50 of the example. Only one of them is a direct
        // child of 5005, hence the single new row below.
        QCOMPARE(nodesOfModel(1).size(), 54);
        QCOMPARE(rows(), rowsBefore + 1);
    }

    // One dialog adds several nodes, since it stays open after each press. Refused attempts have
    // to leave nothing behind, which the count of 50 and the unmodified model show.
    void addsNodesInARow()
    {
        run(Command::AddNode, own(5005), [](QDialog *dialog) {
            QCOMPARE(press(dialog, u"Add Node"_s), u"Failed: No browse name specified."_s);
            User::type(dialog, "BrowseName", u"Floor1"_s);
            chooseType(dialog, "referenceType", u"Organizes"_s);
            QVERIFY(press(dialog, u"Add Node"_s).contains("FolderType"_L1));
            QVERIFY(nodesOfModel(1).size() == 50 && !isModified(1));

            chooseType(dialog, "referenceType", u"HasProperty"_s);
            chooseType(dialog, "DataType", u"Int32"_s);
            User::type(dialog, "ValueRank", u"-1"_s);
            User::choose(User::field<QComboBox>(User::field(dialog, "Value")), u"Int32"_s);
            User::type(dialog, "Value", u"5"_s);
            QCOMPARE(press(dialog, u"Add Node"_s), u"Succeeded"_s);
            // The same entries are used a second time without typing a name. The dialog counts on
            // from Floor1 by itself, so the loop below finds Floor1 and Floor2, both with the
            // value 5.
            QCOMPARE(press(dialog, u"Add Node"_s), u"Succeeded"_s);
        });
        saveAndReopen();
        for (const QString &name : { u"Floor1"_s, u"Floor2"_s }) {
            const ZuVideNode *floor = own(5005)->getProperty({ name, 1 });
            QVERIFY(floor && floor->modelParent() == own(5005));
            QCOMPARE(floor->typeDefinitionId(), UaNodeId(PropertyType));
            QCOMPARE(floor->value().getInt32(), 5);
            QCOMPARE(floor->valueRank(), -1);
        }
    }

    // Applying a dialog in which nothing was edited has to report success and yet change nothing,
    // down to the exported text.
    void changesOnlyWhatWasEdited()
    {
        // Has more decimals than a field might show. If the dialog wrote back a rounded number,
        // the comparison of the exports would fail.
        own(6030)->setMinimumSamplingInterval(1234.56789);
        const QByteArray before = exportedXml();
        QVERIFY(!before.isEmpty());
        for (const quint32 number : { 6021, 6028, 6030 }) {
            run(Command::ChangeNode, own(number),
                [](QDialog *dialog) { QCOMPARE(press(dialog, u"Apply"_s), u"Succeeded"_s); });
        }
        QVERIFY(!isModified(1));
        QCOMPARE(exportedXml(), before);

        run(Command::ChangeNode, own(6004), [](QDialog *dialog) {
            User::type(dialog, "BrowseName", {});
            QVERIFY(press(dialog, u"Apply"_s).endsWith("cannot be empty."_L1));
            User::type(dialog, "BrowseName", u"Angle"_s);
            User::type(dialog, "NodeId", u"6005"_s);
            QCOMPARE(press(dialog, u"Apply"_s), u"New NodeId allready exists. "_s);
            // The id was refused, but the model is modified already: the new browse name was
            // applied before the id was looked at. Apply is therefore not all or nothing, and what
            // succeeded before a failure stays.
            QVERIFY(isModified(1));
            User::type(dialog, "NodeId", u"6100"_s);
            User::choose(User::field<QComboBox>(dialog, "modellingRule"), u"Optional"_s);
            QCOMPARE(press(dialog, u"Apply"_s), u"Succeeded"_s);
        });
        saveAndReopen();
        QCOMPARE(own(6100)->modellingRule(), UaNodeId(Optional));
        QCOMPARE(own(6100)->dataTypeId(), UaNodeId(3001, 1));
        // Only the declaration was renamed. 6030 is its counterpart in a vent and takes over the
        // name.
        QCOMPARE(own(6030)->browseName().name(), u"Angle"_s);
    }

    // Changing the data type converts the value where that is possible: the double 64.0 becomes
    // the float 64.0F. A number cannot become a Guid, so that change does not go through and the
    // float stays.
    void valueFollowsItsDataType()
    {
        QCOMPARE(own(6023)->value(), UaValue(64.0));
        run(Command::ChangeNode, own(6023), [](QDialog *dialog) {
            chooseType(dialog, "DataType", u"Float"_s);
            QCOMPARE(press(dialog, u"Apply"_s), u"Succeeded"_s);
        });
        QCOMPARE(own(6023)->value(), UaValue(64.0F));
        run(Command::ChangeNode, own(6023), [](QDialog *dialog) {
            chooseType(dialog, "DataType", u"Guid"_s);
            QCOMPARE(press(dialog, u"Apply"_s), u"Nothing was changed."_s);
        });

        // Both ServerState and RedundancySupport are enumerations. The number 1 therefore stays as
        // it is when one replaces the other.
        UaValue number;
        number.toEnumeration(1);
        own(6023)->setDataTypeId({ 852, 0 }); // ServerState
        own(6023)->setValue(number);
        run(Command::ChangeNode, own(6023), [](QDialog *dialog) {
            chooseType(dialog, "DataType", u"RedundancySupport"_s);
            QCOMPARE(press(dialog, u"Apply"_s), u"Succeeded"_s);
        });
        QCOMPARE(own(6023)->value(), number); // as the dialog shows it
    }

    void asksBeforeInstancesLoseWhatWasEntered()
    {
        const UaValue position = own(6030)->value(); // that of a vent in North House
        // Empties the list, so that the comparison below sees only what this command asks: one
        // question, although the change would also reach instances.
        m_example->messages.takeTitles();
        run(Command::ChangeNode, own(6004), [](QDialog *dialog) {
            chooseType(dialog, "DataType", u"Guid"_s);
            QCOMPARE(press(dialog, u"Apply"_s), u"Nothing was changed."_s);
        });
        QCOMPARE(m_example->messages.takeTitles(), QStringList(u"Modify Node"_s));
        QCOMPARE(own(6030)->value(), position);
        QVERIFY(!isModified(1));
    }

    // Moves a data type from DI, index 1, to Robotics, index 3, and renames it in the same step.
    // Its encodings and their descriptions have to follow.
    void movesAndRenamesAStructure()
    {
        open({ u"($MODELS)/Opc.Ua.IA.NodeSet2.ua"_s, u"robotics.ua"_s });
        const auto apply = [](QDialog *dialog, const UaNodeId &nodeId) {
            User::field<DialogWidgetNodeId>(dialog, "NodeId")->setNodeId(nodeId);
            return press(dialog, u"Apply"_s);
        };
        run(Command::ChangeNode, own(6525), [&](QDialog *dialog) { // a field of another structure
            // This node cannot leave DI, because something that stays there still needs it.
            QVERIFY(apply(dialog, { 9000, 3 }).endsWith("needs the node."_L1));
        });
        run(Command::ChangeNode, own(15889), [&](QDialog *dialog) {
            User::type(dialog, "BrowseName", u"Outcome"_s);
            QCOMPARE(apply(dialog, { 9000, 3 }), u"Succeeded"_s);
        });
        m_example->action(Command::SaveAll)->trigger();
        m_example->window()->lifeCycle()->clearProject(false);
        m_example->window()->lifeCycle()->loadProject(m_example->path("di.tt2pro"));

        // The cast is unchecked. It relies on the moved node being a data type and on its having
        // been found after loading.
        const auto *type = static_cast<UaDataType *>(ZuVideNode::findNode({ 9000, 3 }));
        QCOMPARE(type->definition()->name().name(), u"Outcome");
        QStringList descriptions;
        for (const ZuVideNode *encoding : forwardTargets(type, HasEncoding)) {
            QCOMPARE(encoding->nodeId().namespaceIndex(), 3);
            for (const ZuVideNode *description : forwardTargets(encoding, HasDescription))
                descriptions.append(description->browseName().toString());
        }
        // Two descriptions are expected, each with the new namespace and the new name. A missing,
        // additional or unrenamed one makes the lists differ.
        QCOMPARE(descriptions, QStringList(2, u"3:Outcome"_s));
    }

    // DI is loaded before ADI, and ADI is locked. An edit of DI is refused if it would need a
    // change in ADI or would make DI refer to a model above it.
    void refusesWhatNoFileWouldHold()
    {
        open({ u"($MODELS)/Opc.Ua.Adi.NodeSet2.ua"_s });
        run(Command::ChangeNode, own(5002), [](QDialog *dialog) { // ADI overrides ParameterSet
            User::type(dialog, "BrowseName", u"Parameters"_s);
            QVERIFY(press(dialog, u"Apply"_s).endsWith("is locked."_L1));
        });
        run(Command::AddNode, own(5001), [](QDialog *dialog) {
            User::type(dialog, "BrowseName", u"Cycle"_s);
            chooseType(dialog, "referenceType", u"HasProperty"_s);
            chooseType(dialog, "DataType", u"ExecutionCycleEnumeration"_s);
            QVERIFY(press(dialog, u"Add Node"_s).contains("belongs to a higher model"_L1));
        });
        run(Command::ChangeNode, own(5001), [](QDialog *dialog) {
            chooseType(dialog, "typeDefinition", u"AccessorySlotType"_s);
            QVERIFY(press(dialog, u"Apply"_s).endsWith("is locked."_L1));
        });
        QCOMPARE(own(5001)->typeDefinitionId(), UaNodeId(BaseObjectType));
        QVERIFY(!isModified(1) && !isModified(2));
    }

    // The first dialog adds nothing. Its choices are kept all the same, and the next one starts
    // with them.
    void addNodeStartsAsItWasLeft()
    {
        run(Command::AddNode, own(5005), [](QDialog *dialog) {
            User::choose(User::field<QComboBox>(User::field(dialog, "nodeClass")), u"Method"_s);
            User::choose(User::field<QComboBox>(dialog, "modellingRule"), u"Optional"_s);
            User::click(dialog, u"NodeId generated"_s);
        });
        run(Command::AddNode, own(5005), [](QDialog *dialog) {
            QCOMPARE(User::field<QComboBox>(User::field(dialog, "nodeClass"))->currentText(),
                     u"Method");
            QCOMPARE(User::field<QComboBox>(dialog, "modellingRule")->currentText(), u"Optional");
            QVERIFY(!User::button(dialog, u"NodeId generated"_s)->isChecked());
        });
    }

    // A reference added to a declaration in a type has to appear at its instances too, where it
    // leads to the instance's own counterpart of the target.
    void instancesFollowAdditionalReferences()
    {
        ZuVideNode *declaration = own(5006)->instanceDeclarationNode();
        ZuVideNode *target = own(1001)->modelChildren().first();
        select(declaration);
        QVERIFY(m_example->confirm(Command::AdditionalReferences, [&](QDialog *dialog) {
            // The name lacks its last letter and matches no reference type. OK has to refuse it
            // with a message and leave the dialog open for the correction.
            QTest::keyClicks(dialog->focusWidget(),
                             u"Influence"_s); // what stands there is selected
            User::click(User::okButton(dialog));
            QVERIFY(dialog->isVisible());
            QCOMPARE(m_example->messages.takeTitles(), { u"The edit is not possible"_s });
            chooseType(dialog, "referenceType", u"Influences"_s);
            auto *tree = User::field<QTreeView>(dialog, "targets");
            tree->setCurrentIndex(
                static_cast<UaInformationModel *>(tree->model())->provideRow(target));
            QTest::keyClick(tree, Qt::Key_Space);
        }));
        // Saved as ids because reopening loads all nodes anew, after which the two pointers must
        // not be used.
        const UaNodeId declarationId = declaration->nodeId();
        const UaNodeId targetId = target->nodeId();
        saveAndReopen();
        QCOMPARE(forwardTargets(ZuVideNode::findNode(declarationId), { 4001, 1 }),
                 { ZuVideNode::findNode(targetId) });
        const QList<ZuVideNode *> ofInstance = forwardTargets(own(5006), { 4001, 1 });
        QVERIFY(ofInstance.contains(ZuVideNode::findNode(targetId)->similarNodes().first()));
    }

    void addsReferences()
    {
        run(Command::AddReference, own(5006), [](QDialog *dialog) {
            const auto add = [dialog](const UaNodeId &source, const UaNodeId &target) {
                User::field<DialogWidgetBrowseNodeId>(dialog, "source")->setNodeId(source);
                User::field<DialogWidgetBrowseNodeId>(dialog, "target")->setNodeId(target);
                return press(dialog, u"Add Reference"_s);
            };
            // The dialog starts with the selected node as the source.
            QCOMPARE(User::field<DialogWidgetBrowseNodeId>(dialog, "source")->nodeId(),
                     UaNodeId(5006, 1));
            chooseType(dialog, "referenceType", u"Influences"_s);
            QCOMPARE(add({ 5006, 1 }, { 9, 1 }), u"Failed: Target node not found."_s);
            QVERIFY(add(ObjectsFolder, FolderType).endsWith("is locked."_L1));
            QCOMPARE(add({ 5006, 1 }, { 6026, 1 }), u"Succeeded"_s);
            chooseType(dialog, "referenceType", u"HasComponent"_s);
            // 5005 already has a child called RoofVent. A second one under the same name would
            // make browse paths ambiguous, so the reference is refused.
            QCOMPARE(add({ 5005, 1 }, { 5003, 1 }),
                     u"Failed: There would be two children named RoofVent."_s);
        });
        QVERIFY(m_example->output().contains("Reference from RoofVent to Alarms inserted."_L1));
        saveAndReopen();
        QVERIFY(own(5006)->reference({ 6026, 1 }, { 4001, 1 }, false));
    }

    void instancesFollowArguments()
    {
        // Collected anew for each click, since every click adds or removes a line.
        const auto lines
            = [](QDialog *dialog) { return dialog->findChildren<DialogWidgetArgumentLine *>(); };
        const auto click = [](DialogWidgetArgumentLine *line, int column) {
            User::click(qobject_cast<QAbstractButton *>(line->widgets().at(column)));
        };
        // Positions of the two buttons among the widgets of an argument line. They have to match
        // its layout, because the cast in click() gives null for a widget that is no button.
        constexpr int next = 5;
        constexpr int remove = 6;
        run(Command::AddArguments, own(7002), [&](QDialog *dialog) {
            click(lines(dialog).last(), remove); // the only output
            click(lines(dialog).first(), next);
            click(lines(dialog).first(), next);
            User::click(User::okButton(dialog));
        });
        QVERIFY(!m_example->output().contains("deleted"_L1));
        saveAndReopen();
        // Edited was only 7002, and 7005 has to show the same. One input and two clicks make three
        // arguments, and the array dimension has to follow that number. With its only argument
        // removed, the whole property OutputArguments goes.
        for (ZuVideNode *method : { own(7002), own(7005) }) {
            const MethodArguments input(method, u"InputArguments"_s);
            QCOMPARE(input.arguments().size(), 3);
            QCOMPARE(input.arguments().last().name(), input.arguments().first().name() + u'2');
            QCOMPARE(input.property()->arrayDimensions(), QList<quint32>{ 3 });
            QVERIFY(!MethodArguments(method, u"OutputArguments"_s).property());
        }
    }

    void argumentsNameNoHigherModel()
    {
        open({ u"($MODELS)/Opc.Ua.IA.NodeSet2.ua"_s, u"robotics.ua"_s });
        const UaNodeId initLock(6393, 1);
        const UaNodeId deviceHealth(6244, 1);
        run(Command::AddArguments, ZuVideNode::findNode(initLock), [&](QDialog *dialog) {
            chooseType(dialog, "argumentDataType", u"OperationalModeEnumeration"_s); // of Robotics
            User::click(User::okButton(dialog));
            // The dialog staying open is the sign of refusal: a method of DI cannot use a type of
            // Robotics, which is loaded after it. The DI enumeration chosen next is accepted.
            QVERIFY(dialog->isVisible());
            chooseType(dialog, "argumentDataType", u"DeviceHealthEnumeration"_s);
            User::click(User::okButton(dialog));
        });
        const MethodArguments input(ZuVideNode::findNode(initLock), u"InputArguments"_s);
        QCOMPARE(input.arguments().first().dataTypeId(), deviceHealth);
    }
};

QTEST_MAIN(tst_NodeEditCommands)
#include "tst_nodeeditcommands.moc"
