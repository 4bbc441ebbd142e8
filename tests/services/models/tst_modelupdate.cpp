/*
 * Checks the renumbering that closes gaps among the numeric node ids of a model. compressModel
 * changes ids in place, so the tests hold on to node pointers and compare their ids afterwards.
 * They also cover what surrounds a renumbering: numbers reserved for awaited nodes, references and
 * values in other models that carry an old id, the marks for saving, and locked models that stand
 * in the way. init creates bare namespaces; tests that need base nodes call BaseModel::create
 * themselves.
 */
#include "nodes/awaitedreferences.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "services/models/modelupdate.h"
#include "services/models/modifiednamespaces.h"
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;
using Numbers = QList<quint32>;

class tst_ModelUpdate : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        for (int i = 0; i < 4; ++i)
            UaNodeId::createNamespaces(u"urn:%1"_s.arg(i));
    }
    void cleanup() { clearLoadedModels(); }

    // Numbers below the start keep their place. Without fromOne the others close up from the
    // start: with start 10, 13 becomes 12 and 14 becomes 13. With fromOne they take the lowest
    // free numbers from 1: with 2 and 4 kept, 100, 101 and 102 become 1, 3 and 5.
    void numbers_data()
    {
        QTest::addColumn<Numbers>("before");
        QTest::addColumn<int>("start");
        QTest::addColumn<bool>("fromOne");
        QTest::addColumn<Numbers>("after");
        QTest::newRow("gaps") << Numbers{ 1, 2, 5, 7, 8 } << 1 << false << Numbers{ 1, 2, 3, 4, 5 };
        QTest::newRow("from the start")
            << Numbers{ 4, 10, 11, 13, 14 } << 10 << false << Numbers{ 4, 10, 11, 12, 13 };
        QTest::newRow("from one") << Numbers{ 1, 5, 9 } << 2 << true << Numbers{ 1, 2, 3 };
        QTest::newRow("between lower ones")
            << Numbers{ 2, 4, 100, 101, 102 } << 100 << true << Numbers{ 2, 4, 1, 3, 5 };
        QTest::newRow("dense") << Numbers{ 1, 2, 3 } << 2 << true << Numbers{ 1, 2, 3 };
    }
    void numbers()
    {
        QFETCH(const Numbers, before);
        QFETCH(const Numbers, after);
        QFETCH(const int, start);
        QFETCH(const bool, fromOne);
        QList<ZuVideNode *> nodes;
        for (const quint32 number : before)
            nodes.append(BaseModel::add(ZuVideNode::Object, { number, 2 }, u"node"_s));
        // A string identifier is not a number, even if it reads like one, so this node must keep
        // its id.
        ZuVideNode *named = BaseModel::add(ZuVideNode::Object, { u"7"_s, 2 }, u"named"_s);

        // The cast ties the column to the enum: true has to be the value that starts from one.
        ModelUpdate::compressModel(2, quint32(start), ModelUpdate::GapsHandling(fromOne));
        for (qsizetype i = 0; i < nodes.size(); ++i) {
            QCOMPARE(nodes.at(i)->nodeId(), UaNodeId(after.at(i), 2));
            // The look-up by id must follow the change too, or nodes would be found under numbers
            // they no longer have.
            QCOMPARE(ZuVideNode::findNode({ after.at(i), 2 }), nodes.at(i));
        }
        QCOMPARE(named->nodeId(), UaNodeId(u"7"_s, 2));
        // In the row "dense" no id changes, and the model must not be marked.
        QCOMPARE(ModifiedNamespaces::getInstance()->isNamespaceModified(2), before != after);
    }

    void numbersOfMissingNodesStayFree()
    {
        const ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { 5, 2 }, u"node"_s);
        // Numbers 1 and 2 of which 1 is the namespace-2 case's reserved id: the awaited node may
        // still arrive, so node 5 gets 2 and not 1.
        AwaitedReferences::reserve({ 1, 2 });
        ModelUpdate::compressModel(2, 1, ModelUpdate::FromOne);
        QCOMPARE(node->nodeId(), UaNodeId(2, 2));
    }

    void formerNumbersAreFree()
    {
        delete BaseModel::add(ZuVideNode::Object, { 5001, 2 }, u"node"_s);
        ModelUpdate::compressModel(2, 1, ModelUpdate::FromOne);
        // The deleted node had taken 5001. After compressing, new objects may start there again,
        // and the model counts as modified although it has no node to renumber.
        QCOMPARE(ZuVideNode::nextNodeId(ZuVideNode::Object, 2), UaNodeId(5001, 2));
        QVERIFY(ModifiedNamespaces::getInstance()->isNamespaceModified(2));
    }

    void marksModelsThatNameTheNodes()
    {
        BaseModel::create();
        ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { 7, 2 }, u"node"_s);
        ZuVideNode *higher = BaseModel::add(ZuVideNode::Object, { 1, 3 }, u"higher"_s);
        higher->addReference(node, BaseNodeId::Organizes);
        // The pointer lies in a lower model and holds the id as a plain value, without a
        // reference. Its value must change from 7 to 1, and its model must be saved as well.
        ZuVideNode *pointer = BaseModel::add(ZuVideNode::Variable, { 1, 1 }, u"pointer"_s);
        pointer->setValue(UaValue(node->nodeId()));
        ModelUpdate::compressModel(2, 1, ModelUpdate::FromOne);
        QCOMPARE(pointer->value().nodeId(), UaNodeId(1, 2));
        QCOMPARE(ModifiedNamespaces::getInstance()->namespacesToSave(),
                 (QList<quint16>{ 1, 2, 3 }));
    }

    void lockedModelsThatNameNodes()
    {
        BaseModel::create();
        ZuVideNode *type = BaseModel::addSubtype(BaseNodeId::Structure, { 7, 2 }, u"type"_s);
        ZuVideNode *node = BaseModel::add(ZuVideNode::Object, { 8, 2 }, u"node"_s);
        const ZuVideNode *other = BaseModel::add(ZuVideNode::Object, { 9, 2 }, u"other"_s);
        ZuVideNode *user = BaseModel::add(ZuVideNode::Variable, { 1, 3 }, u"user"_s);
        user->setDataTypeId(type->nodeId());
        user->addReference(node, BaseNodeId::Organizes);
        QVERIFY(ModelLocking::createInstace()->lockModel(3));
        // Asks about a planned change to number 1 without carrying it out. The answer is the index
        // of a locked model that names the node, or a false value if there is none.
        const auto lockedFor = [](const ZuVideNode *named) {
            return ModelUpdate::lockedModelNaming(2, { { named->nodeId(), UaNodeId(1, 2) } });
        };
        // Model 3 names the type by a data type and the node by a reference; both must be found.
        // Nothing in model 3 names the third node.
        QCOMPARE(lockedFor(type), 3);
        QCOMPARE(lockedFor(node), 3);
        QVERIFY(!lockedFor(other));
    }
};

QTEST_GUILESS_MAIN(tst_ModelUpdate)
#include "tst_modelupdate.moc"
