/*
 * Turns the data types of one model into an XML type dictionary, built as a DOM document and then
 * saved. saveNamespace() makes the root and has the structures written first, the enumerations
 * second. The fields of structures, unions and option sets go through addField(), which asks
 * getTypeName() for the name of their type. That call also notes in m_mapPrefixes the other models
 * it meets, so their namespace declarations and imports can be added only once the types are
 * written.
 */
#include "ctbsdwriter.h"

#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/namespaceglobals.h"
#include "core/structurelevel.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"

using namespace Qt::StringLiterals;

namespace {

/// The types that every reader of dictionaries knows; empty for the others.
QString builtInName(UaValue::ValueType type)
{
    // ExtensionObject and Enumeration give an empty text because they do not tell one type:
    // getTypeName() then builds the name from the data type itself. UInt32 and Null share the name
    // behind the switch.
    switch (type) {
    case UaValue::Boolean:
        return u"opc:Boolean"_s;
    case UaValue::ByteString:
        return u"opc:ByteString"_s;
    case UaValue::DataValue:
        return u"ua:DataValue"_s;
    case UaValue::DateTime:
        return u"opc:DateTime"_s;
    case UaValue::Double:
        return u"opc:Double"_s;
    case UaValue::Float:
        return u"opc:Float"_s;
    case UaValue::Guid:
        return u"opc:Guid"_s;
    case UaValue::SByte:
        return u"opc:SByte"_s;
    case UaValue::Int16:
        return u"opc:Int16"_s;
    case UaValue::Int32:
        return u"opc:Int32"_s;
    case UaValue::Int64:
        return u"opc:Int64"_s;
    case UaValue::LocalizedText:
        return u"ua:LocalizedText"_s;
    case UaValue::NodeId:
        return u"ua:NodeId"_s;
    case UaValue::QualifiedName:
        return u"ua:QualifiedName"_s;
    case UaValue::StatusCode:
        return u"ua:StatusCode"_s;
    case UaValue::String:
        return u"opc:CharArray"_s;
    case UaValue::Byte:
        return u"opc:Byte"_s;
    case UaValue::UInt16:
        return u"opc:UInt16"_s;
    case UaValue::UInt64:
        return u"opc:UInt64"_s;
    case UaValue::XmlElement:
        return u"ua:XmlElement"_s;
    case UaValue::ExpandedNodeId:
        return u"ua:ExpandedNodeId"_s;
    case UaValue::DiagnosticInfo:
        return u"ua:DiagnosticInfo"_s;
    case UaValue::AnyValue:
        return u"ua:Variant"_s;
    case UaValue::ExtensionObject:
    case UaValue::Enumeration:
        return {};
    case UaValue::UInt32:
    case UaValue::Null:
        break;
    }
    return u"opc:UInt32"_s;
}

} // namespace

bool CtBsdWriter::saveNamespace(const QString &fileName, quint16 namespaceIndex)
{
    if (namespaceIndex == 0)
        return true;
    // getTypeName() compares with this index to choose between tns and a numbered prefix, so it
    // must be set before any type is written.
    m_iNamespace = namespaceIndex;

    const QString uri = UaNodeId::namespaceUri(namespaceIndex);
    QDomDocument document;
    QDomElement dictionary
        = addRoot(document, u"opc:TypeDictionary"_s,
                  { { u"xmlns:opc"_s, u"http://opcfoundation.org/BinarySchema/"_s },
                    { u"xmlns:ua"_s, NamespaceGlobals::OPC_UA },
                    { u"xmlns:xsi"_s, u"http://www.w3.org/2001/XMLSchema-instance"_s },
                    { u"xmlns:tns"_s, uri },
                    { u"DefaultByteOrder"_s, u"LittleEndian"_s },
                    { u"TargetNamespace"_s, uri } });
    addElement(dictionary, u"opc:Import"_s, { { u"Namespace"_s, NamespaceGlobals::OPC_UA } });

    writeTypes(dictionary);
    // The map is filled by writeTypes(), so this loop cannot move up. A QDomElement is a handle to
    // shared data: attributes set now still reach the root within the document.
    for (auto it = m_mapPrefixes.cbegin(); it != m_mapPrefixes.cend(); ++it) {
        const QString otherUri = UaNodeId::namespaceUri(it.key());
        dictionary.setAttribute(u"xmlns:"_s + it.value(), otherUri);
        addElement(dictionary, u"opc:Import"_s, { { u"Namespace"_s, otherUri } });
    }
    return save(document, ComplexDataUtils::getBinaryDictionary(namespaceIndex), fileName);
}

void CtBsdWriter::writeTypes(const QDomElement &dictionary)
{
    const QList<const UaDataType *> structures = allStructures(m_iNamespace);
    for (const UaDataType *type : structures) {
        const auto *definition = dynamic_cast<const DaStructure *>(type->definition());
        // Option sets are asked for first, since they are written without a look at their own
        // definition. Any other type that has no structure definition is left out.
        if (type->isBitfield())
            writeOptionSet(dictionary, type);
        else if (definition && definition->type() == DaAbstractEncoding::Union)
            writeUnion(dictionary, type, definition);
        else if (definition)
            writeStructure(dictionary, type);
    }
    const QList<const UaDataType *> enumerations = allEnums(m_iNamespace);
    for (const UaDataType *type : enumerations) {
        if (const auto *definition = dynamic_cast<const DaEnumeration *>(type->definition()))
            writeEnumeration(dictionary, type, definition);
    }
}

QString CtBsdWriter::getTypeName(const UaNodeId &dataTypeId)
{
    // The two base types stand for values of any subtype: a structure then travels wrapped in an
    // extension object, an enumeration as a 32-bit integer. Both are answered before the general
    // lookup.
    if (dataTypeId == BaseNodeId::Structure)
        return u"ua:ExtensionObject"_s;
    if (dataTypeId == BaseNodeId::Enumeration)
        return u"opc:Int32"_s;
    const UaDataType *type = UaDataType::findDataType(dataTypeId);
    // An id without a known data type still gets a name, so that the element written for it has a
    // type.
    if (!type)
        return u"opc:UInt32"_s;
    const QString builtIn = builtInName(ComplexDataUtils::valueTypeFromDataType(dataTypeId));
    if (!builtIn.isEmpty())
        return builtIn;

    const quint16 index = dataTypeId.namespaceIndex();
    if (index == 0)
        return u"ua:"_s + type->elementName(); // 3DFrame is ThreeDFrame in the official dictionary
    QString prefix = u"tns"_s;
    if (index != m_iNamespace) {
        // Prefixes are numbered by first use: when model 5 is met before model 3, 5 becomes ns1
        // and 3 becomes ns2. An index that is in the map keeps its prefix.
        if (!m_mapPrefixes.contains(index))
            m_mapPrefixes.insert(index, u"ns%1"_s.arg(m_mapPrefixes.size() + 1));
        prefix = m_mapPrefixes.value(index);
    }
    return prefix + u':' + type->browseName().name();
}

QDomElement CtBsdWriter::addType(const QDomElement &dictionary, const UaDataType *dataType,
                                 const QString &baseType)
{
    const QDomElement type
        = addElement(dictionary, u"opc:StructuredType"_s,
                     { { u"Name"_s, dataType->browseName().name() }, { u"BaseType"_s, baseType } });
    // The description is added here, ahead of the fields that the callers add to the returned
    // element.
    addDescription(type, u"opc:Documentation"_s, dataType);
    return type;
}

void CtBsdWriter::writeStructure(const QDomElement &dictionary, const UaDataType *dataType)
{
    const ZuVideNode *superType = dataType->superType();
    const QDomElement type
        = addType(dictionary, dataType, getTypeName(superType ? superType->nodeId() : UaNodeId()));

    // One bit for each optional field, filled up to whole words.
    const QList<const DaField *> fields = StructureLevel::fieldsOf(dataType);
    // The name made here, the field's name plus "Specified", is what SwitchField refers to further
    // down. Both places must build it alike, or a reader cannot tell which bit belongs to which
    // field.
    int bits = 0;
    for (const DaField *field : fields) {
        if (!field->isOptional())
            continue;
        addElement(
            type, u"opc:Field"_s,
            { { u"Name"_s, field->name() + "Specified"_L1 }, { u"TypeName"_s, u"opc:Bit"_s } });
        ++bits;
    }
    // Three optional fields leave (32 - 3) % 32 = 29 reserved bits. Nothing has to be filled up
    // without optional fields, or when 32 of them make a whole word.
    if (bits != 0 && bits != 32)
        addElement(type, u"opc:Field"_s,
                   { { u"Name"_s, u"Reserved1"_s },
                     { u"TypeName"_s, u"opc:Bit"_s },
                     { u"Length"_s, QString::number((32 - bits % 32) % 32) } });

    const QList<StructureLevel> levels = StructureLevel::of(dataType);
    // The fields of supertypes are written out too, and SourceType tells from which type they
    // come; the type's own fields go without it. A level without a definition adds nothing.
    for (const StructureLevel &level : levels) {
        for (int i = 0; level.definition && i < level.definition->numChildren(); ++i) {
            const DaField *field = level.definition->child(i);
            Attributes attributes;
            if (level.dataType != dataType)
                attributes.append({ u"SourceType"_s, getTypeName(level.dataType->nodeId()) });
            if (field->isOptional())
                attributes.append({ u"SwitchField"_s, field->name() + "Specified"_L1 });
            addField(type, field, attributes);
        }
    }
}

void CtBsdWriter::writeUnion(const QDomElement &dictionary, const UaDataType *dataType,
                             const DaStructure *definition)
{
    const ZuVideNode *superType = dataType->superType();
    const QDomElement type
        = addType(dictionary, dataType, getTypeName(superType ? superType->nodeId() : UaNodeId()));
    const QString switchField = u"SwitchField"_s;
    // The switch comes before the members, since a reader must know its value to tell which of
    // them follows.
    addElement(type, u"opc:Field"_s,
               { { u"Name"_s, switchField }, { u"TypeName"_s, u"opc:UInt32"_s } });
    // Children count from 0, switch values from 1: the third member gets SwitchValue 3. In OPC UA,
    // 0 says that no member is set. The values follow from the order of the children, so another
    // order changes the meaning of stored data.
    for (int i = 0; i < definition->numChildren(); ++i)
        addField(type, definition->child(i),
                 { { switchField, switchField }, { u"SwitchValue"_s, QString::number(i + 1) } });
}

void CtBsdWriter::writeOptionSet(const QDomElement &dictionary, const UaDataType *dataType)
{
    const QDomElement type = addType(dictionary, dataType, u"ua:ExtensionObject"_s);
    // The fields come from the base type OptionSet, as a value has the same layout whatever its
    // bits are called. Without that definition the type is written with no fields.
    const DaStructure *definition
        = ComplexDataUtils::structureFromDataTypeId(BaseNodeId::OptionSet);
    for (int i = 0; definition && i < definition->numChildren(); ++i)
        addField(type, definition->child(i), {});
}

void CtBsdWriter::writeEnumeration(const QDomElement &dictionary, const UaDataType *dataType,
                                   const DaEnumeration *definition)
{
    // The 32 bits match the opc:Int32 that getTypeName() gives for the base type Enumeration.
    const QDomElement type = addElement(
        dictionary, u"opc:EnumeratedType"_s,
        { { u"Name"_s, dataType->browseName().name() }, { u"LengthInBits"_s, u"32"_s } });
    addDescription(type, u"opc:Documentation"_s, dataType);
    for (int i = 0; i < definition->numChildren(); ++i)
        addElement(type, u"opc:EnumeratedValue"_s,
                   { { u"Name"_s, definition->child(i)->name() },
                     { u"Value"_s, QString::number(definition->child(i)->value()) } });
}

void CtBsdWriter::addField(const QDomElement &type, const DaField *field,
                           const Attributes &attributes)
{
    // In OPC UA a scalar has the rank -1, and 0 or more means an array. An array field "Values"
    // becomes "NoOfValues" of type opc:Int32, followed by "Values" with LengthField "NoOfValues".
    const bool isArray = field->valueRank() >= 0;
    const QString length = u"NoOf"_s + field->name();
    // The length gets the same attributes as the array. For an optional field or a union member it
    // would otherwise be expected in the data even when the array is absent.
    if (isArray)
        addElement(type, u"opc:Field"_s,
                   Attributes{ { u"Name"_s, length }, { u"TypeName"_s, u"opc:Int32"_s } }
                       + attributes);
    QDomElement element
        = addElement(type, u"opc:Field"_s,
                     Attributes{ { u"Name"_s, field->name() },
                                 { u"TypeName"_s, getTypeName(field->dataTypeId()) } }
                         + attributes);
    if (isArray)
        element.setAttribute(u"LengthField"_s, length);
}
