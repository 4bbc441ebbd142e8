/*
 * Builds one model in namespace 1 that holds a fault for each kind of check, then runs the checks
 * one at a time and compares the whole report with the expected text. The rows share the model, so
 * a new node or reference in initTestCase() can change the report of several rows. One check also
 * changes the model, which makes the order of the tests matter.
 */
#include "core/dastructure.h"
#include "nodes/uadatatype.h"
#include "services/checks/consistencycheck.h"
#include "support/basemodel.h"

#include <QTest>

using namespace Qt::StringLiterals;

class tst_ConsistencyCheck : public QObject
{
    Q_OBJECT

private slots:
    /// One model with a fault for each test.
    void initTestCase()
    {
        for (const QString &uri : { u"urn:base"_s, u"urn:test"_s })
            UaNodeId::createNamespaces(uri);
        using BaseModel::add;
        using BaseModel::addChild;
        using BaseModel::addSubtype;
        BaseModel::create();
        ZuVideNode *objects = ZuVideNode::findNode(BaseNodeId::ObjectsFolder);

        // Speed and Power are mandatory parts of the type, Group is optional. An instance without
        // Group is therefore no fault, but one without Power is.
        ZuVideNode *pump = addSubtype(BaseNodeId::BaseObjectType, { 1001, 1 }, u"Pump"_s);
        addVariable(pump, 6001, u"Speed"_s, BaseNodeId::Double, UaValue(1.5));
        addVariable(pump, 6004, u"Power"_s, BaseNodeId::Double, UaValue(2.5));
        ZuVideNode *group = addChild(pump, ZuVideNode::Object, { 5001, 1 }, u"Group"_s,
                                     BaseNodeId::BaseObjectType, BaseNodeId::Optional);
        // Serves two rows: the text does not fit Int32, and Stray is not declared in
        // BaseObjectType, the type of its parent Group.
        addVariable(group, 6002, u"Stray"_s, BaseNodeId::Int32, UaValue(u"text"_s));

        ZuVideNode *incomplete = add(ZuVideNode::Object, { 5002, 1 }, u"Incomplete"_s);
        incomplete->setTypeDefinitionId(pump->nodeId());
        // No fault: enumerations and Doubles are numbers.
        addSubtype(BaseNodeId::Enumeration, { 3002, 1 }, u"Mode"_s);
        addVariable(incomplete, 6005, u"Mode"_s, UaNodeId(3002, 1), UaValue(1));
        addVariable(incomplete, 6006, u"Heat"_s, BaseNodeId::Number, UaValue(5.5));
        // Being organized by the Objects folder keeps Incomplete out of the row "folders". Loose
        // hangs only below Incomplete, and Pump declares no such part, so it is reported there.
        objects->addReference(incomplete, BaseNodeId::Organizes);
        ZuVideNode *loose = add(ZuVideNode::Object, { 5003, 1 }, u"Loose"_s);
        loose->setTypeDefinitionId(BaseNodeId::BaseObjectType);
        incomplete->addReference(loose, BaseNodeId::HasComponent);
        // Two faults in reference types: 1:4711 does not exist, and 1:1001 exists but is the
        // object type Pump.
        incomplete->addReference(loose, UaNodeId(4711, 1));
        incomplete->addReference(loose, pump->nodeId());

        // No fault: it has its parts, though they belong to another node.
        ZuVideNode *sharing = add(ZuVideNode::Object, { 5004, 1 }, u"Sharing"_s);
        sharing->setTypeDefinitionId(pump->nodeId());
        sharing->addReference(UaNodeId(6001, 1), BaseNodeId::HasComponent);
        sharing->addReference(UaNodeId(6004, 1), BaseNodeId::HasComponent);

        // A second type named Pump, placed below no supertype, gives both the doubled name and the
        // missing inheritance from BaseObjectType.
        add(ZuVideNode::ObjectType, { 1002, 1 }, u"Pump"_s);
        add(ZuVideNode::View, { 8001, 1 }, QString());
        // This node serves three rows. It has no value, its data type 1:3999 does not exist, and
        // both this data type and its type definition differ from the Speed 1:6001 it is declared
        // by.
        ZuVideNode *empty = addVariable(incomplete, 6003, u"Speed"_s, UaNodeId(3999, 1), {});
        empty->setInstanceDeclarationNode(ZuVideNode::findNode({ 6001, 1 }));
        empty->setTypeDefinitionId(BaseNodeId::PropertyType);

        // The cast checks nothing. It holds because a subtype of Structure is a data type.
        auto *node
            = static_cast<UaDataType *>(addSubtype(BaseNodeId::Structure, { 3001, 1 }, u"Node"_s));
        auto *definition = new DaStructure;
        auto *field = new DaField(u"Next"_s);
        // The field has the structure itself as its type, which is the shortest possible loop.
        field->setDataTypeId(node->nodeId());
        definition->addField(field);
        node->setDefinition(definition);
    }
    void cleanupTestCase() { ZuVideNode::deleteAll(); }

    void faults_data()
    {
        // The number is cast to the enum of the check, so renumbering the enum would pair the rows
        // with the wrong texts.
        QTest::addColumn<int>("testCase");
        QTest::addColumn<QString>("text");
        const auto row = [](const char *name, int testCase, const QString &text) {
            QTest::newRow(name) << testCase << text;
        };
        const QString notAType
            = u"Reference from 1:5002 to 1:5003 has invalid ReferenceType (1:1001). NodeClass of "
              "ReferenceTypeId != NodeClass ReferenceType\n"_s;
        row("congruency", 0,
            u"Child Power (1:6004) is missing at Incomplete (1:5002)\n"
            "TypeDefitions from Speed (1:6003) and Speed (1:6001) are not equivalent\n"_s);
        row("names", 1,
            u"Type Name Pump exists twice (Pump and Pump)\n"
            "Type SymbolicName Pump exists twice (Pump and Pump)\n"_s);
        row("strong typing", 2,
            u"InstanceDeclaration Stray (1:6002) cannot be found in Type BaseObjectType (58)\n"_s);
        row("empty name", 3, u"Name of node 1:8001 is empty\n"_s);
        row("no test", 4, {});
        row("values", 6, u"Variable Speed (1:6003)has no value\n"_s);
        row("folders", 7,
            u"Node Loose (1:5003) is neither a similar node to an instance declaration nor "
            "referenced by a folder\n"_s);
        row("base types", 8, u"ObjectType Pump (1:1002) is not inherited from BaseObjectType\n"_s);
        // The text about 1:1001 is expected twice, though the reference was added once.
        row("reference types", 9,
            u"Reference from 1:5002 to 1:5003 has invalid ReferenceType (1:4711)\n"_s + notAType
                + notAType);
        row("data types", 10, u"DataType of 1:6003 is invalid: 1:3999 cannot be found.\n"_s);
        row("value types", 11, u"Value of Stray (1:6002) in urn:test has invalid type\n"_s);
        row("structures", 12, u"Structured defined by Node (1:3001) contains loops\n"_s);
    }
    void faults()
    {
        QFETCH(const int, testCase);
        QFETCH(const QString, text);
        QString found;
        QVERIFY(
            !ConsistencyCheck::start(1, ConsistencyCheck::ConsistencyTestCases(testCase), found));
        QCOMPARE(found, text);
    }

    // Has to run after faults(), which Qt Test ensures by calling slots in the order of their
    // declaration. There the row "reference types" reports 1:4711, and that run takes the
    // reference out of the model, so it must not show up again.
    void unknownReferenceTypesAreRepaired()
    {
        QString text;
        ConsistencyCheck::start(1, ConsistencyCheck::ReferenceTypesExist, text);
        QVERIFY(!text.contains("4711"_L1));
    }

private:
    static ZuVideNode *addVariable(ZuVideNode *parent, quint32 id, const QString &name,
                                   const UaNodeId &dataType, const UaValue &value)
    {
        ZuVideNode *node
            = BaseModel::addChild(parent, ZuVideNode::Variable, { id, 1 }, name,
                                  BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        node->setDataTypeId(dataType);
        // -1 is the rank of a scalar, which fits the single values passed in.
        node->setValueRank(-1);
        node->setValue(value);
        return node;
    }
};

QTEST_GUILESS_MAIN(tst_ConsistencyCheck)
#include "tst_consistencycheck.moc"
