/*
 * Checks which commands the tree offers for a node. The address space is built once in
 * initTestCase() and shared by all data rows, so an id used in commands_data() must be among the
 * nodes added there or come with BaseModel. Each row pairs one node id with its commands;
 * commands() looks the node up, asks commandsFor() and compares the sorted answer with the row.
 */
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "support/basemodel.h"
#include "tree/nodecommands.h"

#include <QTest>

#include <algorithm>

using namespace Qt::StringLiterals;

class tst_NodeCommands : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase()
    {
        // The order gives the namespace indices that the ids below count on: Plant is 1 and Locked
        // is 2, the model locked by lockModel(2).
        for (const QString &name : { u"UA"_s, u"Plant"_s, u"Locked"_s, u"Own"_s })
            UaNodeId::createNamespaces("http://example.org/"_L1 + name);
        BaseModel::create();
        ModelLocking::createInstace()->setPermanentlyLockedModel(0);
        QVERIFY(ModelLocking::createInstace()->lockModel(2));

        ZuVideNode *type
            = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"PumpType"_s);
        BaseModel::addChild(type, ZuVideNode::Variable, { 2, 1 }, u"Speed"_s,
                            BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        BaseModel::addSubtype(BaseNodeId::Structure, { 3, 1 }, u"Data"_s);
        ZuVideNode *pump = BaseModel::add(ZuVideNode::Object, { 4, 1 }, u"Pump"_s);
        BaseModel::addChild(pump, ZuVideNode::Variable, { 5, 1 }, u"Unit"_s,
                            BaseNodeId::PropertyType);
        BaseModel::add(ZuVideNode::Object, { 6, 2 }, u"Locked"_s);
        // A parent is named by its id, so Union must exist before Either is added below it.
        BaseModel::addSubtype(BaseNodeId::Structure, BaseNodeId::Union, u"Union"_s);
        BaseModel::addSubtype(BaseNodeId::Union, { 7, 1 }, u"Either"_s);
        BaseModel::addSubtype(BaseNodeId::Number, BaseNodeId::Byte, u"Byte"_s);
    }
    void cleanupTestCase() { clearLoadedModels(); }

    void commands_data()
    {
        QTest::addColumn<UaNodeId>("node");
        QTest::addColumn<QList<Command>>("expected");

        using enum Command;
        // Adds what a node outside the locked models gets besides its special commands. The object
        // row, for example, grows from three commands to six.
        const auto own = [](QList<Command> commands) {
            return commands << DeleteNode << RecalculateNodeIds << AdditionalReferences;
        };
        const auto row = [](const char *name, const UaNodeId &id, const QList<Command> &expected) {
            QTest::newRow(name) << id << expected;
        };
        // The lists are written in ascending order of the enum, since commands() sorts the result
        // before an exact comparison.
        row("object type", { 1, 1 }, own({ AddType, ModifyType }));
        row("type of the base model", BaseNodeId::BaseObjectType, { AddType });
        row("instance declaration", { 2, 1 },
            own({ ModifyInstanceDeclaration, AddHistoricalConfiguration }));
        row("object", { 4, 1 }, own({ AddInstance, ModifyInstance, CheckChildren }));
        row("property", { 5, 1 }, own({ ModifyInstance }));
        row("in a locked model", { 6, 2 }, { AddInstance });
        row("structure", { 3, 1 }, own({ AddStructuredDataType, ModifyStructuredDataType }));
        row("Union", BaseNodeId::Union, { AddUnionDataType });
        row("union", { 7, 1 }, own({ ModifyUnionDataType }));
        row("Byte", BaseNodeId::Byte, { AddType, AddOptionSetDataType });
    }
    void commands()
    {
        QFETCH(const UaNodeId, node);
        QFETCH(const QList<Command>, expected);
        QList<Command> result = commandsFor(ZuVideNode::findNode(node));
        std::ranges::sort(result);
        QCOMPARE(result, expected);
    }
};

QTEST_GUILESS_MAIN(tst_NodeCommands)
#include "tst_nodecommands.moc"
