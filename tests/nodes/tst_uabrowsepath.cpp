/*
 * Checks UaBrowsePath, a list of qualified names that leads from a start node down to another
 * node. One test covers the order and text of paths, the other the translation of a path to a node
 * or its id. The translation goes one name at a time through child nodes, and a name that is not
 * found makes it fail.
 */
#include "nodes/uabrowsepath.h"
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_UaBrowsePath : public QObject
{
    Q_OBJECT

private slots:
    void cleanup() { ZuVideNode::deleteAll(); }

    void order()
    {
        const UaQualifiedName a(u"A"_s, 2);
        const UaQualifiedName b(u"B"_s, 1);
        // The shorter path comes first, so { b } is less than { a, a }. With equal length the
        // names decide, A before B, although the namespace of A is the greater one.
        const QList<UaBrowsePath> ascending{ UaBrowsePath(), UaBrowsePath({ b }),
                                             UaBrowsePath({ a, a }), UaBrowsePath({ a, b }) };
        for (int i = 0; i < ascending.size(); ++i) {
            // Each pair is compared both ways and each path with itself, where the result must be
            // false as a strict order demands.
            for (int j = 0; j < ascending.size(); ++j)
                QCOMPARE(ascending.at(i) < ascending.at(j), i < j);
        }
        QCOMPARE(ascending.last().toString(), u"-  2:A - 1:B -"_s);
        QCOMPARE(UaBrowsePath().toString(), u"- "_s);
        // Names are compared at equal positions: A and B differ at 0, B and B match at 1. That A
        // also occurs further back in the second path does not count.
        QCOMPARE(firstEqualBrowseName(UaBrowsePath({ a, b }), UaBrowsePath({ b, b, a })), 1);
        QCOMPARE(firstEqualBrowseName(UaBrowsePath({ a }), UaBrowsePath()), -1);
    }

    void translate()
    {
        BaseModel::create();
        ZuVideNode *start = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);
        ZuVideNode *part = BaseModel::addChild(start, ZuVideNode::Object, { 1, 1 }, u"Part"_s,
                                               BaseNodeId::BaseObjectType);
        BaseModel::addChild(part, ZuVideNode::Variable, { 2, 1 }, u"Unit"_s,
                            BaseNodeId::PropertyType);
        start->addReference(BaseModel::add(ZuVideNode::Object, { 3, 1 }, u"Folder"_s),
                            BaseNodeId::Organizes);

        UaBrowsePath path({ { u"Part"_s, 1 }, { u"Unit"_s, 1 } });
        ZuVideNode *node = nullptr;
        QVERIFY(path.translateToBaseNode(start, &node));
        QCOMPARE(node->nodeId(), UaNodeId(2, 1));
        // This variant leaves out the last name and therefore stops at Part.
        QVERIFY(path.translateToOneBeforeEnd(start, &node));
        QCOMPARE(node, part);
        UaNodeId id;
        QVERIFY(path.translateToNodeId(start->nodeId(), id));
        QCOMPARE(id, UaNodeId(2, 1));

        path.appendBrowseName({ u"Missing"_s, 1 });
        // A failed translation also resets the node, which still pointed to Part.
        QVERIFY(!path.translateToBaseNode(start, &node));
        QVERIFY(!node);
        // The missing name is the last one and is not looked up here, so Unit is found.
        QVERIFY(path.translateToOneBeforeEnd(start, &node));
        QCOMPARE(node->nodeId(), UaNodeId(2, 1));
        QVERIFY(!path.translateToNodeId(start->nodeId(), id));
        // Folder hangs below the start by Organizes, and a path does not follow that reference.
        QVERIFY(!UaBrowsePath({ { u"Folder"_s, 1 } }).translateToBaseNode(start, &node));
        // An empty path leads to the start node itself, but a start node is still required.
        QVERIFY(UaBrowsePath().translateToBaseNode(start, &node));
        QCOMPARE(node, start);
        QVERIFY(!UaBrowsePath().translateToBaseNode(nullptr, &node));
    }
};

QTEST_GUILESS_MAIN(tst_UaBrowsePath)
#include "tst_uabrowsepath.moc"
