/*
 * Builds small node models in memory, damages them on purpose, runs the static repair steps of
 * AbstractImporter on them and compares both the changed nodes and the trace text. The nodes live
 * in a model shared by the whole process, where repairs find them by node id, so the base model is
 * built before a test and cleared after it. Several tests run a repair twice, because a repaired
 * model must pass through again without a change or a message.
 */
#include "modelfiles/abstractimporter.h"
#include "project/loadedmodels.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QTest>

using namespace Qt::StringLiterals;

/// The repairs of loaded models.
class tst_AbstractImporter : public QObject
{
    Q_OBJECT

private slots:
    // Qt Test calls this before each test function. The position in the list is the namespace
    // index, so nodes created with { n, 1 } belong to urn:model, and that is the 1 passed to the
    // repairs.
    void init() { DataTypes::createBase({ u"urn:base"_s, u"urn:model"_s }); }
    // Runs after a failed test as well. A failed QCOMPARE leaves its function at once, so clearing
    // at the end of a test body could be skipped and leave nodes to the next test.
    void cleanup() { clearLoadedModels(); }

    // Both names give a null reader and one message each, in the order of the calls.
    void readerForFile()
    {
        TraceLines trace;
        QVERIFY(!AbstractImporter::createReader(u"model.txt"_s));
        QVERIFY(!AbstractImporter::createReader(u"missing.ua"_s));
        QCOMPARE(trace.take(),
                 u"Could not import file model.txt\nCould not import file missing.ua\n"_s);
    }

    // Covers a node with no type definition and one whose type definition names a node that is not
    // in the model. The fallback depends on the node class: BaseObjectType for the object,
    // BaseDataVariableType for the variable.
    void typeDefinitions()
    {
        ZuVideNode *untyped = BaseModel::add(ZuVideNode::Object, { 1, 1 }, u"Untyped"_s);
        ZuVideNode *lost = BaseModel::add(ZuVideNode::Variable, { 2, 1 }, u"Lost"_s);
        // Numeric id 99 in namespace 1 is never created. The trace prints the namespace first,
        // hence (1:99).
        lost->addReference(UaNodeId(99, 1), BaseNodeId::HasTypeDefinition);
        TraceLines trace;
        AbstractImporter::checkTypeDefinition(untyped);
        AbstractImporter::checkTypeDefinition(lost);
        QCOMPARE(trace.take(),
                 u"Node Untyped (1:1) TypeDefinition error\nNo TypeDefinition set\n"
                 "Setting TypeDefinition to BaseObjectType\n"
                 "Node Lost (1:2) TypeDefinition error\n"
                 "TypeDefinition not found (1:99)\n"
                 "Setting TypeDefinition to BaseDataVariableType\n"_s);
        QCOMPARE(untyped->typeDefinitionId(), BaseNodeId::BaseObjectType);
        QCOMPARE(lost->typeDefinitionId(), BaseNodeId::BaseDataVariableType);
        // The dangling reference must be replaced. If the fallback were merely added, the node
        // would hold two type definitions.
        QCOMPARE(lost->references().size(), 1);
        // Neither call may report anything: the first node is repaired by now, and the second is
        // itself an object type, which carries no type definition.
        AbstractImporter::checkTypeDefinition(untyped);
        AbstractImporter::checkTypeDefinition(ZuVideNode::findNode(BaseNodeId::BaseObjectType));
        QCOMPARE(trace.take(), QString());

        // Takes away the fallback type, so the existing reference of untyped dangles and its
        // replacement cannot be found either. The message is taken before the type is added again;
        // afterwards the id in the node must still be BaseObjectType.
        delete ZuVideNode::findNode(BaseNodeId::BaseObjectType);
        AbstractImporter::checkTypeDefinition(untyped);
        QVERIFY(trace.take().endsWith("BaseObjectType not found\n"_L1));
        BaseModel::add(ZuVideNode::ObjectType, BaseNodeId::BaseObjectType, u"BaseObjectType"_s);
        QCOMPARE(untyped->typeDefinitionId(), BaseNodeId::BaseObjectType);
    }

    // A field with a null data type is changed to BaseDataType and reported. A field whose data
    // type is set but unknown keeps its id and causes no message.
    void structureFields()
    {
        const UaDataType *type
            = DataTypes::addStructure(BaseNodeId::Structure, { 1, 1 }, u"S"_s,
                                      { DataTypes::field(u"good"_s, BaseNodeId::Int32),
                                        DataTypes::field(u"untyped"_s, UaNodeId()),
                                        DataTypes::field(u"missing"_s, UaNodeId(99, 1)) });
        TraceLines trace;
        AbstractImporter::validateDataTypesOfStructures(1);
        QCOMPARE(trace.take(),
                 u"Field untyped in structure S (1:1) has no data type. Fallback to "
                 "BaseDataType.\n"_s);
        // The cast relies on the type being a subtype of Structure, whose definition is a
        // DaStructure.
        const auto *definition = static_cast<const DaStructure *>(type->definition());
        QCOMPARE(definition->child(0)->dataTypeId(), BaseNodeId::Int32);
        QCOMPARE(definition->child(1)->dataTypeId(), BaseNodeId::BaseDataType);
        QCOMPARE(definition->child(2)->dataTypeId(), UaNodeId(99, 1));
    }

    // Each type is given the definition of the other, so a structure holds a union definition and
    // the reverse. The supertype decides which kind is right, and the definition is adapted to it.
    void definitionFollowsSupertype()
    {
        UaDataType *structure
            = DataTypes::addStructure(BaseNodeId::Structure, { 1, 1 }, u"S"_s,
                                      { DataTypes::field(u"a"_s, BaseNodeId::Int32) });
        UaDataType *choice = DataTypes::addStructure(
            BaseNodeId::Union, { 2, 1 }, u"U"_s, { DataTypes::field(u"a"_s, BaseNodeId::Int32) });
        // The first setDefinition replaces the pointer held by structure, so it has to be kept
        // here for the second half of the swap.
        DaAbstractEncoding *structureDefinition = structure->definition();
        structure->setDefinition(choice->definition());
        choice->setDefinition(structureDefinition);
        TraceLines trace;
        for (int i = 0; i < 2; ++i) {
            AbstractImporter::checkStructureDefinition(structure);
            AbstractImporter::checkStructureDefinition(choice);
        }
        // Four checks ran, but just the two of the first pass had something to repair, one line
        // each.
        QCOMPARE(trace.take().count(u'\n'), 2);
        QCOMPARE(structure->definition()->type(), DaAbstractEncoding::Structure);
        QCOMPARE(choice->definition()->type(), DaAbstractEncoding::Union);
        // The field must survive the change of kind.
        QCOMPARE(choice->definition()->numChildren(), 1);
    }

    // An encoding node named in namespace 1 is moved to namespace 0, and its symbolic name is the
    // browse name without the space. The second call finds nothing left to update, so one message
    // is expected.
    void encodingNames()
    {
        UaDataType *type = DataTypes::addStructure(BaseNodeId::Structure, { 1, 1 }, u"S"_s, {});
        ZuVideNode *encoding = DataTypes::addEncoding(type, u"Default Binary"_s);
        encoding->setBrowseName({ u"Default Binary"_s, 1 });
        TraceLines trace;
        AbstractImporter::checkAndUpdateEncodingNodes(type);
        AbstractImporter::checkAndUpdateEncodingNodes(type);
        QCOMPARE(trace.take(), u"Updated namespace index of browse name of encoding node of S\n"_s);
        QCOMPARE(encoding->browseName(), UaQualifiedName(u"Default Binary"_s, 0));
        QCOMPARE(encoding->symbolicName(), u"DefaultBinary"_s);
    }

    // One dictionary has a NamespaceUri property with no value, a wrong data type and a wrong
    // value rank; the other has no such property. Both must end with the same complete property.
    void dictionaryUris()
    {
        ZuVideNode *system
            = BaseModel::add(ZuVideNode::Object, BaseNodeId::OpcBinaryTypeSystem, u"System"_s);
        ZuVideNode *wrong = BaseModel::addChild(system, ZuVideNode::Variable, { 1, 1 }, u"Wrong"_s,
                                                BaseNodeId::BaseDataVariableType);
        ZuVideNode *property = BaseModel::addChild(wrong, ZuVideNode::Variable, { 2, 1 },
                                                   u"NamespaceUri"_s, BaseNodeId::PropertyType);
        // The property's node id is in namespace 1, but it is looked up by a browse name in
        // namespace 0. Without this line it would not be the property that the repair and
        // getProperty look for.
        property->setBrowseName({ u"NamespaceUri"_s, 0 });
        property->setDataTypeId(BaseNodeId::Int32);
        property->setValueRank(1);
        ZuVideNode *without = BaseModel::addChild(system, ZuVideNode::Variable, { 3, 1 },
                                                  u"Without"_s, BaseNodeId::BaseDataVariableType);
        TraceLines trace;
        for (int i = 0; i < 2; ++i)
            AbstractImporter::checkAndUpdateDictionaryUris(1);
        // Three corrections are reported for Wrong. Adding the property to Without is silent, and
        // the second pass adds no line.
        QCOMPARE(trace.take(),
                 u"Updated NamespaceUri of dictionary Wrong in System to urn:model\n"
                 "Updated ValueRank of dictionary Wrong in System to -1\n"
                 "Updated DataType of dictionary Wrong in System to String\n"_s);
        for (const ZuVideNode *dictionary : { wrong, without }) {
            const ZuVideNode *uri = dictionary->getProperty({ u"NamespaceUri"_s, 0 });
            QVERIFY(uri);
            QCOMPARE(uri->value().getString(), u"urn:model"_s);
            QCOMPARE(uri->valueRank(), -1);
            QCOMPARE(uri->dataTypeId(), BaseNodeId::String);
            QCOMPARE(uri->modelParent(), dictionary);
        }
    }

    // An override is the nearest child of the same name going up the supertypes. Middle has no
    // Speed at first, so the search from Derived passes over it to Base.
    void overrides()
    {
        // The children share their name and differ in their id, so they can be matched by name but
        // not by id.
        const auto child = [](ZuVideNode *type, quint32 id) {
            return BaseModel::addChild(type, ZuVideNode::Variable, { id, 1 }, u"Speed"_s,
                                       BaseNodeId::BaseDataVariableType, BaseNodeId::Mandatory);
        };
        ZuVideNode *base = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"Base"_s);
        ZuVideNode *middle = BaseModel::addSubtype({ 1, 1 }, { 2, 1 }, u"Middle"_s);
        ZuVideNode *derived = BaseModel::addSubtype({ 2, 1 }, { 3, 1 }, u"Derived"_s);
        ZuVideNode *declared = child(base, 4);
        ZuVideNode *overriding = child(derived, 5);
        AbstractImporter::findOverrides(1);
        QCOMPARE(overriding->overridedNode(), declared);
        QVERIFY(!declared->overridedNode());
        // A closer declaration now exists. The second run must replace the link found before,
        // giving the chain 5 to 6 to 4.
        ZuVideNode *nearer = child(middle, 6);
        AbstractImporter::findOverrides(1);
        QCOMPARE(overriding->overridedNode(), nearer);
        QCOMPARE(nearer->overridedNode(), declared);
    }

    // Parents are restored for type children with a modelling rule, for instance children that
    // match such a declaration, and for EnumValues of an enumeration. Other children stay without
    // a parent.
    void modelParents()
    {
        // Creates a child and then removes its model parent, leaving the reference from the
        // parent. The counter is raised before use, so ids start at 11 and stay clear of the
        // explicit ids 1 to 3.
        auto orphan = [id = 10U](ZuVideNode *parent, const QString &name,
                                 const UaNodeId &rule = {}) mutable {
            ZuVideNode *node = BaseModel::addChild(parent, ZuVideNode::Variable, { ++id, 1 }, name,
                                                   BaseNodeId::PropertyType, rule);
            node->setBrowseName({ name, 0 });
            node->setModelParent(nullptr);
            return node;
        };
        ZuVideNode *type = BaseModel::addSubtype(BaseNodeId::BaseObjectType, { 1, 1 }, u"T"_s);
        ZuVideNode *speed = orphan(type, u"Speed"_s, BaseNodeId::Mandatory);
        ZuVideNode *unit = orphan(speed, u"Unit"_s, BaseNodeId::Optional);
        // Without a modelling rule this is no declaration, so the Note of the instance finds no
        // counterpart either.
        ZuVideNode *withoutRule = orphan(type, u"Note"_s);
        ZuVideNode *instance = BaseModel::add(ZuVideNode::Object, { 2, 1 }, u"I"_s);
        // Ties the instance to T, where its children find their declarations: Speed directly, Unit
        // one level below Speed.
        instance->setTypeDefinitionId(type->nodeId());
        ZuVideNode *ownSpeed = orphan(instance, u"Speed"_s);
        ZuVideNode *ownUnit = orphan(ownSpeed, u"Unit"_s);
        ZuVideNode *undeclared = orphan(instance, u"Note"_s);
        ZuVideNode *color = BaseModel::addSubtype(BaseNodeId::Enumeration, { 3, 1 }, u"Color"_s);
        // Has no rule, like Note, yet it gets its parent.
        ZuVideNode *values = orphan(color, u"EnumValues"_s);

        AbstractImporter::guessModelParents(1);
        QCOMPARE(speed->modelParent(), type);
        QCOMPARE(unit->modelParent(), speed);
        QCOMPARE(ownSpeed->modelParent(), instance);
        QCOMPARE(ownUnit->modelParent(), ownSpeed);
        QCOMPARE(values->modelParent(), color);
        QVERIFY(!withoutRule->modelParent() && !undeclared->modelParent());
    }
};

QTEST_GUILESS_MAIN(tst_AbstractImporter)
#include "tst_abstractimporter.moc"
