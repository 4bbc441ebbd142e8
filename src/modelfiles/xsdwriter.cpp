/*
 * Turns the data types of one namespace into an XML Schema: enumerations become restricted
 * strings, structures become sequences that extend their supertype where possible, and unions
 * become choices. saveNamespace creates the root, has writeTypes fill it and then adds the
 * imports. This order matters, because typeName and qualifiedName note other namespaces in
 * m_mapNamespaces while the types are being written. The list types that typeName refers to for
 * this namespace come from addElements, so both must form their names alike.
 */
#include "xsdwriter.h"

#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/elementnames.h"
#include "core/namespaceglobals.h"
#include "core/structurelevel.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"

#include <memory>

using namespace Qt::StringLiterals;

namespace {

/// A scalar's type and what its list is called; both empty for structures and enumerations.
std::pair<QString, QString> builtInNames(UaValue::ValueType type)
{
    // The first name is used as it stands; typeName puts "ua:ListOf" before the second. Names with
    // "xs:" belong to XML Schema itself, those with "ua:" to the schema that saveNamespace imports
    // first.
    switch (type) {
    case UaValue::Boolean:
        return { u"xs:boolean"_s, u"Boolean"_s };
    case UaValue::ByteString:
        return { u"xs:base64Binary"_s, u"ByteString"_s };
    case UaValue::DataValue:
        return { u"ua:DataValue"_s, u"DataValue"_s };
    case UaValue::DateTime:
        return { u"xs:dateTime"_s, u"DateTime"_s };
    case UaValue::Double:
        return { u"xs:double"_s, u"Double"_s };
    case UaValue::Float:
        return { u"xs:float"_s, u"Float"_s };
    case UaValue::Guid:
        return { u"ua:Guid"_s, u"Guid"_s };
    case UaValue::SByte:
        return { u"xs:byte"_s, u"SByte"_s };
    case UaValue::Int16:
        return { u"xs:short"_s, u"Int16"_s };
    case UaValue::Int32:
        return { u"xs:int"_s, u"Int32"_s };
    case UaValue::Int64:
        return { u"xs:long"_s, u"Int64"_s };
    case UaValue::LocalizedText:
        return { u"ua:LocalizedText"_s, u"LocalizedText"_s };
    case UaValue::NodeId:
        return { u"ua:NodeId"_s, u"NodeId"_s };
    case UaValue::QualifiedName:
        return { u"ua:QualifiedName"_s, u"QualifiedName"_s };
    case UaValue::StatusCode:
        return { u"ua:StatusCode"_s, u"StatusCode"_s };
    case UaValue::String:
        return { u"xs:string"_s, u"String"_s };
    case UaValue::Byte:
        return { u"xs:unsignedByte"_s, u"Byte"_s };
    case UaValue::UInt16:
        return { u"xs:unsignedShort"_s, u"UInt16"_s };
    case UaValue::UInt32:
        return { u"xs:unsignedInt"_s, u"UInt32"_s };
    case UaValue::UInt64:
        return { u"xs:unsignedLong"_s, u"UInt64"_s };
    case UaValue::ExpandedNodeId:
        return { u"ua:ExpandedNodeId"_s, u"ExpandedNodeId"_s };
    case UaValue::DiagnosticInfo:
        return { u"ua:DiagnosticInfo"_s, u"DiagnosticInfo"_s };
    case UaValue::AnyValue:
        return { u"ua:Variant"_s, u"Variant"_s };
    case UaValue::XmlElement:
        return { u"xs:anyType"_s, u"XmlElement"_s };
    case UaValue::Null:
        return { u"xs:anyType"_s, u"Variant"_s };
    // Their names depend on the data type, so typeName has to look at its definition.
    case UaValue::ExtensionObject:
    case UaValue::Enumeration:
        break;
    }
    return {};
}

/// "A:0,B:1": the optional fields with their bits in the encoding mask.
QString encodingTable(const UaDataType *dataType)
{
    QStringList entries;
    const QList<const DaField *> fields = StructureLevel::fieldsOf(dataType);
    for (const DaField *field : fields) {
        // The number of entries so far is the next free bit, and mandatory fields take none. With
        // A optional, B mandatory and C optional, the result is "A:0,C:1".
        if (field->isOptional())
            entries.append(ElementNames::of(field, dataType) + u':'
                           + QString::number(entries.size()));
    }
    return entries.join(u',');
}

} // namespace

bool XsdWriter::saveNamespace(const QString &fileName, quint16 namespaceIndex)
{
    // Types of namespace 0 are only referred to, with the prefix "ua:", so there is nothing to
    // write and this counts as success.
    if (namespaceIndex == 0)
        return true;
    // Must be set before any type is written: qualifiedName compares with it to choose between
    // "tns:" and an import.
    m_iNamespace = namespaceIndex;

    const QString uri = NamespaceGlobals::typesNamespace(namespaceIndex);
    QDomDocument document;
    QDomElement schema = addRoot(document, u"xs:schema"_s,
                                 { { u"xmlns:xs"_s, u"http://www.w3.org/2001/XMLSchema"_s },
                                   { u"xmlns:ua"_s, NamespaceGlobals::Schema_OPC_UA_Types },
                                   { u"xmlns:tns"_s, uri },
                                   { u"targetNamespace"_s, uri },
                                   { u"elementFormDefault"_s, u"qualified"_s } });
    // Kept as the anchor for further imports, which have to stand before the types in a schema but
    // are not known yet.
    const QDomElement firstImport = addElement(
        schema, u"xs:import"_s, { { u"namespace"_s, NamespaceGlobals::Schema_OPC_UA_Types } });

    writeTypes(schema);
    for (auto it = m_mapNamespaces.cbegin(); it != m_mapNamespaces.cend(); ++it) {
        const QDomElement import
            = addElement(schema, u"xs:import"_s, { { u"namespace"_s, it.value() } });
        // addElement has put the import at the end, behind the types; inserting it again moves it,
        // because a node has only one place in the tree.
        schema.insertAfter(import, firstImport);
        // Declares the prefix that qualifiedName has already used in the types, such as "ns3" for
        // index 3.
        schema.setAttribute(u"xmlns:ns%1"_s.arg(it.key()), it.value());
    }
    return save(document, ComplexDataUtils::getXmlDictionary(namespaceIndex), fileName);
}

void XsdWriter::writeTypes(const QDomElement &schema)
{
    const QList<const UaDataType *> enumerations = allEnums(m_iNamespace);
    for (const UaDataType *type : enumerations) {
        // The cast gives null for a missing definition or one of another kind. Such enumerations
        // get no type here, and typeName writes their values as integers.
        if (const auto *definition = dynamic_cast<const DaEnumeration *>(type->definition()))
            writeEnumeration(schema, type, definition);
    }
    const QList<const UaDataType *> structures = allStructures(m_iNamespace);
    for (const UaDataType *type : structures) {
        // A structure without a definition gets no type of its own, which fits typeName: it refers
        // to it as an ExtensionObject.
        if (!type->definition())
            continue;
        // Has to come before the static_cast below, as this definition is not a DaStructure. The
        // replacement is created for this call and is released at the end of the block.
        if (type->definition()->type() == DaAbstractEncoding::Enumeration) {
            // An option set adds only the names of its bits, which values do not have.
            const std::unique_ptr<const DaStructure> noFields(
                ComplexDataUtils::newStructureDefinitionForOptionSet(type->nodeId()));
            writeStructure(schema, type, noFields.get());
            continue;
        }
        const auto *definition = static_cast<const DaStructure *>(type->definition());
        if (definition->type() == DaAbstractEncoding::Union)
            writeUnion(schema, type, definition);
        else
            writeStructure(schema, type, definition);
    }
}

QString XsdWriter::qualifiedName(quint16 namespaceIndex, const QString &name)
{
    if (namespaceIndex == 0)
        return u"ua:"_s + name;
    if (namespaceIndex == m_iNamespace)
        return u"tns:"_s + name;
    // Besides giving the name, this records the import. "Point" in namespace 3 becomes
    // "ns3:Point", and a repeated call only stores the same URI again.
    m_mapNamespaces.insert(namespaceIndex, NamespaceGlobals::typesNamespace(namespaceIndex));
    return u"ns%1:"_s.arg(namespaceIndex) + name;
}

QString XsdWriter::typeName(const UaNodeId &dataTypeId, int valueRank)
{
    // Any other rank becomes a simple list, whatever its number of dimensions: a Double gives
    // "xs:double" for -1 and "ua:ListOfDouble" for 1 as well as for 2.
    const bool isScalar = valueRank == -1;
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(dataTypeId);
    const auto [scalar, item] = builtInNames(type);
    if (!scalar.isEmpty())
        return isScalar ? scalar : u"ua:ListOf"_s + item;

    const UaDataType *dataType = UaDataType::findDataType(dataTypeId);
    const DaAbstractEncoding *definition = dataType ? dataType->definition() : nullptr;
    if (type == UaValue::Enumeration // the official schema has no type for any enumeration
        && (!definition || definition->type() != DaAbstractEncoding::Enumeration
            || dataTypeId == BaseNodeId::Enumeration))
        return isScalar ? u"xs:int"_s : u"ua:ListOfInt32"_s;
    // Covers unknown data types, those without a definition and Structure itself, where no
    // particular type can be named.
    if (!definition || dataTypeId == BaseNodeId::Structure)
        return isScalar ? u"ua:ExtensionObject"_s : u"ua:ListOfExtensionObject"_s;
    // With "Point" of namespace 3, a scalar gives "ns3:Point" and an array "ns3:ListOfPoint".
    const QString name = dataType->elementName();
    return qualifiedName(dataTypeId.namespaceIndex(), isScalar ? name : u"ListOf"_s + name);
}

void XsdWriter::addAnnotation(const QDomElement &type, const UaDataType *dataType)
{
    // Tested here as well as in addDescription, or an empty text would leave an empty
    // xs:annotation. Callers add the annotation before other content, since XML Schema wants it
    // first in a type.
    if (!dataType->description().text().isEmpty())
        addDescription(addElement(type, u"xs:annotation"_s), u"xs:documentation"_s, dataType);
}

// The type called name must be in the schema as well; this adds what goes with it. For "Point"
// that is an element "Point", a type "ListOfPoint" with any number of "Point" elements, and an
// element "ListOfPoint". Entries of a list and the list itself may be nil.
void XsdWriter::addElements(const QDomElement &schema, const QString &name)
{
    const QString type = u"tns:"_s + name;
    const QString list = u"ListOf"_s + name;
    addElement(schema, u"xs:element"_s, { { u"name"_s, name }, { u"type"_s, type } });

    const QDomElement listType = addElement(schema, u"xs:complexType"_s, { { u"name"_s, list } });
    addElement(addElement(listType, u"xs:sequence"_s), u"xs:element"_s,
               { { u"name"_s, name },
                 { u"type"_s, type },
                 { u"minOccurs"_s, u"0"_s },
                 { u"maxOccurs"_s, u"unbounded"_s },
                 { u"nillable"_s, u"true"_s } });
    addElement(
        schema, u"xs:element"_s,
        { { u"name"_s, list }, { u"type"_s, u"tns:"_s + list }, { u"nillable"_s, u"true"_s } });
}

void XsdWriter::writeEnumeration(const QDomElement &schema, const UaDataType *dataType,
                                 const DaEnumeration *definition)
{
    const QString name = dataType->elementName();
    QDomElement type = addElement(schema, u"xs:simpleType"_s, { { u"name"_s, name } });
    addAnnotation(type, dataType);
    const QDomElement restriction
        = addElement(type, u"xs:restriction"_s, { { u"base"_s, u"xs:string"_s } });
    for (int i = 0; i < definition->numChildren(); ++i) {
        const DaEnumValue *value = definition->child(i);
        // A value is written as its name and number, so "Running" with 1 is "Running_1". That is
        // why the base type is a string.
        addElement(restriction, u"xs:enumeration"_s,
                   { { u"value"_s, value->name() + u'_' + QString::number(value->value()) } });
    }
    addElements(schema, name);
}

void XsdWriter::writeStructure(const QDomElement &schema, const UaDataType *dataType,
                               const DaStructure *definition)
{
    const ZuVideNode *superType = dataType->superType();
    // A direct subtype of Structure has nothing to extend and counts as not derived.
    const bool isDerived = superType && superType->nodeId() != BaseNodeId::Structure;
    // True for the type that brings in the first optional field of its line. If Base has only the
    // mandatory A and Derived adds an optional B, Derived needs a mask. If Base already has an
    // optional field, the mask comes with the extension and Derived only adds its own fields.
    const bool hasMask = definition->numOptional() > 0
        && (!isDerived || ComplexDataUtils::optionalFieldCount(superType) == 0);

    const QString name = dataType->elementName();
    const QDomElement type = addElement(schema, u"xs:complexType"_s, { { u"name"_s, name } });
    addAnnotation(type, dataType);
    // Points to where the sequence belongs: the type itself, or the xs:extension inside it. The
    // annotation and the attribute stay with the type.
    QDomElement content = type;
    if (isDerived && !hasMask) {
        content = addElement(type, u"xs:complexContent"_s, { { u"mixed"_s, u"false"_s } });
        content = addElement(content, u"xs:extension"_s,
                             { { u"base"_s, typeName(superType->nodeId(), -1) } });
    }
    const QDomElement sequence = addElement(content, u"xs:sequence"_s);
    if (hasMask) {
        // The mask stands first, so an extension could not add it: the fields are repeated.
        addElement(sequence, u"xs:element"_s,
                   { { u"name"_s, u"EncodingMask"_s },
                     { u"type"_s, u"xs:unsignedInt"_s },
                     { u"minOccurs"_s, u"0"_s } });
        const QList<StructureLevel> levels = StructureLevel::of(dataType);
        for (const StructureLevel &level : levels) {
            // The type's own level is left out because its fields follow below in either case. In
            // the example of Base and Derived, the sequence becomes EncodingMask, A, B.
            if (level.dataType != dataType && level.definition)
                addFields(sequence, level.definition, dataType);
        }
    }
    addFields(sequence, definition, dataType);
    // Attributes have to follow the sequence in XML Schema. With a mask there is no extension, so
    // the attribute and the sequence share the same parent; for Derived above, the table is "B:0".
    if (hasMask)
        addElement(type, u"xs:attribute"_s,
                   { { u"name"_s, u"EncodingTable"_s }, { u"fixed"_s, encodingTable(dataType) } });
    addElements(schema, name);
}

void XsdWriter::writeUnion(const QDomElement &schema, const UaDataType *dataType,
                           const DaStructure *definition)
{
    const QString name = dataType->elementName();
    const QDomElement type = addElement(schema, u"xs:complexType"_s, { { u"name"_s, name } });
    addAnnotation(type, dataType);
    const QDomElement sequence = addElement(type, u"xs:sequence"_s);
    // Stands outside the choice, so that it can appear together with the one field that is chosen.
    addElement(sequence, u"xs:element"_s,
               { { u"minOccurs"_s, u"0"_s },
                 { u"maxOccurs"_s, u"1"_s },
                 { u"name"_s, u"SwitchField"_s },
                 { u"type"_s, u"xs:unsignedInt"_s } });
    addFields(addElement(sequence, u"xs:choice"_s), definition, dataType);
    addElements(schema, name);
}

// The data type is the one being written, even when the definition belongs to a supertype whose
// fields are repeated; the element names are formed for it.
void XsdWriter::addFields(const QDomElement &parent, const DaStructure *definition,
                          const UaDataType *dataType)
{
    for (int i = 0; i < definition->numChildren(); ++i) {
        const DaField *field = definition->child(i);
        // Mandatory fields may be absent too, as minOccurs is 0 for all. Asking for the type name
        // can add a namespace to the imports, so fields must be written before saveNamespace goes
        // through them.
        addElement(parent, u"xs:element"_s,
                   { { u"name"_s, ElementNames::of(field, dataType) },
                     { u"minOccurs"_s, u"0"_s },
                     { u"maxOccurs"_s, u"1"_s },
                     { u"type"_s, typeName(field->dataTypeId(), field->valueRank()) } });
    }
}
