/*
 * Checks which models ModelDependencies counts as users of a model and which as required by it.
 * The tests build small node sets in namespaces 2 to 4 on top of the base nodes and then ask in
 * both directions: usedByModels looks up from a model, requiredModels looks down from one. The two
 * are not mirror images, as the row "own component" shows. Namespaces and nodes are global, so
 * init and cleanup set them up and clear them around each test function and each data row.
 */
#include "core/trace.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "project/loadedmodels.h"
#include "services/models/modeldependencies.h"
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;
using Indexes = QList<quint16>;

class tst_ModelDependencies : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        // Indexes follow the order of creation: urn:0 gets 0 and urn:4 gets 4. The nodes made
        // afterwards carry these indexes.
        for (int i = 0; i < 5; ++i)
            UaNodeId::createNamespaces(u"urn:%1"_s.arg(i));
        BaseModel::create();
    }
    void cleanup() { clearLoadedModels(); }

    // Model 4 names model 3 directly, by the type of c, and reaches model 2 through B, whose
    // supertype is A. So model 2 is used by 3 and 4, and model 4 requires 0, 2 and 3.
    void followsChains()
    {
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 2 }, u"A"_s);
        BaseModel::addSubtype({ 1001, 2 }, { 1001, 3 }, u"B"_s);
        ZuVideNode *c = BaseModel::add(ZuVideNode::Object, { 5001, 4 }, u"c"_s);
        c->setTypeDefinitionId({ 1001, 3 });
        // The file of the higher model holds it: the base model does not come to use the type.
        ZuVideNode::findNode(BaseNodeId::ObjectsFolder)->addReference(c, UaNodeId(4001, 3));

        QCOMPARE(ModelDependencies::usedByModels(2), (Indexes{ 3, 4 }));
        QCOMPARE(ModelDependencies::usedByModels(3), Indexes{ 4 });
        QCOMPARE(ModelDependencies::usedByModels(1), Indexes());
        QCOMPARE(ModelDependencies::requiredModels(4), (Indexes{ 0, 2, 3 }));
        QVERIFY(ModelDependencies::isUsedByModelWithHigherNamespace(2));
        QVERIFY(!ModelDependencies::isUsedByModelWithHigherNamespace(1));
        QVERIFY(!ModelDependencies::isUsedByModelWithHigherNamespace(4));
    }

    /// Each row joins an object of namespace 3 with namespace 2 in one way.
    void whatCounts_data()
    {
        QTest::addColumn<int>("link");
        QTest::addColumn<bool>("isUse");
        QTest::newRow("type definition") << 0 << true;
        QTest::newRow("organized by a folder") << 1 << true;
        QTest::newRow("own component") << 2 << false;
        QTest::newRow("reference type") << 3 << true;
        QTest::newRow("data type") << 4 << true;
        QTest::newRow("data type of an argument") << 5 << true;
        QTest::newRow("data type of a single argument") << 6 << true;
        QTest::newRow("structure in the value") << 7 << true;
    }
    void whatCounts()
    {
        QFETCH(const int, link);
        using enum BaseNodeId;
        ZuVideNode *parent = BaseModel::add(ZuVideNode::Object, { 1, 3 }, u"parent"_s);
        ZuVideNode *other = BaseModel::add(ZuVideNode::Object, { 1, 2 }, u"other"_s);
        // Rows 4 to 7 put the link into a data type or a value, which an object does not have.
        ZuVideNode *node = BaseModel::add(link >= 4 ? ZuVideNode::Variable : ZuVideNode::Object,
                                          { 2, 3 }, u"node"_s);
        // In row 1 the node is to hang on the Organizes reference from namespace 2 alone, so it
        // gets no parent in its own model.
        if (link != 1)
            node->setModelParent(parent);
        UaArgument argument;
        argument.setDataTypeId({ 3001, 2 });

        switch (link) {
        case 0:
            BaseModel::addSubtype(BaseObjectType, { 1001, 2 }, u"Type"_s);
            node->setTypeDefinitionId({ 1001, 2 });
            break;
        case 1:
            other->addReference(node, Organizes);
            break;
        case 2:
            node->addReference(other, HasComponent);
            break;
        case 3:
            node->addReference(parent, UaNodeId(4001, 2));
            break;
        case 4:
            node->setDataTypeId({ 3001, 2 });
            break;
        // Structure belongs to namespace 0, so what leads to namespace 2 here is the type id
        // inside the extension object.
        case 7:
            node->setDataTypeId(Structure);
            node->setValue(UaValue(QList{ UaExtensionObject("a"_ba, { 5001, 2 }) }));
            break;
        default:
            node->setDataTypeId(Argument);
            // Rank 1 declares an array and -1 a scalar; the value is the same list of one argument
            // in both rows.
            node->setValueRank(link == 5 ? 1 : -1);
            node->setValue(UaValue(QList{ UaExtensionObject(argument) }));
        }
        QFETCH(const bool, isUse);
        QCOMPARE(ModelDependencies::usedByModels(2).contains(3), isUse);
        QCOMPARE(ModelDependencies::isUsedByModelWithHigherNamespace(2), isUse);
        // Row 2 is where the two directions part: with a component from namespace 2, model 3
        // requires model 2 but does not count as its user.
        QCOMPARE(ModelDependencies::requiredModels(3).contains(2), isUse || link == 2);
    }

    // Model 3 builds on 2 through B, and 2 builds on 3 through the type of b. The search must stop
    // after one turn; it lists model 2 as its own user, after 3.
    void circlesEnd()
    {
        BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1001, 2 }, u"A"_s);
        BaseModel::addSubtype({ 1001, 2 }, { 1001, 3 }, u"B"_s);
        BaseModel::add(ZuVideNode::Object, { 5001, 2 }, u"b"_s)->setTypeDefinitionId({ 1001, 3 });
        QCOMPARE(ModelDependencies::usedByModels(2), (Indexes{ 3, 2 }));
    }
};

QTEST_GUILESS_MAIN(tst_ModelDependencies)
#include "tst_modeldependencies.moc"
