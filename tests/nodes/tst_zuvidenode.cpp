/*
 * Checks the nodes and the registry that finds them by NodeId: how nodes are created and numbered,
 * which changes spread from one node to others, and what goes with a node when it is deleted.
 * Creating a node registers it under its NodeId, so findNode, nextNodeId and changeNodeIds see the
 * nodes of a test without further steps. Links between nodes carry names and deletion along, and
 * two tests close such links to circles that the code must survive. The registry is shared, so
 * init creates the base model for each test and cleanup deletes the nodes that are left.
 */
#include "documentation/nodedocumentation.h"
#include "nodes/uadatatype.h"
#include "nodes/uamethod.h"
#include "nodes/uavariable.h"
#include "support/basemodel.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_ZuVideNode : public QObject
{
    Q_OBJECT

private slots:
    void init() { BaseModel::create(); }
    void cleanup() { ZuVideNode::deleteAll(); }

    void createdByClass()
    {
        const qsizetype before = ZuVideNode::allNodes().size();
        // Node classes are single bits. 0 is none, 3 is two bits at once and 256 lies behind the
        // last class, so createInstance returns null and registers nothing.
        for (const int nodeClass : { 0, 3, 256 })
            QVERIFY(!ZuVideNode::createInstance(ZuVideNode::NodeClass(nodeClass), { 1, 1 }));
        QCOMPARE(ZuVideNode::allNodes().size(), before);
        for (const int nodeClass : { 1, 2, 4, 8, 16, 32, 64, 128 }) {
            const auto expected = ZuVideNode::NodeClass(nodeClass);
            const UaNodeId id(quint32(nodeClass), 1);
            ZuVideNode *node = ZuVideNode::createInstance(expected, id);
            QCOMPARE(node->nodeClass(), expected);
            QCOMPARE(ZuVideNode::findNode(id), node);
            QCOMPARE(ZuVideNode::nodeClassFromString(ZuVideNode::nodeClassToString(expected)),
                     expected);
        }
        // The names are matched with their exact case.
        QCOMPARE(ZuVideNode::nodeClassFromString(u"object"_s), ZuVideNode::NoClass);
    }

    void sameNodeIdTwice()
    {
        const UaNodeId id(1, 1);
        auto *first = new ZuVideNode(id);
        auto *second = new ZuVideNode(id);
        // The node created last takes over the NodeId. Deleting the earlier one must not remove
        // the entry, since that belongs to second by then.
        QCOMPARE(ZuVideNode::findNode(id), second);
        delete first;
        QCOMPARE(ZuVideNode::findNode(id), second);

        // A reader gives the NodeId back to the node that had it first and drops the new one.
        auto *duplicate = new ZuVideNode(id);
        // duplicate took the NodeId when it was created. Once second is registered again, deleting
        // duplicate leaves the entry alone.
        ZuVideNode::registerNode(second);
        delete duplicate;
        QCOMPARE(ZuVideNode::findNode(id), second);
        ZuVideNode::deleteOne(id);
        QVERIFY(!ZuVideNode::findNode(id));
        delete second;
    }

    void nextNodeId()
    {
        // Numbers for objects begin at 5001 and are counted separately in each namespace.
        const auto next = [](quint16 ns) { return ZuVideNode::nextNodeId(ZuVideNode::Object, ns); };
        QCOMPARE(next(2), UaNodeId(5001, 2));
        for (const quint32 number : { 5001, 5002, 5004, 6001, 7010 })
            new ZuVideNode(UaNodeId(number, 2));
        // The next number follows the highest one taken in the range of objects, here 5004. 6001
        // and 7010 lie beyond that range and don't count.
        QCOMPARE(next(2), UaNodeId(5005, 2)); // 5003 may have been deleted
        QCOMPARE(next(2), UaNodeId(5005, 2)); // nobody took it
        // With 6000 taken the count goes on past the range: 6001 is in use as well, so 6002 is the
        // first free number.
        new ZuVideNode(UaNodeId(6000, 2));
        QCOMPARE(next(2), UaNodeId(6002, 2)); // variables have theirs there
        QCOMPARE(next(1), UaNodeId(5001, 1));
        // One more than the highest 32-bit number would wrap round to 0. These two must not push
        // the count up, so a view still gets 8001.
        for (const quint32 number : { 0xFFFFFFFE, 0xFFFFFFFF }) // the last two of all
            new ZuVideNode(UaNodeId(number, 1));
        QCOMPARE(ZuVideNode::nextNodeId(ZuVideNode::View, 1), UaNodeId(8001, 1));
    }

    void namesArePassedOn()
    {
        ZuVideNode *declaration = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"<Motor>"_s);
        ZuVideNode *equal = BaseModel::add(ZuVideNode::Object, { 2, 1 }, u"<Motor>"_s);
        ZuVideNode *own = BaseModel::add(ZuVideNode::Object, { 3, 1 }, u"Motor1"_s);
        ZuVideNode *overriding = BaseModel::add(ZuVideNode::Object, { 4, 1 }, u"<Motor>"_s);
        equal->setInstanceDeclarationNode(declaration);
        own->setInstanceDeclarationNode(declaration);
        overriding->setOverridedNode(declaration);
        declaration->setInstanceDeclarationNode(equal); // a damaged file may hold a circle

        // The new names reach nodes linked by declaration or override if they had the same name
        // until now. own has a different one and keeps it.
        declaration->setBrowseName(UaQualifiedName(u"<Pump>"_s, 1));
        declaration->setDisplayName(UaLocalizedText(u"Pump"_s, u"en"_s));
        for (const ZuVideNode *node : { declaration, equal, overriding }) {
            QCOMPARE(node->browseName().name(), u"<Pump>"_s);
            QCOMPARE(node->displayName().text(), u"Pump"_s);
        }
        QCOMPARE(own->browseName().name(), u"Motor1"_s);
        QCOMPARE(own->displayName().text(), u"Motor1"_s);
    }

    void symbolicName()
    {
        TraceLines trace;
        auto *node = new ZuVideNode(UaNodeId(1, 1));
        node->setBrowseName(UaQualifiedName(u"Motor Speed"_s, 1));
        // Without a stored symbolic name it is derived from the BrowseName, with the space turned
        // into an underscore.
        QCOMPARE(node->symbolicName(), u"Motor_Speed"_s);
        node->setSymbolicName(u"Speed"_s);
        // Setting an equal BrowseName is no change and keeps the stored symbolic name. The
        // different one below discards it.
        node->setBrowseName(node->browseName());
        QCOMPARE(node->symbolicName(), u"Speed"_s);
        QVERIFY(trace.take().isEmpty());
        node->setBrowseName(UaQualifiedName(u"Torque"_s, 2));
        QCOMPARE(node->symbolicName(), u"Torque"_s);
        QVERIFY(node->storedSymbolicName().isEmpty());
        // The message is only a hint: the BrowseName with the higher index has been set
        // nevertheless.
        QCOMPARE(trace.take(),
                 u"NamespaceIndex of the BrowseName Torque (2) is higher than the "
                 "NamespaceIndex of the NodeId (1:1)\n"_s);
    }

    void arrayDimensions()
    {
        ZuVideNode node;
        node.setValueRank(-1);
        // An empty list leaves the rank alone, while a filled one sets it to the number of
        // dimensions.
        node.setArrayDimensions({});
        QCOMPARE(node.valueRank(), -1);
        node.setArrayDimensions({ 3, 4 });
        QCOMPARE(node.valueRank(), 2);
        // Replaces the whole list by a single dimension, so the rank drops from 2 to 1.
        node.setArrayDimension(7);
        QCOMPARE(node.arrayDimensions(), QList<quint32>({ 7 }));
        QCOMPARE(node.valueRank(), 1);
    }

    void texts()
    {
        QCOMPARE(ZuVideNode::valueRankToString(-3), u"ScalarOrOneDimension"_s);
        // A rank without a name of its own is printed as a number of dimensions.
        QCOMPARE(ZuVideNode::valueRankToString(-4), u"-4 Dimensions"_s);
        QCOMPARE(ZuVideNode::accessLevelToString(0), u"0 (None)"_s);
        QCOMPARE(ZuVideNode::accessLevelToString(3), u"3 (CurrentRead|CurrentWrite)"_s);
        // No name belongs to 128, so the brackets stay empty. 0 is a case of its own with None.
        QCOMPARE(ZuVideNode::accessLevelToString(128), u"128 ()"_s);
        // The value is a set of bits: 5 is 1 + 4, and the names are listed from the lowest bit
        // upwards.
        QCOMPARE(ZuVideNode::eventNotifierToString(5),
                 u"5 (EventNotifierSubscribeToEvents|EventNotifierHistoryRead)"_s);
        QCOMPARE(UaVariable::valueHandlingToString(UaVariable::AlternativeHandling), u"asb"_s);
        // A text in a different case isn't recognised and falls back to the default.
        QCOMPARE(UaVariable::valueHandlingFromString(u"ASB"_s), UaVariable::DefaultHandling);
    }

    void copiesAttributesOfItsClass()
    {
        ZuVideNode *source = BaseModel::add(ZuVideNode::Variable, { 1, 1 }, u"Speed"_s);
        source->setDescription(UaLocalizedText(u"rpm"_s, {}));
        source->setDataTypeId(BaseNodeId::BaseDataType);
        source->setValue(UaValue(5));
        source->setValueRank(-1);
        source->setAccessLevel(3);
        source->setEventNotifier(1); // no attribute of a variable
        ZuVideNode *target = ZuVideNode::createInstance(ZuVideNode::Variable, { 2, 1 });
        // copy goes by the node class, so the event notifier of target stays 0. target also keeps
        // its own NodeId, under which it is registered.
        ZuVideNode::copy(source, target);
        QCOMPARE(target->browseName(), source->browseName());
        QCOMPARE(target->description(), source->description());
        QCOMPARE(target->value(), UaValue(5));
        QCOMPARE(target->valueRank(), -1);
        QCOMPARE(target->accessLevel(), 3);
        QCOMPARE(target->eventNotifier(), 0);
        QCOMPARE(target->nodeId(), UaNodeId(2, 1));
    }

    void documentationNamesTheCategory()
    {
        auto *node = new ZuVideNode(UaNodeId(1, 1));
        auto *documentation = new NodeDocumentation::NodeDocumentation;
        documentation->setGroup(UaQualifiedName(u"Drives"_s, 1));
        node->setDocumentation(documentation);
        // The category isn't set at the node itself: inCategory finds it through the group of the
        // documentation.
        QVERIFY(node->inCategory(UaQualifiedName(u"Drives"_s, 1)));
    }

    void deletesWhatBelongsToIt()
    {
        // QPointer turns null when its object is deleted, so the nodes can be checked after the
        // deletion without touching freed memory.
        const auto object = [](quint32 number) {
            return QPointer(ZuVideNode::createInstance(ZuVideNode::Object, { number, 1 }));
        };
        const auto parent = object(1);
        const auto child = object(2);
        const auto grandChild = object(3);
        child->setModelParent(parent);
        grandChild->setModelParent(child);
        // Deletion follows the model parents downwards over more than one level.
        delete parent;
        QVERIFY(!child && !grandChild);

        const auto base = object(4);
        const auto overriding = object(5);
        const auto instance = object(6);
        overriding->setOverridedNode(base);
        instance->setInstanceDeclarationNode(overriding);
        // The instance declaration moves on to the node that overriding had overridden. instance
        // therefore survives until base, the last of the chain, goes too.
        delete overriding;
        QCOMPARE(instance->instanceDeclarationNode(), base.data());
        delete base;
        QVERIFY(!instance);
    }

    void circlesFromDamagedFiles()
    {
        QList<ZuVideNode *> nodes;
        for (quint32 i = 0; i < 3; ++i)
            nodes.append(ZuVideNode::createInstance(ZuVideNode::Method, { 1 + i, 1 }));
        // Each pass closes a circle of one kind, from the first node to the second, the third and
        // back to the first. A link is entered at both of its ends.
        for (const auto type :
             { InternalReference::ModelParent, InternalReference::InstanceDeclaration }) {
            for (int i = 0; i < 3; ++i) {
                auto *link = new InternalReference(nodes[i], nodes[(i + 1) % 3], type);
                nodes[i]->addInternalReference(link);
                nodes[(i + 1) % 3]->addInternalReference(link);
            }
        }
        // The walk has to stop at nodes it has already seen: the three are the whole circle, with
        // nodes[0] itself among them.
        QCOMPARE(nodes[0]->modelChildrenAll().size(), 3);
        QVERIFY(nodes[0]->isParentOf(nodes[1]));
        QVERIFY(!ZuVideNode::findNode(BaseNodeId::ObjectsFolder)->isParentOf(nodes[1]));
        QVERIFY(static_cast<UaMethod *>(nodes[0])->methodDeclaration());
        // Takes the other two along the circle with it and must not come back to the node that is
        // already being deleted.
        delete nodes[0];
        QVERIFY(!ZuVideNode::findNode({ 2, 1 }) && !ZuVideNode::findNode({ 3, 1 }));
    }

    void changeNodeIds()
    {
        using enum BaseNodeId;
        ZuVideNode *feeds = BaseModel::addSubtype(HierarchicalReferences, { 1, 2 }, u"Feeds"_s);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 2, 2 }, u"Pump"_s);
        ZuVideNode *tank = BaseModel::add(ZuVideNode::Object, { 3, 2 }, u"Tank"_s);
        pump->addReference(tank, feeds->nodeId());
        pump->addReference(UaNodeId(9, 2), HasComponent); // not loaded
        // A file may tell a connection at both ends: each has an object of its own then.
        pump->addReference(UaNodeId(4, 2), feeds->nodeId());
        ZuVideNode *valve = BaseModel::add(ZuVideNode::Object, { 4, 2 }, u"Valve"_s);
        valve->addInverseReference(pump->nodeId(), feeds->nodeId());
        QVERIFY(pump->hasHierarchicalReference());

        // Pump and Tank change places.
        ZuVideNode::changeNodeIds({ { { 1, 2 }, { 1, 3 } },
                                    { { 2, 2 }, { 3, 2 } },
                                    { { 3, 2 }, { 2, 2 } },
                                    { { 9, 2 }, { 9, 3 } } });
        QCOMPARE(ZuVideNode::findNode({ 3, 2 }), pump);
        QCOMPARE(ZuVideNode::findNode({ 2, 2 }), tank);
        QVERIFY(!ZuVideNode::findNode({ 1, 2 }));
        // feeds has moved as well, so the reference is found by the new ids of both its target and
        // its type.
        QVERIFY(pump->reference({ 2, 2 }, { 1, 3 }, false));
        QVERIFY(pump->reference({ 9, 3 }, HasComponent, false));
        QVERIFY(pump->hasHierarchicalReference());
        // Changing a single NodeId also reaches the references that use the node as their type,
        // here seen from the inverse side by tank and valve.
        feeds->setNodeId({ 7, 1 });
        QVERIFY(tank->reference(pump->nodeId(), { 7, 1 }, true));
        QVERIFY(valve->reference(pump->nodeId(), { 7, 1 }, true));
    }
};

QTEST_GUILESS_MAIN(tst_ZuVideNode)
#include "tst_zuvidenode.moc"
