/*
 * Tests references that cannot be made yet because a node at one end, or their reference type, is
 * not loaded. AwaitedReferences::add() notes source, target and reference type, addStandIns()
 * gives the waiting nodes of a model provisional references so that they can be used meanwhile,
 * and connect() makes the real ones once the missing nodes have been added. The tests follow this
 * order and in between change, copy, move or delete the nodes concerned.
 */
#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "project/loadedmodels.h"
#include "services/checks/missingnodes.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "support/basemodel.h"
#include "support/reported.h"

#include <QTest>

using namespace Qt::StringLiterals;
using enum BaseNodeId;

/// Nodes of model 2 wait for some of model 1.
class tst_AwaitedReferences : public QObject
{
    Q_OBJECT

private slots:
    void init() { BaseModel::create({ u"urn:base"_s, u"urn:lower"_s, u"urn:own"_s }); }
    void cleanup() { clearLoadedModels(); }

    void whoeverChoosesATypeHasAnswered_data()
    {
        QTest::addColumn<UaNodeId>("chosen");
        QTest::addColumn<UaNodeId>("expected");
        QTest::newRow("none") << UaNodeId(BaseObjectType) << m_missing;
        QTest::newRow("another") << UaNodeId(FolderType) << UaNodeId(FolderType);
    }
    void whoeverChoosesATypeHasAnswered()
    {
        QFETCH(const UaNodeId, chosen);
        ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Pump"_s);
        awaitType(node);
        QCOMPARE(node->typeDefinitionId(), BaseObjectType);
        node->setTypeDefinitionId(chosen);
        BaseModel::addSubtype(BaseObjectType, m_missing, u"PumpType"_s);
        AwaitedReferences::connect();
        QTEST(node->typeDefinitionId(), "expected");
        QCOMPARE(forwardTargets(node, HasTypeDefinition).size(), 1);
    }

    void returningReferencesKeepTheirOrder()
    {
        const ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Pump"_s);
        const QList<UaNodeId> folders{ { 12, 1 }, { 11, 1 }, { 13, 1 } };
        // Added in the order 13, 12, 11 while 12, 11, 13 is expected, so neither the order of
        // adding nor sorting by number gives the right result. Only the position passed along
        // does.
        for (const qsizetype position : { 2, 0, 1 })
            AwaitedReferences::add(folders.at(position), pump->nodeId(), Organizes, position);
        for (const UaNodeId &id : folders)
            BaseModel::add(ZuVideNode::Object, id, u"Folder"_s);
        AwaitedReferences::connect();
        QList<UaNodeId> sources;
        for (const QPointer<UaReference> &reference : pump->references())
            sources.append(reference->sourceNodeId());
        QCOMPARE(sources, folders);
    }

    /// A deleted type leaves its supertype to its users, also a missing one.
    void usersOfADeletedTypeWaitForItsSupertype()
    {
        ZuVideNode *type = BaseModel::add(ZuVideNode::ObjectType, { 1002, 2 }, u"BigPumpType"_s);
        ZuVideNode *feeds = BaseModel::add(ZuVideNode::ReferenceType, { 4001, 2 }, u"FeedsHot"_s);
        // The supertype is the source of HasSubtype, so here the missing node is the source and
        // the existing type the target.
        AwaitedReferences::add(m_missing, type->nodeId(), HasSubtype);
        AwaitedReferences::add({ 4000, 1 }, feeds->nodeId(), HasSubtype);
        AwaitedReferences::addStandIns(2);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Pump"_s);
        pump->setTypeDefinitionId(type->nodeId());
        ZuVideNode *valve = BaseModel::add(ZuVideNode::Object, { 2, 2 }, u"Valve"_s);
        // The reference uses the type that is about to be deleted, so it must survive with another
        // reference type.
        pump->addReference(valve, feeds->nodeId());
        // Neither type is used through its pointer after this, because carrying out the plan
        // removes the nodes.
        DeletionPlan(type).carryOut();
        DeletionPlan(feeds).carryOut();
        QCOMPARE(pump->typeDefinitionId(), BaseObjectType);

        BaseModel::addSubtype(BaseObjectType, m_missing, u"PumpType"_s);
        BaseModel::addSubtype(NonHierarchicalReferences, { 4000, 1 }, u"Feeds"_s);
        AwaitedReferences::connect();
        QCOMPARE(pump->typeDefinitionId(), m_missing);
        // The reference between pump and valve now has the type 4000, the awaited supertype of the
        // deleted 4001.
        QVERIFY(pump->reference(valve->nodeId(), { 4000, 1 }, false));
    }

    void onlyTypesGetASupertype()
    {
        const ZuVideNode *start = BaseModel::add(ZuVideNode::Method, { 1, 2 }, u"Start"_s);
        AwaitedReferences::add(m_missing, start->nodeId(), HasSubtype);
        AwaitedReferences::addStandIns(2);
        QVERIFY(!start->superType());
        QVERIFY(start->isHierarchicalReferenced());
    }

    void copiesWaitToo()
    {
        ZuVideNode *type = BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"PlantType"_s);
        // Only the pump below the type is registered as waiting. It is mandatory, so that creating
        // an instance copies it.
        awaitType(
            BaseModel::addChild(type, ZuVideNode::Object, { 1, 2 }, u"Pump"_s, {}, Mandatory));
        const ZuVideNode *plant = Instantiator::createInstance(ZuVideNode::findNode(ObjectsFolder),
                                                               type->nodeId(), 2, false, {});
        BaseModel::addSubtype(BaseObjectType, m_missing, u"PumpType"_s);
        AwaitedReferences::connect();
        // The copy below the instance was never registered by the test, so the copying itself has
        // to pass on what the original waits for.
        QCOMPARE(plant->modelChildren().first()->typeDefinitionId(), m_missing);
    }

    void ownReferenceTypesGoOnGivingPlaces()
    {
        const ZuVideNode *type
            = BaseModel::add(ZuVideNode::ReferenceType, { 4001, 2 }, u"HasPump"_s);
        ZuVideNode *folder = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Folder"_s);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 2, 2 }, u"Pump"_s);
        folder->addReference(pump, type->nodeId());
        AwaitedReferences::add({ 4000, 1 }, type->nodeId(), HasSubtype);
        AwaitedReferences::addStandIns(2);
        QVERIFY(pump->isHierarchicalReferenced());
    }

    // "Down" means a move from namespace 2 to 1. The rows cover a change of number only, a move of
    // either end, and a move of both.
    void theEndsMayMove_data()
    {
        QTest::addColumn<UaNodeId>("pumpId");
        QTest::addColumn<UaNodeId>("valveId");
        QTest::newRow("other numbers") << UaNodeId(98, 2) << UaNodeId(99, 2);
        QTest::newRow("pump down") << UaNodeId(98, 1) << UaNodeId(99, 2);
        QTest::newRow("valve down") << UaNodeId(98, 2) << UaNodeId(99, 1);
        QTest::newRow("both down") << UaNodeId(98, 1) << UaNodeId(99, 1);
    }
    void theEndsMayMove()
    {
        QFETCH(const UaNodeId, pumpId);
        QFETCH(const UaNodeId, valveId);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Pump"_s);
        ZuVideNode *valve = BaseModel::add(ZuVideNode::Object, { 2, 2 }, u"Valve"_s);
        const UaNodeId feeds(4001, 1);
        AwaitedReferences::add(pump->nodeId(), valve->nodeId(), feeds);
        // Each change of a node id has to reach the waiting reference as well, otherwise connect()
        // would look for ends that no longer exist.
        Reported<NodeEdit>().setNodeId(valve, valveId);
        Reported<NodeEdit>().setNodeId(pump, pumpId);
        // A waiting reference belongs to the model with the higher index of its two ends: with the
        // pump in 1 and the valve in 2 it is found in 2, and with both in 1 it is found in 1.
        const quint16 higher = qMax(pumpId.namespaceIndex(), valveId.namespaceIndex());
        QCOMPARE(AwaitedReferences::ofModel(higher).size(), 1);
        BaseModel::addSubtype(NonHierarchicalReferences, feeds, u"Feeds"_s);
        AwaitedReferences::connect();
        QVERIFY(pump->reference(valveId, feeds, false));
    }

    void nothingWaitsForADeletedNode()
    {
        const ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"Pump"_s);
        const ZuVideNode *valve = BaseModel::add(ZuVideNode::Object, { 2, 1 }, u"Valve"_s);
        AwaitedReferences::add(pump->nodeId(), valve->nodeId(), { 4001, 1 });
        // Deletes the node directly and not through a DeletionPlan, so the destruction of the node
        // alone has to drop what waits for it.
        delete valve;
        QVERIFY(AwaitedReferences::ofNode(pump).isEmpty());
    }

    void noNewNodeGetsANodeIdThatAValueNames()
    {
        // No node has either id; they occur only in values, one as a single node id and one inside
        // a list. If the next free number were 1000, the values would name 1000 and 1001, and the
        // next number after the report would have to be 1002.
        const UaNodeId first = ZuVideNode::nextNodeId(ZuVideNode::ObjectType, 1);
        const UaNodeId second(first.numeric() + 1, 1);
        UaValue list;
        list.toListOfNodeIds({ second });
        BaseModel::add(ZuVideNode::Variable, { 1, 2 }, u"Pump"_s)->setValue(UaValue(first));
        BaseModel::add(ZuVideNode::Variable, { 2, 2 }, u"Pumps"_s)->setValue(list);
        MissingNodes::report();
        QCOMPARE(ZuVideNode::nextNodeId(ZuVideNode::ObjectType, 1).numeric(), second.numeric() + 1);
    }

    void someOfTheNodesThatMissATypeAreNamed()
    {
        for (const quint32 number : { 1, 2, 3, 4, 5 })
            awaitType(BaseModel::add(ZuVideNode::Object, { number, 2 }, u"P%1"_s.arg(number)));
        const QString text = MissingNodes::missingTypes(2);
        // Five nodes miss the type, three are named and the remaining 5 - 3 = 2 are only counted.
        QVERIFY2(text.contains("1001 (used by P1, P2, P3 and 2 more)"_L1), qPrintable(text));
    }

private:
    // Leaves the node with a provisional type, so a test can go on using it at once.
    void awaitType(const ZuVideNode *node) const
    {
        AwaitedReferences::add(node->nodeId(), m_missing, HasTypeDefinition);
        AwaitedReferences::addStandIns(2);
    }

    // Must not belong to any node until a test adds the type itself, or there would be nothing to
    // wait for.
    const UaNodeId m_missing{ 1001, 1 };
};

QTEST_GUILESS_MAIN(tst_AwaitedReferences)
#include "tst_awaitedreferences.moc"
