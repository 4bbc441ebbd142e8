/*
 * Writes OPC UA values as elements of a DOM tree, below the node given to the constructor. New
 * elements come from appendElement(), which puts them under m_currentNode in the namespace on top
 * of the stack. writeInside() moves the current node down while a callback runs, and
 * writeInNamespace() does the same for the stack, so nested values are built by nested callbacks.
 * Structures write their fields by calling back into the encoder. Namespace indexes are turned
 * into those of the file, so setNamespaceMapping() has to come before the values that hold any.
 */
#include "xmlencoder.h"

#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/iencodeable.h"
#include "core/namespaceglobals.h"
#include "core/textforms.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/ualocalizedtext.h"
#include "core/uaoptionset.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/xmlbodynamespaces.h"
#include "core/xmltext.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"
#include "nodeset/xmlforms.h"

#include <QDomDocument>

using namespace Qt::StringLiterals;

namespace {

/// The default namespace that an element without a prefix would be in here.
QString defaultNamespace(QDomNode node)
{
    // The nearest declaration wins, and an xmlns="" counts as one. The walk ends at the document,
    // where no default namespace is in force.
    for (; node.isElement(); node = node.parentNode()) {
        const QDomElement element = node.toElement();
        if (element.hasAttribute(u"xmlns"_s))
            return element.attribute(u"xmlns"_s);
    }
    return {};
}

/// Null unless the data type is a certain enumeration. Values of any are plain numbers.
const DaEnumeration *enumerationOf(const UaNodeId &dataTypeId)
{
    if (dataTypeId == BaseNodeId::Enumeration)
        return nullptr;
    const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(dataTypeId);
    // The type has to be checked before the cast, as a data type may have a structure for its
    // definition or none at all.
    return definition && definition->type() == DaAbstractEncoding::Enumeration
        ? static_cast<const DaEnumeration *>(definition)
        : nullptr;
}

/// "Running_2", or the number alone when the enumeration does not name it.
QString enumerationText(int value, const DaEnumeration *enumeration)
{
    const QString number = QString::number(value);
    // Without an enumeration the loop does not run. If two entries share a value, the first one
    // gives the name.
    for (int i = 0; enumeration && i < enumeration->numChildren(); ++i) {
        if (enumeration->child(i)->value() == value)
            return enumeration->child(i)->name() + u'_' + number;
    }
    return number;
}

/// Others know the value by an encoding of its type. Models of other makers may lack the one for
/// XML. Without any, the type stands for itself.
UaNodeId typeIdOf(const UaExtensionObject &object)
{
    // The encoding for XML comes first. The binary one is looked up just for decoded objects; for
    // others the identifier is written as it stands.
    UaNodeId encodingId = object.structure().xmlIdentifier();
    if (encodingId.isNull() && object.encoding() == UaExtensionObject::Decoded)
        encodingId
            = ComplexDataUtils::getBinaryIdentifier(UaDataType::findDataType(object.identifier()));
    return encodingId.isNull() ? object.identifier() : encodingId;
}

UaExtensionObject toExtensionObject(const UaGenericValue &value)
{
    UaExtensionObject object;
    object.setGenericValue(value);
    return object;
}

} // namespace

XmlEncoder::XmlEncoder(const QDomNode &parent)
    : m_currentNode(parent)
{}

void XmlEncoder::setNamespaceMapping(const QList<quint16> &namespaces)
{
    // Counts from the next value on; elements already written keep their indexes.
    m_namespaces = FileNamespaces(namespaces);
}

// --- Elements ---

bool XmlEncoder::isInTypesNamespace() const
{
    return m_lstNamespaceStack.endsWith(NamespaceGlobals::Schema_OPC_UA_Types);
}

// Adds an empty element under the current node, which itself stays where it is. The name is first
// made fit for XML by XmlText::toElementName().
QDomElement XmlEncoder::appendElement(const QString &name)
{
    const QString uri = m_lstNamespaceStack.isEmpty() ? QString() : m_lstNamespaceStack.last();
    // Inside the types namespace a set prefix says all that is needed, so such an element gets no
    // xmlns. The prefix itself is not declared here.
    const bool hasPrefix = !m_strTypesPrefix.isEmpty() && isInTypesNamespace();
    const QString localName = XmlText::toElementName(name);
    // Made without a namespace in the DOM, since the declaration is written by hand below; that
    // attribute is what defaultNamespace() looks for later.
    QDomElement element = m_currentNode.ownerDocument().createElement(
        hasPrefix ? m_strTypesPrefix + u':' + localName : localName);
    // Declares the namespace just where it changes: a child in the same one as its parent gets
    // nothing, and one without a namespace below a declared one gets xmlns="".
    if (!hasPrefix && defaultNamespace(m_currentNode) != uri)
        element.setAttribute(u"xmlns"_s, uri);
    m_currentNode.appendChild(element);
    return element;
}

void XmlEncoder::writeText(const QString &name, const QString &text)
{
    // An empty text still gives the element, so the reader sees an empty value and not a missing
    // one.
    appendElement(name).appendChild(m_currentNode.ownerDocument().createTextNode(text));
}

template <typename Write>
void XmlEncoder::writeInside(const QString &name, Write write)
{
    // The parent is kept in a local variable, so calls can be nested to any depth. appendElement()
    // still works on the old current node; after the assignment the callback writes into the new
    // one.
    const QDomNode parent = m_currentNode;
    m_currentNode = appendElement(name);
    write();
    m_currentNode = parent;
}

template <typename Write>
void XmlEncoder::writeInNamespace(const QString &uri, Write write)
{
    // Push and pop must stay paired, as the top of the stack decides the namespace of all elements
    // that follow.
    pushNamespace(uri);
    write();
    popNamespace();
}

template <typename Write>
void XmlEncoder::writeTypesInside(const QString &name, Write write)
{
    // The outer element is made before the push, so it belongs to the surrounding namespace and
    // just its content to that of the types. A field "Id" of a model's own structure stays in the
    // model's namespace, while the "Identifier" in it does not.
    writeInside(name, [&] { writeInNamespace(NamespaceGlobals::Schema_OPC_UA_Types, write); });
}

template <auto WriteItem, typename List>
void XmlEncoder::writeItems(const QString &name, const QString &itemName, const List &values)
{
    // WriteItem is the method for a single value, so an item in an array looks the same as a value
    // on its own. An empty list gives an element without children.
    writeTypesInside(name, [&] {
        for (const auto &value : values)
            (this->*WriteItem)(itemName, value);
    });
}

// --- Simple values ---

void XmlEncoder::writeBoolean(const QString &name, bool value)
{
    writeText(name, TextForms::fromBool(value));
}

void XmlEncoder::writeInt8(const QString &name, qint8 value)
{
    // The value is promoted to int, so 65 is written as "65" and not as a letter.
    writeText(name, QString::number(value));
}

void XmlEncoder::writeInt16(const QString &name, qint16 value)
{
    writeText(name, QString::number(value));
}

void XmlEncoder::writeInt32(const QString &name, int value)
{
    writeText(name, QString::number(value));
}

void XmlEncoder::writeEnumerated(const QString &name, int value, const UaNodeId &dataTypeId)
{
    writeText(name, enumerationText(value, enumerationOf(dataTypeId)));
}

void XmlEncoder::writeInt64(const QString &name, qint64 value)
{
    writeText(name, QString::number(value));
}

void XmlEncoder::writeUInt8(const QString &name, quint8 value)
{
    writeText(name, QString::number(value));
}

void XmlEncoder::writeUInt16(const QString &name, quint16 value)
{
    writeText(name, QString::number(value));
}

// Goes by the name alone. A mask is written as usual when the structure is in the namespace of
// another model.
void XmlEncoder::writeUInt32(const QString &name, quint32 value)
{
    // The schema of the OPC UA types has no masks: an optional field tells by being there.
    if (name != "EncodingMask"_L1 || !isInTypesNamespace())
        writeText(name, QString::number(value));
}

void XmlEncoder::writeUInt64(const QString &name, quint64 value)
{
    writeText(name, QString::number(value));
}

void XmlEncoder::writeDouble(const QString &name, double value)
{
    writeText(name, XmlForms::fromNumber(value));
}

void XmlEncoder::writeFloat(const QString &name, float value)
{
    writeText(name, XmlForms::fromNumber(value));
}

void XmlEncoder::writeString(const QString &name, const QString &value)
{
    writeText(name, value);
}

void XmlEncoder::writeByteString(const QString &name, const QByteArray &value)
{
    // Without a prefix the Base64 text is written in one piece; with one, XmlForms decides on its
    // layout.
    writeText(name,
              m_strTypesPrefix.isEmpty() ? QString::fromLatin1(value.toBase64())
                                         : XmlForms::formatByteString(value));
}

void XmlEncoder::writeDateTime(const QString &name, const QDateTime &value)
{
    writeText(name, XmlForms::dateTimeToString(value));
}

// --- Values of several elements ---

void XmlEncoder::writeGuid(const QString &name, const QUuid &value)
{
    writeTypesInside(name, [&] { writeText(u"String"_s, value.toString(QUuid::WithoutBraces)); });
}

void XmlEncoder::writeNodeId(const QString &name, const UaNodeId &value)
{
    // The text is made by the mapping, so it has the namespace index of the file and not that of
    // the program.
    writeTypesInside(name, [&] { writeText(u"Identifier"_s, m_namespaces.nodeIdToString(value)); });
}

void XmlEncoder::writeQualifiedName(const QString &name, const UaQualifiedName &value)
{
    writeTypesInside(name, [&] {
        // The index is sent through the mapping here, since writeUInt16() writes numbers as they
        // are.
        writeUInt16(u"NamespaceIndex"_s, m_namespaces.fileIndex(value.namespaceIndex()));
        writeText(u"Name"_s, value.name());
    });
}

void XmlEncoder::writeLocalizedText(const QString &name, const UaLocalizedText &value)
{
    // Empty parts are left out. With both empty the outer element remains, so an array keeps its
    // number of items.
    writeTypesInside(name, [&] {
        if (!value.locale().isEmpty())
            writeText(u"Locale"_s, value.locale());
        if (!value.text().isEmpty())
            writeText(u"Text"_s, value.text());
    });
}

void XmlEncoder::writeStatusCode(const QString &name, const UaStatusCode &value)
{
    writeTypesInside(name, [&] { writeUInt32(u"Code"_s, value.code()); });
}

void XmlEncoder::writeDomNode(const QString &name, const QDomNode &value)
{
    // The callback runs when the new element is already the current node, so the copy lands inside
    // it.
    writeInside(name, [&] { XmlText::appendCopy(m_currentNode, value); });
}

void XmlEncoder::writeDomNodes(const QString &name, const QList<QDomNode> &values)
{
    // The nodes stand side by side in one element; unlike in other arrays, no item element is put
    // around each.
    writeInside(name, [&] {
        for (const QDomNode &value : values)
            XmlText::appendCopy(m_currentNode, value);
    });
}

// --- Structures, which write their own fields ---

void XmlEncoder::writeEncodeable(const QString &name, const IEncodeable *object)
{
    // The object calls the write methods of this encoder for its fields, which land in the new
    // element. The namespace is the one on top of the stack, so a caller who needs another has to
    // push it before. The object must not be null.
    writeInside(name, [&] { object->encode(this); });
}

bool XmlEncoder::needsTypeId(const UaGenericValue &value) const
{
    // An abstract type does not tell a reader which fields to expect, so such a value is wrapped
    // with a type id. This is done just inside the types namespace; a value without a data type is
    // never wrapped.
    return isInTypesNamespace() && value.dataType() && value.dataType()->isAbstract();
}

void XmlEncoder::writeGenericValue(const QString &name, const UaGenericValue &value)
{
    if (needsTypeId(value))
        writeExtensionObject(name, toExtensionObject(value));
    else
        writeEncodeable(name, &value);
}

void XmlEncoder::writeUnion(const QString &name, const UaUnion &value)
{
    writeEncodeable(name, &value);
}

void XmlEncoder::writeStructure(const UaAbstractGenericValue &value)
{
    const UaDataType *type = value.dataType();
    // The name of the element comes from the definition, so without one nothing is written.
    if (!type || !type->definition())
        return;
    // The element is named after the type and stands in the namespace of the type's model,
    // whatever namespace surrounds it. The fields inherit that namespace, as it is popped after
    // they are written.
    writeInNamespace(NamespaceGlobals::typesNamespace(type->nodeId().namespaceIndex()),
                     [&] { writeEncodeable(type->definition()->elementName(), &value); });
}

void XmlEncoder::writeExtensionObject(const QString &name, const UaExtensionObject &value)
{
    // The type id comes before the body, as the schema of the OPC UA types wants it. The "Body"
    // element is written even if writeBody() adds nothing to it.
    writeTypesInside(name, [&] {
        writeNodeId(u"TypeId"_s, typeIdOf(value));
        writeInside(u"Body"_s, [&] { writeBody(value); });
    });
}

// Expects "Body" as the current node and the types namespace on top of the stack, as
// writeExtensionObject() leaves them. The types written field by field here rely on that;
// structures and unions of models push their own namespace.
void XmlEncoder::writeBody(const UaExtensionObject &object)
{
    switch (object.type()) {
    case UaExtensionObject::Argument:
        // The fields of this and the next cases form a sequence in the schema, so their order
        // matters and new ones can't just go at the end.
        writeInside(u"Argument"_s, [this, argument = object.argument()] {
            writeString(u"Name"_s, argument.name());
            writeNodeId(u"DataType"_s, argument.dataTypeId());
            writeInt32(u"ValueRank"_s, argument.valueRank());
            writeUInt32Array(u"ArrayDimensions"_s, argument.arrayDimensions());
            writeLocalizedText(u"Description"_s, argument.description());
        });
        break;
    case UaExtensionObject::Range:
        writeInside(u"Range"_s, [this, range = object.range()] {
            writeDouble(u"Low"_s, range.low());
            writeDouble(u"High"_s, range.high());
        });
        break;
    case UaExtensionObject::EUInformation:
        writeInside(u"EUInformation"_s, [this, unit = object.EUInforamtion()] {
            writeString(u"NamespaceUri"_s, unit.namespaceUri());
            writeInt32(u"UnitId"_s, unit.unitId());
            writeLocalizedText(u"DisplayName"_s, unit.displayName());
            writeLocalizedText(u"Description"_s, unit.description());
        });
        break;
    case UaExtensionObject::EnumValueType:
        writeInside(u"EnumValueType"_s, [this, value = object.enumValue()] {
            writeInt64(u"Value"_s, value.value());
            writeLocalizedText(u"DisplayName"_s, value.displayName());
            writeLocalizedText(u"Description"_s, value.description());
        });
        break;
    case UaExtensionObject::OptionSet: {
        // Kept in a variable because writeEncodeable() takes a pointer, which must stay valid
        // while the fields are written.
        const UaOptionSet optionSet = object.optionSet();
        writeEncodeable(u"OptionSet"_s, &optionSet);
        break;
    }
    case UaExtensionObject::GenericValue:
        // The value may belong to any model, so writeStructure() picks the name and the namespace
        // from its data type.
        writeStructure(object.genericeValue());
        break;
    case UaExtensionObject::Union:
        writeStructure(object.genericUnion());
        break;
    case UaExtensionObject::XmlBody:
        XmlText::appendCopy(m_currentNode,
                            XmlBodyNamespaces::translated(object.xml(), [this](quint16 index) {
                                // Indexes the program knows are mapped to those of the file. With
                                // three namespaces, 2 is mapped, while 3 has no counterpart and
                                // gives no value.
                                return index < UaNodeId::namespaceNumber()
                                    ? std::optional(m_namespaces.fileIndex(index))
                                    : std::nullopt;
                            }));
        break;
    case UaExtensionObject::BinaryBody: // see XmlValueWriter::valueOf()
    case UaExtensionObject::NoContent:
        break;
    }
}

// --- Arrays ---

void XmlEncoder::writeBooleanArray(const QString &name, const QList<bool> &values)
{
    // For this and the arrays like it, the items are named after the built-in OPC UA type, not
    // after the field.
    writeItems<&XmlEncoder::writeBoolean>(name, u"Boolean"_s, values);
}

void XmlEncoder::writeInt8Array(const QString &name, const QList<qint8> &values)
{
    // OPC UA calls the signed 8-bit type "SByte"; "Byte" is the unsigned one, see
    // writeUInt8Array().
    writeItems<&XmlEncoder::writeInt8>(name, u"SByte"_s, values);
}

void XmlEncoder::writeInt16Array(const QString &name, const QList<qint16> &values)
{
    writeItems<&XmlEncoder::writeInt16>(name, u"Int16"_s, values);
}

void XmlEncoder::writeInt32Array(const QString &name, const QList<int> &values)
{
    writeItems<&XmlEncoder::writeInt32>(name, u"Int32"_s, values);
}

void XmlEncoder::writeEnumeratedArray(const QString &name, const QList<int> &values,
                                      const UaNodeId &dataTypeId)
{
    // Looked up once for the whole array and not for each value.
    const DaEnumeration *enumeration = enumerationOf(dataTypeId);
    if (!enumeration) {
        // Without a certain enumeration the items are plain "Int32" elements in the types
        // namespace.
        writeInt32Array(name, values);
        return;
    }
    writeInside(name, [&] {
        // The items are named after the enumeration and stand in the namespace of its model, so
        // writeItems() does not fit here. If 2 is "Running" and 7 has no name, the values 2 and 7
        // give the texts "Running_2" and "7".
        writeInNamespace(NamespaceGlobals::typesNamespace(dataTypeId.namespaceIndex()), [&] {
            for (const int value : values)
                writeText(enumeration->elementName(), enumerationText(value, enumeration));
        });
    });
}

void XmlEncoder::writeInt64Array(const QString &name, const QList<qint64> &values)
{
    writeItems<&XmlEncoder::writeInt64>(name, u"Int64"_s, values);
}

void XmlEncoder::writeUInt8Array(const QString &name, const QList<quint8> &values)
{
    writeItems<&XmlEncoder::writeUInt8>(name, u"Byte"_s, values);
}

void XmlEncoder::writeUInt16Array(const QString &name, const QList<quint16> &values)
{
    writeItems<&XmlEncoder::writeUInt16>(name, u"UInt16"_s, values);
}

void XmlEncoder::writeUInt32Array(const QString &name, const QList<quint32> &values)
{
    // The items are called "UInt32", so the test for masks in writeUInt32() does not drop them.
    writeItems<&XmlEncoder::writeUInt32>(name, u"UInt32"_s, values);
}

void XmlEncoder::writeUInt64Array(const QString &name, const QList<quint64> &values)
{
    writeItems<&XmlEncoder::writeUInt64>(name, u"UInt64"_s, values);
}

void XmlEncoder::writeDoubleArray(const QString &name, const QList<double> &values)
{
    writeItems<&XmlEncoder::writeDouble>(name, u"Double"_s, values);
}

void XmlEncoder::writeFloatArray(const QString &name, const QList<float> &values)
{
    writeItems<&XmlEncoder::writeFloat>(name, u"Float"_s, values);
}

void XmlEncoder::writeStringArray(const QString &name, const QStringList &values)
{
    writeItems<&XmlEncoder::writeString>(name, u"String"_s, values);
}

void XmlEncoder::writeByteStringArray(const QString &name, const QList<QByteArray> &values)
{
    writeItems<&XmlEncoder::writeByteString>(name, u"ByteString"_s, values);
}

void XmlEncoder::writeGuidArray(const QString &name, const QList<QUuid> &values)
{
    // Each item pushes the types namespace again for its content. As it is already in force, no
    // further xmlns is written.
    writeItems<&XmlEncoder::writeGuid>(name, u"Guid"_s, values);
}

void XmlEncoder::writeNodeIdArray(const QString &name, const QList<UaNodeId> &values)
{
    writeItems<&XmlEncoder::writeNodeId>(name, u"NodeId"_s, values);
}

void XmlEncoder::writeQualifiedNameArray(const QString &name, const QList<UaQualifiedName> &values)
{
    writeItems<&XmlEncoder::writeQualifiedName>(name, u"QualifiedName"_s, values);
}

void XmlEncoder::writeLocalizedTextArray(const QString &name, const QList<UaLocalizedText> &values)
{
    writeItems<&XmlEncoder::writeLocalizedText>(name, u"LocalizedText"_s, values);
}

void XmlEncoder::writeDateTimeArray(const QString &name, const QList<QDateTime> &values)
{
    writeItems<&XmlEncoder::writeDateTime>(name, u"DateTime"_s, values);
}

void XmlEncoder::writeStatusCodeArray(const QString &name, const QList<UaStatusCode> &values)
{
    writeItems<&XmlEncoder::writeStatusCode>(name, u"StatusCode"_s, values);
}

void XmlEncoder::writeExtensionObjectArray(const QString &name,
                                           const QList<UaExtensionObject> &values)
{
    // Each item has its own type id, so one array can hold values of different types.
    writeItems<&XmlEncoder::writeExtensionObject>(name, u"ExtensionObject"_s, values);
}

void XmlEncoder::writeGenericValueArray(const QString &name, const QList<UaGenericValue> &values)
{
    writeInside(name, [&] {
        for (const UaGenericValue &value : values) {
            // Decided for each value, so wrapped and plain items can stand in one array. The
            // wrapped ones need no push, as needsTypeId() is true just inside the types namespace.
            if (needsTypeId(value))
                writeExtensionObject(u"ExtensionObject"_s, toExtensionObject(value));
            else
                writeStructure(value);
        }
    });
}

void XmlEncoder::writeUnionArray(const QString &name, const QList<UaUnion> &values)
{
    // No common item name is given: writeStructure() names each item after its own type and sets
    // the namespace of that type's model.
    writeInside(name, [&] {
        for (const UaUnion &value : values)
            writeStructure(value);
    });
}
