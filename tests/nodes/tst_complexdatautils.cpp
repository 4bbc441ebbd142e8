/*
 * Tests the static helpers that answer questions about data types: which kind of value they hold,
 * which fields they inherit, which encodings and dictionaries belong to them, and how enumeration
 * texts and numbers correspond. init() loads the base types for each test and reserves the
 * namespace index 1 for the types it adds. Results are read back through the same helpers or from
 * the nodes, and some tests also check whether a message was traced.
 */
#include "core/uaenumvaluetype.h"
#include "nodes/complexdatautils.h"
#include "project/loadedmodels.h"
#include "support/datatypes.h"
#include "support/tracelines.h"

#include <QTest>

using namespace DataTypes;
using namespace Qt::StringLiterals;

static ZuVideNode *addProperty(ZuVideNode *node, const UaNodeId &id, const QString &name,
                               const UaValue &value)
{
    ZuVideNode *property
        = BaseModel::addChild(node, ZuVideNode::Variable, id, name, BaseNodeId::PropertyType);
    // The names of these properties are defined by OPC UA itself and so belong to namespace 0,
    // whichever namespace the node id is in.
    property->setBrowseName(UaQualifiedName(name, 0));
    property->setValue(value);
    return property;
}

/// Returns the dictionary's NamespaceUri.
static ZuVideNode *addDictionary(const UaNodeId &typeSystem, const UaNodeId &id, const QString &uri)
{
    ZuVideNode *dictionary
        = BaseModel::addChild(ZuVideNode::findNode(typeSystem), ZuVideNode::Variable, id,
                              u"Dictionary"_s, BaseNodeId::DataTypeDictionaryType);
    // The property takes the number after its dictionary, 6001 and 6002 for example, so callers
    // must leave that number free. From the returned property, modelParent() leads back to the
    // dictionary.
    return addProperty(dictionary, { id.numeric() + 1, id.namespaceIndex() }, u"NamespaceUri"_s,
                       UaValue(uri));
}

class tst_ComplexDataUtils : public QObject
{
    Q_OBJECT

private slots:
    void init() { createBase({ u"http://opcfoundation.org/UA/"_s, u"urn:a/"_s }); }
    void cleanup() { clearLoadedModels(); }

    void valueTypes()
    {
        add(BaseNodeId::Double, { 1, 1 }, u"Duration"_s);
        add(UaNodeId(1, 1), { 2, 1 }, u"ShortDuration"_s);
        add(BaseNodeId::Enumeration, { 3, 1 }, u"Color"_s);
        add(BaseNodeId::OptionSet, { 4, 1 }, u"Options"_s);
        add(BaseNodeId::BaseDataType, { 5, 1 }, u"Own"_s);
        // A type is judged by its nearest supertype with a value type of its own: ShortDuration
        // leads over Duration to Double. Number stands for several types and gives AnyValue. Type
        // 5 comes directly below BaseDataType and type 6 does not exist, and both give Null.
        const std::pair<UaNodeId, UaValue::ValueType> types[]{
            { BaseNodeId::ImageGIF, UaValue::ByteString },
            { BaseNodeId::Number, UaValue::AnyValue },
            { BaseNodeId::Range, UaValue::ExtensionObject },
            { { 2, 1 }, UaValue::Double },
            { { 3, 1 }, UaValue::Enumeration },
            { { 4, 1 }, UaValue::ExtensionObject },
            { { 5, 1 }, UaValue::Null },
            { { 6, 1 }, UaValue::Null },
        };
        TraceLines trace;
        for (const auto &[id, type] : types)
            QVERIFY2(ComplexDataUtils::valueTypeFromDataType(id) == type,
                     qPrintable(id.toString()));
        // Even the missing type 6 is accepted silently. Only a node that exists but is not a data
        // type, such as the Objects folder below, is worth a message.
        QVERIFY(trace.take().isEmpty());
        QCOMPARE(ComplexDataUtils::valueTypeFromDataType(BaseNodeId::ObjectsFolder), UaValue::Null);
        QCOMPARE(trace.take().trimmed(), u"Type 85 is not a DataType"_s);
    }

    void fieldsOfSupertypes()
    {
        const UaDataType *type
            = addStructure(BaseNodeId::Range, { 1, 1 }, u"S"_s,
                           { optionalField(u"a"_s, BaseNodeId::Int32),
                             field(u"b"_s, BaseNodeId::Int32), field(u"c"_s, BaseNodeId::Int32) });
        // Three own fields and the two of Range, Low and High, make 5. The names below show the
        // order: own fields first, then those of the supertype.
        QCOMPARE(ComplexDataUtils::fieldCount(type), 5);
        QCOMPARE(ComplexDataUtils::optionalFieldCount(type), 1);
        QCOMPARE(ComplexDataUtils::fieldNamesOfStructAndSuperTypes(type),
                 QStringList({ u"a"_s, u"b"_s, u"c"_s, u"Low"_s, u"High"_s }));
        QCOMPARE(ComplexDataUtils::fieldCount(ZuVideNode::findNode(BaseNodeId::Structure)), 0);
    }

    void encodings()
    {
        UaDataType *type = addStructure(BaseNodeId::Structure, { 1, 1 }, u"S"_s, {});
        const ZuVideNode *encoding = addEncoding(type, u"Default XML"_s);
        QCOMPARE(ComplexDataUtils::getXmlIdentifier(type), encoding->nodeId());
        // Only the XML encoding was added, so asking for the binary one gives a null id and not
        // the other encoding.
        QVERIFY(ComplexDataUtils::getBinaryIdentifier(type).isNull());
        QCOMPARE(ComplexDataUtils::dataTypeFromEncoding(encoding->nodeId()), type);
    }

    void namespaceGetsAnotherUri()
    {
        addTypeSystems();
        const ZuVideNode *binary
            = addDictionary(BaseNodeId::OpcBinaryTypeSystem, { 6001, 1 }, u"urn:a/"_s);
        // The URI of an XML dictionary has a suffix behind that of the namespace, so a change has
        // to replace only its first part.
        const ZuVideNode *xml
            = addDictionary(BaseNodeId::XmlSchemaTypeSystem, { 6003, 1 }, u"urn:a/Types.xsd"_s);
        QCOMPARE(ComplexDataUtils::getBinaryDictionary(1), binary->modelParent());
        QCOMPARE(ComplexDataUtils::getXmlDictionary(1), xml->modelParent());
        xml->modelParent()->setDescription({ u"Types of urn:a/"_s, u"en"_s });

        // Known from its structures alone, without a look at the dictionaries.
        UaDataType::ms_lstNamespaces.append(u"urn:a/"_s);
        // The old URI ends with a slash and the new one does not. The binary dictionary gets the
        // plain urn:b, while the XML one needs a slash put in, urn:b/Types.xsd. The description is
        // adapted too.
        ComplexDataUtils::updateNamespaceUri(1, u"urn:b"_s);
        QCOMPARE(UaNodeId::namespaceUri(1), u"urn:b"_s);
        QCOMPARE(binary->value().getString(), u"urn:b"_s);
        QCOMPARE(xml->value().getString(), u"urn:b/Types.xsd"_s);
        QCOMPARE(xml->modelParent()->description().text(), u"Types of urn:b"_s);
        QVERIFY(UaDataType::ms_lstNamespaces.contains(u"urn:b"_s));
        QVERIFY(!UaDataType::ms_lstNamespaces.contains(u"urn:a/"_s));
    }

    void enumerationTexts()
    {
        const UaLocalizedText a(u"A"_s, u"en"_s);
        const UaLocalizedText b(u"B"_s, u"en"_s);
        UaDataType *strings = add(BaseNodeId::Enumeration, { 1, 1 }, u"Strings"_s);
        // The text A occurs at the positions 0 and 2, which makes a search by text ambiguous.
        addProperty(strings, { 11, 1 }, u"EnumStrings"_s, UaValue(QList{ a, b, a }));
        UaDataType *values = add(BaseNodeId::Enumeration, { 2, 1 }, u"Values"_s);
        addProperty(values, { 12, 1 }, u"EnumValues"_s,
                    UaValue(QList{ UaEnumValueType(5, a, {}), UaEnumValueType(7, b, {}) }));

        QCOMPARE(ComplexDataUtils::enumStrings({ 1, 1 }), QList({ a, b, a }));
        QCOMPARE(ComplexDataUtils::enumStrings({ 2, 1 }), QList({ a, b }));
        // With EnumStrings the value is the position, and of equal texts the last one counts, so A
        // gives 2. With EnumValues it is the stored number, so B gives 7. The locale has to match
        // as well: B in "de" is not found. Unknown texts and the missing type 3 give 0, which
        // callers cannot tell from a real value 0.
        const struct
        {
            UaNodeId type;
            UaLocalizedText text;
            int value;
        } cases[]{ { { 1, 1 }, a, 2 },
                   { { 1, 1 }, UaLocalizedText(u"C"_s, u"en"_s), 0 },
                   { { 2, 1 }, b, 7 },
                   { { 2, 1 }, UaLocalizedText(u"B"_s, u"de"_s), 0 },
                   { { 3, 1 }, a, 0 } };
        for (const auto &[type, text, value] : cases)
            QCOMPARE(ComplexDataUtils::enumValue(type, text), value);
        QCOMPARE(ComplexDataUtils::enumString({ 1, 1 }, 1), u"B"_s);
        // Positions outside the three texts give an empty string, on either side.
        QCOMPARE(ComplexDataUtils::enumString({ 1, 1 }, 3), QString());
        QCOMPARE(ComplexDataUtils::enumString({ 1, 1 }, -1), QString());
        QCOMPARE(ComplexDataUtils::enumString({ 2, 1 }, 7), u"B"_s);
        // With EnumValues the number is looked up among the stored values 5 and 7 and is not taken
        // as a position, otherwise 1 would find B.
        QCOMPARE(ComplexDataUtils::enumString({ 2, 1 }, 1), QString());
    }

    void structureBecomesUnion()
    {
        const UaDataType *type = addStructure(BaseNodeId::Structure, { 1, 1 }, u"S"_s,
                                              { optionalField(u"a b"_s, BaseNodeId::Int32) });
        auto *definition = static_cast<DaStructure *>(type->definition());
        definition->child(0)->setSymbolicName(u"a_b"_s);
        // The caller owns the new union, while the structure it was made from remains with its
        // data type.
        const std::unique_ptr<DaUnion> made(ComplexDataUtils::newUnionFromStructure(definition));
        QCOMPARE(made->name(), definition->name());
        QCOMPARE(made->child(0)->symbolicName(), u"a_b"_s);
        QCOMPARE(made->child(0)->dataTypeId(), UaNodeId(BaseNodeId::Int32));
        // Exactly one field of a union is present at a time, so the mark for optional fields is
        // not taken over, unlike the symbolic name and the data type.
        QVERIFY(!made->child(0)->isOptional());
    }
};

QTEST_GUILESS_MAIN(tst_ComplexDataUtils)
#include "tst_complexdatautils.moc"
