/*
 * Checks what a DeletionPlan takes along, what it changes in the nodes that stay, and when it has
 * to ask or refuse. A plan is built for one node, and lostWork() and lockedModel() can be asked
 * before carryOut() does the deletion. Each test loads its own TestProject and links new nodes to
 * it with add() and addFolder(). A QPointer that turned null shows that a node went, and
 * takeModified() shows which models changed.
 */
#include "core/uaextensionobject.h"
#include "project/modellocking.h"
#include "services/datatypes/methodarguments.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"
#include "support/reported.h"
#include "support/testproject.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_DeletionPlan : public QObject
{
    Q_OBJECT

    using enum BaseNodeId;

    // The parent must exist, as its node is used without a check. The new node hangs on it by this
    // one reference.
    static ZuVideNode *add(ZuVideNode::NodeClass nodeClass, const UaNodeId &parent,
                           const UaNodeId &referenceType, quint16 model = 1)
    {
        ZuVideNode *node
            = ZuVideNode::createInstance(nodeClass, ZuVideNode::nextNodeId(nodeClass, model));
        ZuVideNode::findNode(parent)->addReference(node, referenceType);
        return node;
    }
    static QPointer<ZuVideNode> addFolder(const ZuVideNode *parent)
    {
        return add(ZuVideNode::Object, parent->nodeId(), Organizes);
    }

private slots:
    void keepsWhatOthersHold()
    {
        const TestProject project({ .own = 1 });
        const ZuVideNode *objects = ZuVideNode::findNode(ObjectsFolder);
        const auto folder = addFolder(objects);
        const auto other = addFolder(objects);
        // The other folder holds this one as well, so it stays and in turn keeps belowShared.
        const auto shared = addFolder(folder);
        other->addReference(shared, Organizes);
        const auto belowShared = addFolder(shared);
        folder->addReference(belowShared, Organizes);
        const auto inner = addFolder(folder);
        const auto heldTwice = addFolder(inner);
        folder->addReference(heldTwice, Organizes);
        // Inner and heldTwice now hold each other in a circle. Their further holder is the folder
        // that goes, so the circle must not keep them.
        heldTwice->addReference(inner, Organizes);
        folder->addReference(FolderType, Organizes);
        folder->addReference(other, HasEncoding); // as only data types have it

        DeletionPlan plan(folder);
        plan.carryOut();
        QVERIFY(!folder && !inner && !heldTwice);
        QVERIFY(other && shared && belowShared && ZuVideNode::findNode(FolderType));
        QVERIFY(plan.formerParents() == QList{ ZuVideNode::findNode(ObjectsFolder) });
        QCOMPARE(TestProject::takeModified(), QList<quint16>{ 1 });
    }

    // Deleting the data type takes its subtype along, and each user of the subtype gets the
    // narrowest type still known for it: Int32 from the overridden node, Number from
    // AnalogItemType, or BaseDataType where nothing narrows it.
    void usersOfTypesFallBack()
    {
        const TestProject project({ .own = 3 });
        ZuVideNode *dataType = add(ZuVideNode::DataType, Int32, HasSubtype);
        const UaNodeId subtype
            = add(ZuVideNode::DataType, dataType->nodeId(), HasSubtype)->nodeId();
        ZuVideNode *variable = add(ZuVideNode::Variable, ObjectsFolder, Organizes, 2);
        variable->setDataTypeId(subtype);
        ZuVideNode *number = add(ZuVideNode::Variable, ObjectsFolder, Organizes, 2);
        number->setTypeDefinitionId({ 2368, 0 }); // AnalogItemType
        number->setDataTypeId(subtype);
        ZuVideNode *declaration = add(ZuVideNode::Variable, ObjectsFolder, Organizes, 2);
        declaration->setDataTypeId(Int32);
        ZuVideNode *narrower = add(ZuVideNode::Variable, ObjectsFolder, Organizes, 2);
        narrower->setOverridedNode(declaration);
        narrower->setDataTypeId(subtype);
        ZuVideNode *other = add(ZuVideNode::Variable, ObjectsFolder, Organizes, 2);
        other->setOverridedNode(declaration);
        other->setDataTypeId(String); // a lower model was changed elsewhere
        UaExtensionObject object;
        object.setIdentifier(subtype);
        UaValue value;
        value.toExtensionObject(object);
        other->setValue(value);
        ZuVideNode *method = add(ZuVideNode::Method, ObjectsFolder, HasComponent, 3);
        const MethodArguments input(method, u"InputArguments"_s);
        Reported<NodeEdit> edit;
        input.setArguments({ UaArgument(u"a"_s, {}, subtype, -1, {}) }, edit, { 6001, 3 }, {});
        // Takes the marks that the setup left, so that the next call reports the deletion alone.
        TestProject::takeModified();

        DeletionPlan(dataType).carryOut();
        QCOMPARE(variable->dataTypeId(), UaNodeId(BaseDataType));
        QCOMPARE(number->dataTypeId(), UaNodeId(Number));
        QCOMPARE(narrower->dataTypeId(), UaNodeId(Int32));
        QCOMPARE(other->dataTypeId(), UaNodeId(String));
        QCOMPARE(input.arguments().first().dataTypeId(), UaNodeId(BaseDataType));
        QCOMPARE(TestProject::takeModified(), (QList<quint16>{ 1, 2, 3 }));

        ZuVideNode *referenceType = add(ZuVideNode::ReferenceType, HasEventSource, HasSubtype);
        const UaNodeId derived
            = add(ZuVideNode::ReferenceType, referenceType->nodeId(), HasSubtype)->nodeId();
        // Both references fall back to HasEventSource and would then be equal, so one is left. It
        // leads from model 2 to model 3, and the change counts for model 3, while model 1 is
        // changed because it held the types.
        variable->addReference(method, referenceType->nodeId());
        variable->addReference(method, derived);
        DeletionPlan(referenceType).carryOut();
        QCOMPARE(variable->outgoingReferences().size(), 1);
        QVERIFY(variable->reference(method->nodeId(), HasEventSource, false));
        QCOMPARE(TestProject::takeModified(), (QList<quint16>{ 1, 3 }));
    }

    void valuesInInstancesOfTheTypeAreAskedAbout()
    {
        const TestProject project({ .own = 1 });
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 1, 1 }, u"PumpType"_s);
        BaseModel::addChild(type, ZuVideNode::Variable, { 2, 1 }, u"Speed"_s, BaseDataVariableType,
                            Mandatory);
        ZuVideNode *pump = BaseModel::addChild(ZuVideNode::findNode(ObjectsFolder),
                                               ZuVideNode::Object, { 3, 1 }, u"Pump"_s, { 1, 1 });
        Instantiator::createComponents(pump, type->nodeId(), true, false);
        // The Speed of the pump comes from the type alone and may go without a question. Once it
        // is given 5.5, the plan has to report it.
        QVERIFY(DeletionPlan(type).lostWork().isEmpty());
        pump->modelChildren().first()->setValue(UaValue(5.5));
        QVERIFY(!DeletionPlan(type).lostWork().isEmpty());
    }

    // Makes an instance of the object and variable types found below the two roots and expects
    // EnteredWork to find nothing in its parts. What the instantiator makes must not look like
    // something typed in, or deleting an untouched instance would ask.
    void newInstancesOfOfficialTypesHoldNoWork()
    {
        const TestProject project(
            { .installed = { u"Opc.Ua.Di.NodeSet2.ua"_s, u"Opc.Ua.IA.NodeSet2.ua"_s,
                             u"Opc.Ua.Robotics.NodeSet2.ua"_s, u"Opc.Ua.Machinery.NodeSet2.ua"_s,
                             u"Opc.Ua.Glass.NodeSet2.ua"_s },
              .own = 1 });
        ZuVideNode *objects = ZuVideNode::findNode(ObjectsFolder);
        for (const BaseNodeId root : { BaseObjectType, BaseVariableType }) {
            for (const UaNodeId &type : ZuVideNode::allSubTypesOf(root, true)) {
                ZuVideNode *instance = Instantiator::createInstance(
                    objects, type, TestProject::own(), false, Organizes);
                Instantiator::addAdditionalForwardReferences(instance);
                const QList<QPointer<ZuVideNode>> parts = instance->modelChildrenAll();
                EnteredWork work;
                work.addNodes({ parts.cbegin(), parts.cend() });
                QVERIFY2(work.isEmpty(), qPrintable(type.toString()));
            }
        }
    }

    void referencesOfNoOtherTypeGo()
    {
        const TestProject project({ .own = 1 });
        const ZuVideNode *objects = ZuVideNode::findNode(ObjectsFolder);
        const auto folder = addFolder(objects);
        const auto other = addFolder(objects);
        // Both of these are abstract, so a reference cannot fall back to the supertype as it does
        // with HasEventSource. A hierarchical one becomes HasComponent if its target has no other
        // place, and otherwise the reference goes.
        for (const BaseNodeId above : { NonHierarchicalReferences, HierarchicalReferences }) {
            ZuVideNode *type = add(ZuVideNode::ReferenceType, above, HasSubtype);
            const auto placed = addFolder(folder);
            // The Organizes reference from addFolder() has to go, so that the type under test is
            // the one thing that holds the node.
            delete folder->reference(placed->nodeId(), Organizes, false);
            folder->addReference(placed, type->nodeId());
            QVERIFY(DeletionPlan(type).lostWork().isEmpty() == (above == HierarchicalReferences));
            // Objects holds the other folder too, so this reference is not replaced but lost, and
            // the plan has something to report in both rounds.
            folder->addReference(other, type->nodeId());
            DeletionPlan plan(type);
            QVERIFY(!plan.lostWork().isEmpty());
            plan.carryOut();
            QCOMPARE(bool(folder->reference(placed->nodeId(), HasComponent, false)),
                     above == HierarchicalReferences);
            // What is left is the reference from Objects.
            QCOMPARE(other->references().size(), 1);
        }
    }

    void nodesThatReferToWhatGoesAreAskedAbout()
    {
        const TestProject project({ .own = 1 });
        ZuVideNode *objects = ZuVideNode::findNode(ObjectsFolder);
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 1, 1 }, u"DoorType"_s);
        ZuVideNode *opening = BaseModel::addChild(type, ZuVideNode::Object, { 2, 1 }, u"Opening"_s,
                                                  BaseObjectType, Mandatory);
        ZuVideNode *open = BaseModel::addChild(type, ZuVideNode::Object, { 3, 1 }, u"Open"_s,
                                               BaseObjectType, Mandatory);
        constexpr BaseNodeId toState{ 52 };
        // Deleting open would take this reference from opening, which stays, so the plan asks.
        // Deleting opening takes its own reference along and needs no question.
        opening->addReference(open, toState);
        QVERIFY(!DeletionPlan(open).lostWork().isEmpty());
        QVERIFY(DeletionPlan(opening).lostWork().isEmpty());
        QVERIFY(DeletionPlan(type).lostWork().isEmpty()); // both go

        // An instance has that from its type.
        ZuVideNode *door = Instantiator::createInstance(objects, type->nodeId(), TestProject::own(),
                                                        false, Organizes);
        Instantiator::addAdditionalForwardReferences(door);
        const auto part = [door](const ZuVideNode *declaration) {
            return Instantiator::nodeWithPath(door, { declaration->browseName() });
        };
        ZuVideNode *openHere = part(open);
        // The door must have the reference between its own parts, or the next check would pass
        // without showing anything.
        QVERIFY(part(opening)->reference(openHere->nodeId(), toState, false));
        QVERIFY(DeletionPlan(openHere).lostWork().isEmpty());

        const auto folder = addFolder(objects);
        // This reference was added to the folder and does not come from the type. Deleting the
        // door would therefore take something from the folder, while deleting the folder just
        // takes its own reference along.
        folder->addReference(openHere, Organizes);
        QVERIFY(!DeletionPlan(door).lostWork().isEmpty());
        QVERIFY(DeletionPlan(folder).lostWork().isEmpty());
    }

    void lockedModelsRefuse()
    {
        const TestProject project({ .copies = { u"Opc.Ua.Di.NodeSet2.ua"_s }, .own = 1 });
        ZuVideNode *health = TestProject::node("DI/", 6244);
        // Model 2 uses the data type here and holds the folder below, so deleting either one would
        // change model 2. Once that is locked the plan names it, though the folder itself is in
        // model 1.
        add(ZuVideNode::Variable, ObjectsFolder, Organizes, 2)->setDataTypeId(health->nodeId());
        ZuVideNode *folder = add(ZuVideNode::Object, ObjectsFolder, Organizes);
        add(ZuVideNode::Object, ObjectsFolder, Organizes, 2)->addReference(folder, Organizes);
        for (ZuVideNode *node : { health, folder })
            QVERIFY(!DeletionPlan(node).lockedModel());
        ModelLocking::createInstace()->lockModel(2);
        for (ZuVideNode *node : { health, folder })
            QCOMPARE(DeletionPlan(node).lockedModel(), std::optional<quint16>(2));
    }
};

QTEST_GUILESS_MAIN(tst_DeletionPlan)
#include "tst_deletionplan.moc"
