/*
 * Tests that a node which is removed and made again gets its former node id back. What counts as
 * the same node is decided by parent, node class and name; any other node gets a new number that
 * was not used before. remove() remembers a node and deletes it, next() asks which id a node would
 * get now, and the tests compare the answers. init() creates a plant with the number 5001 and a
 * motor with 5002 below it, so 5003 is the next new one.
 */
#include "nodes/formernodeids.h"
#include "support/basemodel.h"

#include <QTest>

#include <limits>

using namespace Qt::StringLiterals;

class tst_FormerNodeIds : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        BaseModel::create({ u"http://quorvane.test/base"_s, u"http://quorvane.test/own"_s });
        // The plant comes first, because addPart() uses it as parent and asks for the number below
        // its node id.
        m_pPlant = addPlant();
        m_pMotor = addPart(u"Motor"_s);
    }
    void cleanup() { ZuVideNode::deleteAll(); }

    void onlyWhatIsMadeAgainGetsTheNumber()
    {
        remove(m_pMotor);
        // 5002 is free again but kept for the motor. Another name or another parent gets 5003, and
        // a variable gets a number from a different range.
        QCOMPARE(next(u"Valve"_s), UaNodeId(5003, 2));
        QCOMPARE(next(u"Motor"_s, BaseNodeId::ObjectsFolder), UaNodeId(5003, 2)); // elsewhere
        QCOMPARE(FormerNodeIds::findOrNext(m_pPlant->nodeId(), 2, ZuVideNode::Variable, u"Motor"_s),
                 UaNodeId(6001, 2));
        QCOMPARE(next(u"Motor"_s), UaNodeId(5002, 2));
    }

    void partsComeBackBelowTheirParent()
    {
        // The motor goes first, while the plant it is remembered under still exists.
        remove(m_pMotor);
        remove(m_pPlant);
        m_pPlant = addPlant();
        QCOMPARE(m_pPlant->nodeId(), UaNodeId(5001, 2));
        QCOMPARE(next(u"Motor"_s), UaNodeId(5002, 2));
    }

    void aNodeMayHaveItsOwnAgain()
    {
        const UaNodeId id = m_pMotor->nodeId();
        m_pMotor->setNodeId({ 5009, 2 });
        m_pMotor->setBrowseName({ u"Engine"_s, 2 });
        // The motor has a new number and a new name by now, yet its old id stays open to itself
        // and closed to the plant.
        QVERIFY(FormerNodeIds::isFreeFor(m_pMotor, id));
        QVERIFY(!FormerNodeIds::isFreeFor(m_pPlant, id));
        // Swaps the namespaces 1 and 2; the remembered ids have to move along with the nodes.
        ZuVideNode::changeNamespaceIndexes({ { 1, 2 }, { 2, 1 } });
        QVERIFY(FormerNodeIds::isFreeFor(m_pMotor, { id.numeric(), 1 }));
    }

    void theLastNodeOfANumberCounts()
    {
        const UaNodeId id = m_pMotor->nodeId();
        remove(m_pMotor);
        ZuVideNode *valve = BaseModel::addChild(m_pPlant, ZuVideNode::Object, id, u"Valve"_s,
                                                {}); // typed by hand
        QCOMPARE(next(u"Motor"_s), UaNodeId(5003, 2));
        remove(valve);
        // The valve has used 5002 after the motor, so the motor's claim is gone for good, even
        // though the number is free again.
        QCOMPARE(next(u"Motor"_s), UaNodeId(5003, 2));
        QCOMPARE(next(u"Valve"_s), id);
    }

    void nodesWithOtherNodeIds()
    {
        remove(m_pMotor);
        m_pPlant->setNodeId({ u"Plant"_s, 2 });
        // The plant now has a text as its id, but its former 5001 is still kept for it, so the
        // pump gets 5003.
        QCOMPARE(next(u"Pump"_s, BaseNodeId::ObjectsFolder), UaNodeId(5003, 2));
        QCOMPARE(next(u"Plant"_s, BaseNodeId::ObjectsFolder),
                 UaNodeId(5001, 2)); // when it moves back
        // The motor was remembered below 5001. It is still found although its parent has another
        // id now.
        QCOMPARE(next(u"Motor"_s), UaNodeId(5002, 2));

        ZuVideNode::changeNamespaceIndexes({ { 1, 2 }, { 2, 1 } });
        const UaNodeId plantId = m_pPlant->nodeId();
        QCOMPARE(FormerNodeIds::findOrNext(plantId, 1, ZuVideNode::Object, u"Motor"_s),
                 UaNodeId(5002, 1));
        QCOMPARE(ZuVideNode::nextNodeId(ZuVideNode::Object, 1), UaNodeId(5003, 1));
        QCOMPARE(ZuVideNode::nextNodeId(ZuVideNode::Object, 2), UaNodeId(5001, 2));
    }

    /// Of each class the last one, unless a node has one behind it.
    void numbersForTheFile()
    {
        QVERIFY(FormerNodeIds::lastNumbers(2).isEmpty());
        const ZuVideNode *pump = addPart(u"Pump"_s);
        BaseModel::add(ZuVideNode::Variable, { 6005, 2 }, u"Speed"_s);
        // 5002 and 6004 are left out of the result because the pump has 5003 and the variable
        // 6005, so the nodes themselves show that these numbers are used up.
        for (const quint32 number : { 500, 1003, 5002, 6004, 9000 })
            FormerNodeIds::add({ number, 2 });
        QCOMPARE(FormerNodeIds::lastNumbers(2), (QList<quint32>{ 1003, 9000 }));
        // Deleted without remember(), but its number 5003 has to be listed now, since no node
        // shows any longer that it was used.
        delete pump;
        QCOMPARE(FormerNodeIds::lastNumbers(2), (QList<quint32>{ 1003, 5003, 9000 }));
    }

    void numbersGivenAnew()
    {
        remove(m_pMotor);
        // With the memory of the namespace cleared, the motor's 5002 is handed out to any node
        // again.
        FormerNodeIds::forget(2);
        QCOMPARE(next(u"Valve"_s), UaNodeId(5002, 2));
    }

    void numbersBehindTheLastOne()
    {
        constexpr quint32 last = std::numeric_limits<quint32>::max();
        BaseModel::add(ZuVideNode::Object, { last, 2 }, u"Last"_s);
        // Adding 1 to the largest number would overflow to 0, so the search goes on at 1.
        QCOMPARE(FormerNodeIds::nextNumber(last, 2), 1U);
    }

private:
    UaNodeId next(const QString &name) const { return next(name, m_pPlant->nodeId()); }
    static UaNodeId next(const QString &name, const UaNodeId &parentId)
    {
        return FormerNodeIds::findOrNext(parentId, 2, ZuVideNode::Object, name);
    }
    /// The Objects folder only organizes it.
    static ZuVideNode *addPlant()
    {
        // The number is asked for before the node exists, so a plant made again after remove()
        // gets 5001 once more.
        ZuVideNode *plant = BaseModel::add(ZuVideNode::Object,
                                           next(u"Plant"_s, BaseNodeId::ObjectsFolder), u"Plant"_s);
        ZuVideNode::findNode(BaseNodeId::ObjectsFolder)->addReference(plant, BaseNodeId::Organizes);
        return plant;
    }
    ZuVideNode *addPart(const QString &name) const
    {
        return BaseModel::addChild(m_pPlant, ZuVideNode::Object, next(name), name, {});
    }
    static void remove(ZuVideNode *node)
    {
        // The node must be remembered while it still exists, as its parent, class and name are
        // needed. The caller's pointer is invalid afterwards.
        FormerNodeIds::remember(node);
        delete node;
    }

    ZuVideNode *m_pPlant = nullptr;
    ZuVideNode *m_pMotor = nullptr;
};

QTEST_GUILESS_MAIN(tst_FormerNodeIds)
#include "tst_formernodeids.moc"
