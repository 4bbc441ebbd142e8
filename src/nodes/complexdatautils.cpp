/*
 * Answers questions about data types by looking up loaded nodes and following their references,
 * supertypes and properties. Value types are found by climbing the supertypes, field counts and
 * names by collecting the structure definitions along that chain, and dictionaries through the
 * components of a type system node. Enumeration texts come from the EnumStrings property or else
 * from EnumValues, with the definition as a last source in enumString(). A lookup that finds no
 * node gives a null, empty or zero result. updateNamespaceUri() changes loaded data, and its steps
 * depend on their order.
 */
#include "complexdatautils.h"

#include "core/daenumeration.h"
#include "core/daunion.h"
#include "core/namespaceglobals.h"
#include "core/structurelevel.h"
#include "core/trace.h"
#include "core/uaenumvaluetype.h"
#include "nodes/forwardreferences.h"
#include "nodes/uadatatype.h"

#include <QSet>

using namespace Qt::StringLiterals;

namespace {

/// The types that do not have to be loaded.
std::optional<UaValue::ValueType> builtInValueType(const UaNodeId &id)
{
    // BaseNodeId lists numeric ids of namespace 0, so the same number in another namespace must
    // not reach the switch.
    if (id.namespaceIndex() != 0 || id.identifierType() != UaNodeId::Numeric)
        return {};
    switch (BaseNodeId(id.numeric())) {
    case BaseNodeId::Boolean:
        return UaValue::Boolean;
    case BaseNodeId::SByte:
        return UaValue::SByte;
    case BaseNodeId::Byte:
        return UaValue::Byte;
    case BaseNodeId::Int16:
        return UaValue::Int16;
    case BaseNodeId::UInt16:
        return UaValue::UInt16;
    case BaseNodeId::Int32:
        return UaValue::Int32;
    case BaseNodeId::UInt32:
        return UaValue::UInt32;
    case BaseNodeId::Int64:
        return UaValue::Int64;
    case BaseNodeId::UInt64:
        return UaValue::UInt64;
    case BaseNodeId::Float:
        return UaValue::Float;
    case BaseNodeId::Double:
        return UaValue::Double;
    case BaseNodeId::String:
        return UaValue::String;
    case BaseNodeId::DateTime:
        return UaValue::DateTime;
    case BaseNodeId::Guid:
        return UaValue::Guid;
    case BaseNodeId::ByteString:
    case BaseNodeId::ImageBMP:
    case BaseNodeId::ImageGIF:
    case BaseNodeId::ImageJPG:
    case BaseNodeId::ImagePNG:
        return UaValue::ByteString;
    case BaseNodeId::XmlElement:
        return UaValue::XmlElement;
    case BaseNodeId::NodeId:
        return UaValue::NodeId;
    case BaseNodeId::ExpandedNodeId:
        return UaValue::ExpandedNodeId;
    case BaseNodeId::StatusCode:
        return UaValue::StatusCode;
    case BaseNodeId::QualifiedName:
        return UaValue::QualifiedName;
    case BaseNodeId::LocalizedText:
        return UaValue::LocalizedText;
    case BaseNodeId::Structure:
    case BaseNodeId::EUInformation:
        return UaValue::ExtensionObject;
    case BaseNodeId::DataValue:
        return UaValue::DataValue;
    case BaseNodeId::DiagnosticInfo:
        return UaValue::DiagnosticInfo;
    // These abstract types allow values of several types, so no single one can be named.
    case BaseNodeId::BaseDataType:
    case BaseNodeId::Number:
    case BaseNodeId::Integer:
    case BaseNodeId::UInteger:
        return UaValue::AnyValue;
    // No answer here means that the caller has to look at the loaded node, as for Enumeration,
    // which is not listed.
    default:
        return {};
    }
}

/// What a structure and its supertypes add, the own fields first. Unions and enumerations do not
/// count.
QList<const DaStructure *> structureDefinitions(const ZuVideNode *dataType)
{
    QList<const DaStructure *> definitions;
    const QList<StructureLevel> levels
        = StructureLevel::of(dynamic_cast<const UaDataType *>(dataType));
    for (const StructureLevel &level : levels) {
        // Prepending turns the order of the levels round: levels A, B give B, A. A level may lack
        // a definition.
        if (level.definition && level.definition->type() == DaAbstractEncoding::Structure)
            definitions.prepend(level.definition);
    }
    return definitions;
}

// Finds the first HasEncoding target with this browse name in namespace 0; a null id stands for
// none.
UaNodeId encodingWithName(const ZuVideNode *dataType, const QString &name)
{
    if (!dataType)
        return {};
    for (const UaReference *reference : dataType->outgoingReferences()) {
        if (reference->referenceType() == BaseNodeId::HasEncoding && reference->target()
            && reference->target()->browseName() == UaQualifiedName(name, 0))
            return reference->target()->nodeId();
    }
    return {};
}

// Gives the target fields of its own rather than sharing the source's, and adds them in the same
// order. Only the properties set here are carried over, so a new property of DaField has to be
// added by hand.
void copyDefinition(const DaStructure *source, DaStructure *target)
{
    target->setName(source->name());
    target->setSymbolicName(source->symbolicName());
    for (int i = 0; i < source->numChildren(); ++i) {
        const DaField *field = source->child(i);
        auto *copy = new DaField(field->name());
        copy->setDataTypeId(field->dataTypeId());
        copy->setDescription(field->description());
        copy->setSymbolicName(field->symbolicName());
        copy->setValueRank(field->valueRank());
        target->addField(copy);
    }
}

void setNamespaceUriProperty(const ZuVideNode *dictionary, const QString &uri)
{
    if (!dictionary)
        return;
    if (ZuVideNode *property = dictionary->getProperty(UaQualifiedName(u"NamespaceUri"_s, 0)))
        property->setValue(UaValue(uri));
}

/// The description that the program gives a dictionary ends with the URI.
void updateDescription(ZuVideNode *dictionary, const QString &formerUri, const QString &uri)
{
    // A text that does not end with the former URI is left as it is. If the URI changes from "old"
    // to "new", "Types of old" becomes "Types of new".
    if (!dictionary || !dictionary->description().text().endsWith(formerUri))
        return;
    UaLocalizedText description = dictionary->description();
    description.setText(description.text().chopped(formerUri.size()) + uri);
    dictionary->setDescription(description);
}

} // namespace

bool ComplexDataUtils::isEnum(const UaNodeId &dataTypeId)
{
    const UaDataType *type = UaDataType::findDataType(dataTypeId);
    return type && type->isEnum();
}

// Climbs from the data type to its supertypes until one decides the value type. A simple type of
// namespace 2 below UInt32, for instance, decides nothing in the first round and gives UInt32 in
// the second.
UaValue::ValueType ComplexDataUtils::valueTypeFromDataType(const UaNodeId &dataTypeId)
{
    // Ends the climb when supertypes form a circle, which would otherwise loop forever.
    QSet<const ZuVideNode *> visited;
    UaNodeId id = dataTypeId;
    while (true) {
        // Asked before the node lookup, so built-in types are answered even when no node is loaded
        // for them.
        if (const auto valueType = builtInValueType(id))
            return *valueType;
        const ZuVideNode *node = ZuVideNode::findNode(id);
        if (!node || visited.contains(node))
            return UaValue::Null;
        visited.insert(node);
        // The static_cast below relies on this check.
        if (node->nodeClass() != ZuVideNode::DataType) {
            Trace::writeLine(u"Type %1 is not a DataType"_s.arg(id.toString()), Trace::Info);
            return UaValue::Null;
        }
        switch (static_cast<const UaDataType *>(node)->type()) {
        case UaDataType::StructureKind:
            return UaValue::ExtensionObject;
        case UaDataType::EnumerationKind:
            return UaValue::Enumeration;
        case UaDataType::BitfieldKind:
        case UaDataType::SimpleKind:
            break;
        }
        const ZuVideNode *superType = node->superType();
        // BaseDataType would give AnyValue in the next round, so the climb has to end here for the
        // result to be Null.
        if (!superType || superType->nodeId() == BaseNodeId::BaseDataType)
            return UaValue::Null;
        id = superType->nodeId();
    }
}

DaAbstractEncoding *ComplexDataUtils::encodingFromDataTypeId(const UaNodeId &dataTypeId)
{
    const UaDataType *type = UaDataType::findDataType(dataTypeId);
    return type ? type->definition() : nullptr;
}

DaStructure *ComplexDataUtils::structureFromDataTypeId(const UaNodeId &dataTypeId)
{
    return dynamic_cast<DaStructure *>(encodingFromDataTypeId(dataTypeId));
}

// The value of the first entry, not the smallest: entries 5 and 3 give 5. Without a definition or
// entries it is 0, which need not be a value of the enumeration.
int ComplexDataUtils::defaultEnumValue(const UaNodeId &dataTypeId)
{
    const auto *definition = dynamic_cast<DaEnumeration *>(encodingFromDataTypeId(dataTypeId));
    return definition && definition->numChildren() > 0 ? definition->child(0)->value() : 0;
}

// An unknown data type still gives a structure, but without a name.
DaStructure *ComplexDataUtils::newStructureDefinitionForOptionSet(const UaNodeId &dataTypeId)
{
    auto *definition = new DaStructure;
    if (const ZuVideNode *type = ZuVideNode::findNode(dataTypeId)) {
        definition->setName(type->browseName());
        definition->setSymbolicName({});
    }
    return definition;
}

DaStructure *ComplexDataUtils::newStructureFromUnion(const DaUnion *definition)
{
    auto *structure = new DaStructure;
    copyDefinition(definition, structure);
    return structure;
}

DaUnion *ComplexDataUtils::newUnionFromStructure(const DaStructure *definition)
{
    auto *newUnion = new DaUnion;
    copyDefinition(definition, newUnion);
    return newUnion;
}

// Two own fields and three of a supertype count as five.
int ComplexDataUtils::fieldCount(const ZuVideNode *dataType)
{
    int count = 0;
    for (const DaStructure *definition : structureDefinitions(dataType))
        count += definition->numChildren();
    return count;
}

int ComplexDataUtils::optionalFieldCount(const ZuVideNode *dataType)
{
    int count = 0;
    for (const DaStructure *definition : structureDefinitions(dataType))
        count += definition->numOptional();
    return count;
}

QStringList ComplexDataUtils::fieldNamesOfStructAndSuperTypes(const ZuVideNode *dataType)
{
    QStringList names;
    for (const DaStructure *definition : structureDefinitions(dataType)) {
        for (int i = 0; i < definition->numChildren(); ++i)
            names.append(definition->child(i)->symbolicName());
    }
    return names;
}

// Goes against the direction of HasEncoding, from the encoding object back to its source.
UaDataType *ComplexDataUtils::dataTypeFromEncoding(const UaNodeId &encodingId)
{
    ZuVideNode *encoding = ZuVideNode::findNode(encodingId);
    if (!encoding)
        return nullptr;
    if (encoding->nodeClass() == ZuVideNode::DataType)
        return static_cast<UaDataType *>(encoding);
    for (const UaReference *reference : encoding->references()) {
        if (reference->target() == encoding && reference->source()
            && reference->referenceType() == BaseNodeId::HasEncoding)
            return dynamic_cast<UaDataType *>(reference->source());
    }
    return nullptr;
}

UaNodeId ComplexDataUtils::getBinaryIdentifier(const ZuVideNode *dataType)
{
    return encodingWithName(dataType, u"Default Binary"_s);
}

UaNodeId ComplexDataUtils::getXmlIdentifier(const ZuVideNode *dataType)
{
    return encodingWithName(dataType, u"Default XML"_s);
}

bool ComplexDataUtils::isDictionaryOf(const ZuVideNode *node, quint16 namespaceIndex)
{
    return node->nodeId().namespaceIndex() == namespaceIndex
        && node->typeDefinitionId() == BaseNodeId::DataTypeDictionaryType;
}

// Looks among the components of the type system node for the first dictionary of the namespace;
// the search is spared when hasDictionary() denies that there is one.
ZuVideNode *ComplexDataUtils::getDictionary(const UaNodeId &typeSystem, quint16 namespaceIndex)
{
    const ZuVideNode *system = ZuVideNode::findNode(typeSystem);
    if (!system || !UaDataType::hasDictionary(namespaceIndex))
        return nullptr;
    for (ZuVideNode *component : forwardTargets(system, BaseNodeId::HasComponent)) {
        if (isDictionaryOf(component, namespaceIndex))
            return component;
    }
    return nullptr;
}

ZuVideNode *ComplexDataUtils::getBinaryDictionary(quint16 namespaceIndex)
{
    return getDictionary(BaseNodeId::OpcBinaryTypeSystem, namespaceIndex);
}

ZuVideNode *ComplexDataUtils::getXmlDictionary(quint16 namespaceIndex)
{
    return getDictionary(BaseNodeId::XmlSchemaTypeSystem, namespaceIndex);
}

// The former URI and both dictionaries are fetched first, before the namespace gets its new URI,
// because the later steps work with them.
void ComplexDataUtils::updateNamespaceUri(quint16 namespaceIndex, const QString &uri)
{
    const QString formerUri = UaNodeId::namespaceUri(namespaceIndex);
    ZuVideNode *binaryDictionary = getBinaryDictionary(namespaceIndex);
    ZuVideNode *xmlDictionary = getXmlDictionary(namespaceIndex);

    setNamespaceUriProperty(binaryDictionary, uri);
    for (ZuVideNode *dictionary : { binaryDictionary, xmlDictionary })
        updateDescription(dictionary, formerUri, uri);
    // Replaced in place so that the other entries keep their positions; indexOf() gives -1 for a
    // URI that is not listed.
    const qsizetype known = UaDataType::ms_lstNamespaces.indexOf(formerUri);
    if (known >= 0)
        UaDataType::ms_lstNamespaces[known] = uri;
    UaNodeId::updateNamespaceIndex(namespaceIndex, uri);
    // The XML dictionary gets the types namespace, not the plain URI. It is asked for by index, so
    // updateNamespaceIndex() has to come before.
    setNamespaceUriProperty(xmlDictionary, NamespaceGlobals::typesNamespace(namespaceIndex));
}

ZuVideNode *ComplexDataUtils::getNodeByBrowseName(const UaNodeId &nodeId,
                                                  const UaQualifiedName &name)
{
    const ZuVideNode *node = ZuVideNode::findNode(nodeId);
    return node ? node->getProperty(name) : nullptr;
}

ZuVideNode *ComplexDataUtils::getEnumStringsNode(const UaNodeId &dataTypeId)
{
    return getNodeByBrowseName(dataTypeId, UaQualifiedName(u"EnumStrings"_s, 0));
}

ZuVideNode *ComplexDataUtils::getEnumValuesNode(const UaNodeId &dataTypeId)
{
    return getNodeByBrowseName(dataTypeId, UaQualifiedName(u"EnumValues"_s, 0));
}

// EnumStrings wins when both properties exist, even if its list is empty.
QList<UaLocalizedText> ComplexDataUtils::enumStrings(const UaNodeId &dataTypeId)
{
    if (const ZuVideNode *strings = getEnumStringsNode(dataTypeId))
        return strings->value().listOfLocalizedTexts();
    QList<UaLocalizedText> texts;
    if (const ZuVideNode *values = getEnumValuesNode(dataTypeId)) {
        const QList<UaEnumValueType> entries = values->value().listOfEnumValues();
        for (const UaEnumValueType &entry : entries)
            texts.append(entry.displayName());
    }
    return texts;
}

// With EnumStrings the position of the text is its value. If a text occurs twice, the last one
// counts, also among EnumValues: Off, On, On gives 2 for On.
int ComplexDataUtils::enumValue(const UaNodeId &dataTypeId, const UaLocalizedText &text)
{
    // lastIndexOf() gives -1 for an unknown text, which qMax() turns into 0.
    if (const ZuVideNode *strings = getEnumStringsNode(dataTypeId))
        return int(qMax(strings->value().listOfLocalizedTexts().lastIndexOf(text), 0));
    int found = 0;
    if (const ZuVideNode *values = getEnumValuesNode(dataTypeId)) {
        const QList<UaEnumValueType> entries = values->value().listOfEnumValues();
        for (const UaEnumValueType &entry : entries) {
            if (entry.displayName() == text)
                found = int(entry.value());
        }
    }
    return found;
}

// Tries three sources in turn: EnumStrings by position, EnumValues by value, then the definition.
// EnumValues is skipped when an EnumStrings node exists, so an empty EnumStrings leads straight to
// the definition.
QString ComplexDataUtils::enumString(const UaNodeId &dataTypeId, int value)
{
    const ZuVideNode *strings = getEnumStringsNode(dataTypeId);
    const QList<UaLocalizedText> texts
        = strings ? strings->value().listOfLocalizedTexts() : QList<UaLocalizedText>();
    // value() gives an empty text outside the list: with Off and On, 1 gives On, while 5 and -1
    // give nothing.
    if (!texts.isEmpty())
        return texts.value(value).text();
    const ZuVideNode *values = strings ? nullptr : getEnumValuesNode(dataTypeId);
    const QList<UaEnumValueType> entries
        = values ? values->value().listOfEnumValues() : QList<UaEnumValueType>();
    for (const UaEnumValueType &entry : entries) {
        if (entry.value() == value)
            return entry.displayName().text();
    }
    // Entries without the value settle the matter; the definition is asked only when there are
    // none.
    if (!entries.isEmpty())
        return {};
    // The cast gives null for a structure, and the loop condition then keeps the loop from
    // running.
    const auto *definition = dynamic_cast<DaEnumeration *>(encodingFromDataTypeId(dataTypeId));
    for (int i = 0; definition && i < definition->numChildren(); ++i) {
        if (definition->child(i)->value() == value)
            return definition->child(i)->name();
    }
    return {};
}
