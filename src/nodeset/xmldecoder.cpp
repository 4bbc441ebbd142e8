/*
 * Turns the child elements of an XML element into typed values. The read methods look up a child
 * of the current element by field name, and their result tells whether it is there, not whether
 * its text was right. Single values mostly go through readField() and lists through readItems(),
 * while structures go through decodeFrom(), which makes the nested element the current one while
 * the object calls back into the decoder. Lookups find nothing until an XML namespace is pushed.
 * NodeIds, qualified names and extension objects are read with the namespace list, which therefore
 * has to be set first.
 */
#include "xmldecoder.h"

#include "core/daabstractencoding.h"
#include "core/iencodeable.h"
#include "core/namespaceglobals.h"
#include "core/textforms.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/ualocalizedtext.h"
#include "core/uaqualifiedname.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/xmltext.h"
#include "nodes/complexdatautils.h"
#include "nodeset/xmlforms.h"
#include "nodeset/xmlstructurereader.h"

using namespace Qt::StringLiterals;

namespace {

/// A document that was parsed without namespaces has no local names; its elements count in any.
bool isNamed(const QDomElement &element, const QString &name, const QStringList &namespaces)
{
    if (element.localName().isEmpty())
        return XmlText::localName(element) == name;
    // Both name and namespace must match here, so an element of another namespace that merely has
    // the same name is not taken.
    return element.localName() == name && namespaces.contains(element.namespaceURI());
}

/// Without a namespace, in any.
QDomElement childIn(const QDomNode &parent, const QString &name, const QString &xmlNamespace)
{
    for (QDomElement child = parent.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement()) {
        // The first match in document order wins; later elements with the same name are ignored.
        if (xmlNamespace.isEmpty() ? XmlText::localName(child) == name
                                   : isNamed(child, name, { xmlNamespace }))
            return child;
    }
    return {};
}

// Only direct children count, whatever their names. findChild() takes one such child as the sign
// that the fields were written in the expected namespace.
bool hasChildIn(const QDomNode &parent, const QString &xmlNamespace)
{
    for (QDomElement child = parent.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement()) {
        if (child.namespaceURI() == xmlNamespace)
            return true;
    }
    return false;
}

// --- The text of an element as a value. Numbers are read with 16 or 64 bits, then cut. ---

/// No schema checks the values of a model's own structures, so a wrong text can come this far.
void noteWrongText(const QDomElement &element, bool isRead)
{
    if (isRead)
        return;
    // An empty text makes the first argument below false. That also covers the null element which
    // readEnumerated() passes when its field is missing.
    const QString text = element.text().trimmed();
    // Both texts go into one arg() call, which fills the places at once, so a "%2" inside the
    // file's text stays as it is.
    Trace::writeLine(
        !text.isEmpty(),
        u"\"%1\" is no value for %2, and is not read."_s.arg(text, XmlText::localName(element)),
        Trace::Error);
}

// Any text but "true", "1", "false" and "0" gives false.
bool toBoolean(const QDomElement &element)
{
    const QString text = element.text().trimmed().toLower(); // some programs write "True"
    const bool isTrue = text == "true"_L1 || text == "1"_L1;
    noteWrongText(element, isTrue || text == "false"_L1 || text == "0"_L1);
    return isTrue;
}

// A qint8 goes through toShort(): "200" is read as 200 and cut to -56, while "40000" fails and
// gives 0. An int goes through toLongLong(), so "4294967295" becomes -1. Only a text that fails to
// parse is noted, not a number that was cut.
template <typename T>
T toSigned(const QDomElement &element)
{
    bool isRead = false;
    const QString text = element.text();
    const T value = sizeof(T) <= 2 ? T(text.toShort(&isRead)) : T(text.toLongLong(&isRead));
    noteWrongText(element, isRead);
    return value;
}

// A negative number fails here, so "-1" gives 0. For a quint8, "300" fits in 16 bits and is cut to
// 44; for a quint32, "4294967296" is cut to 0.
template <typename T>
T toUnsigned(const QDomElement &element)
{
    bool isRead = false;
    const QString text = element.text();
    const T value = sizeof(T) <= 2 ? T(text.toUShort(&isRead)) : T(text.toULongLong(&isRead));
    noteWrongText(element, isRead);
    return value;
}

// A float is read as a double and narrowed at the end, so both types accept the same texts.
template <typename T>
T toFloating(const QDomElement &element)
{
    bool isRead = false;
    const double value = XmlForms::toNumber(element.text(), &isRead);
    noteWrongText(element, isRead);
    return T(value);
}

QString toText(const QDomElement &element)
{
    return element.text();
}

QByteArray toBytes(const QDomElement &element)
{
    return XmlForms::toByteString(element.text());
}

QDateTime toDateTime(const QDomElement &element)
{
    const QDateTime time = QDateTime::fromString(element.text().trimmed(), Qt::ISODateWithMs);
    noteWrongText(element, time.isValid());
    // A time with an offset is turned into UTC: 12:00:00+02:00 becomes 10:00:00 UTC. A time
    // without an offset stays local time, which is how Qt reads it.
    return time.timeSpec() == Qt::OffsetFromUTC ? time.toUTC() : time;
}

// The text of a Guid and the number of a status code have an element of their own inside this one.
// Some programs leave it out.

QUuid toGuid(const QDomElement &element)
{
    // QDomElement::text() joins the texts of all descendants, so the value is found whether it
    // stands in an inner element or directly in this one. toStatusCode() relies on the same.
    return TextForms::toGuid(element.text().trimmed());
}

UaStatusCode toStatusCode(const QDomElement &element)
{
    return UaStatusCode(toUnsigned<quint32>(element));
}

/// The number of "Running_2" or "2"; other texts leave the value as it is.
bool readEnumeration(const QString &text, int &value)
{
    bool isNumber = false;
    // section() takes what follows the last underscore: "Low_Speed_3" gives "3", and a text
    // without an underscore is taken whole. "Running" is no number, so value is not touched.
    const qint64 number = text.trimmed().section(u'_', -1).toLongLong(&isNumber);
    if (isNumber)
        value = int(number);
    return isNumber;
}

} // namespace

QDomElement XmlDecoder::findChild(const QString &name) const
{
    // last() below must not be called on an empty list.
    if (m_lstXmlNamespaces.isEmpty())
        return {};
    const QString elementName = XmlText::toElementName(name);
    const QString xmlNamespace = m_lstXmlNamespaces.last();
    const QDomElement child = childIn(m_node, elementName, xmlNamespace);
    // Other namespaces are tried only when no child at all is in the expected one. If A and B are
    // in the expected namespace and C is in another, a lookup of C finds nothing: the writer did
    // use the namespace, so C is not taken for the field.
    return child.isNull() && m_bOtherNamespaces && !hasChildIn(m_node, xmlNamespace)
        ? childIn(m_node, elementName, {})
        : child;
}

// A missing element leaves value as the caller set it. An element with a wrong text still
// overwrites it with what the converter returns, such as 0 for a number.
template <typename T, typename Convert>
bool XmlDecoder::readField(const QString &name, T &value, Convert convert) const
{
    const QDomElement element = findChild(name);
    if (element.isNull())
        return false;
    value = convert(element);
    return true;
}

// Items are appended, so entries already in values stay. Children with other names are passed
// over. A list element without items still returns true, which tells an empty list from a missing
// one.
template <typename T, typename Convert>
bool XmlDecoder::readItems(const QString &name, const QString &itemName, QList<T> &values,
                           Convert convert) const
{
    const QDomElement list = findChild(name);
    // Some programs write the items in the namespace of the list.
    const QStringList namespaces{ NamespaceGlobals::Schema_OPC_UA_Types, list.namespaceURI() };
    for (QDomElement item = list.firstChildElement(); !item.isNull();
         item = item.nextSiblingElement()) {
        if (isNamed(item, itemName, namespaces))
            values.append(convert(item));
    }
    return !list.isNull();
}

template <typename T>
void XmlDecoder::decodeFrom(const QDomElement &element, T &object)
{
    // findChild() searches in m_node, so the object's own reads need its element there. The old
    // node is put back afterwards, or the next fields of the outer structure would be searched
    // inside the nested one. Each call keeps the old node in its own local variable, so structures
    // can nest.
    const QDomNode parent = m_node;
    m_node = element;
    object.decode(this);
    m_node = parent;
}

UaNodeId XmlDecoder::toNodeId(const QDomElement &element) const
{
    // The indexes in the text are those of the file; the list lets the reader turn them into
    // loaded ones.
    return XmlStructureReader(m_lstNamespaces).nodeId(element);
}

UaQualifiedName XmlDecoder::toQualifiedName(const QDomElement &element) const
{
    return XmlStructureReader(m_lstNamespaces).qualifiedName(element);
}

UaExtensionObject XmlDecoder::toExtensionObject(const QDomElement &element) const
{
    return XmlStructureReader(m_lstNamespaces).extensionObject(element);
}

bool XmlDecoder::readVariant(const QString &name, QVariant & /*value*/)
{
    return !findChild(name).isNull();
}

bool XmlDecoder::readBoolean(const QString &name, bool &value)
{
    return readField(name, value, toBoolean);
}

bool XmlDecoder::readInt8(const QString &name, qint8 &value)
{
    return readField(name, value, toSigned<qint8>);
}

bool XmlDecoder::readInt16(const QString &name, qint16 &value)
{
    return readField(name, value, toSigned<qint16>);
}

bool XmlDecoder::readInt32(const QString &name, int &value)
{
    return readField(name, value, toSigned<int>);
}

bool XmlDecoder::readEnumerated(const QString &name, int &value, const UaNodeId & /*dataTypeId*/)
{
    const QDomElement element = findChild(name);
    // Unlike in readInt32(), a wrong text leaves value unchanged, because readEnumeration() writes
    // it only when it finds a number.
    noteWrongText(element, readEnumeration(element.text(), value));
    return !element.isNull();
}

bool XmlDecoder::readInt64(const QString &name, qint64 &value)
{
    return readField(name, value, toSigned<qint64>);
}

bool XmlDecoder::readUInt8(const QString &name, quint8 &value)
{
    return readField(name, value, toUnsigned<quint8>);
}

bool XmlDecoder::readUInt16(const QString &name, quint16 &value)
{
    return readField(name, value, toUnsigned<quint16>);
}

bool XmlDecoder::readUInt32(const QString &name, quint32 &value)
{
    return readField(name, value, toUnsigned<quint32>);
}

bool XmlDecoder::readUInt64(const QString &name, quint64 &value)
{
    return readField(name, value, toUnsigned<quint64>);
}

bool XmlDecoder::readDouble(const QString &name, double &value)
{
    return readField(name, value, toFloating<double>);
}

bool XmlDecoder::readFloat(const QString &name, float &value)
{
    return readField(name, value, toFloating<float>);
}

bool XmlDecoder::readString(const QString &name, QString &value)
{
    return readField(name, value, toText);
}

bool XmlDecoder::readByteString(const QString &name, QByteArray &value)
{
    return readField(name, value, toBytes);
}

bool XmlDecoder::readGuid(const QString &name, QUuid &value)
{
    return readField(name, value, toGuid);
}

bool XmlDecoder::readNodeId(const QString &name, UaNodeId &value)
{
    // The converter is used only during this call and not kept, so binding this is enough.
    return readField(name, value, std::bind_front(&XmlDecoder::toNodeId, this));
}

bool XmlDecoder::readQualifiedName(const QString &name, UaQualifiedName &value)
{
    return readField(name, value, std::bind_front(&XmlDecoder::toQualifiedName, this));
}

bool XmlDecoder::readLocalizedText(const QString &name, UaLocalizedText &value)
{
    // No namespace list is needed for a localized text, so the static function is passed without
    // an object.
    return readField(name, value, XmlStructureReader::localizedText);
}

bool XmlDecoder::readDateTime(const QString &name, QDateTime &value)
{
    return readField(name, value, toDateTime);
}

bool XmlDecoder::readStatusCode(const QString &name, UaStatusCode &value)
{
    return readField(name, value, toStatusCode);
}

bool XmlDecoder::readExtensionObject(const QString &name, UaExtensionObject &value)
{
    return readField(name, value, std::bind_front(&XmlDecoder::toExtensionObject, this));
}

bool XmlDecoder::readGenericValue(const QString &name, UaGenericValue &value)
{
    const QDomElement element = findChild(name);
    // A missing field resets the value instead of keeping old content. The data type id is carried
    // over, as the new value would not know it otherwise.
    if (element.isNull())
        value = UaGenericValue(value.dataTypeId());
    else
        decodeFrom(element, value);
    return !element.isNull();
}

bool XmlDecoder::readUnion(const QString &name, UaUnion &value)
{
    const QDomElement element = findChild(name);
    // A missing element leaves the union as it was, unlike in readGenericValue().
    if (!element.isNull())
        decodeFrom(element, value);
    return !element.isNull();
}

// The object is dereferenced when the element is there, so it must not be null.
bool XmlDecoder::readEncodeable(const QString &name, IEncodeable *object)
{
    const QDomElement element = findChild(name);
    if (!element.isNull())
        decodeFrom(element, *object);
    return !element.isNull();
}

bool XmlDecoder::readDomNode(const QString &name, QDomNode &value)
{
    const QDomElement element = findChild(name);
    if (!element.isNull())
        value.appendChild(element.cloneNode(true));
    return !element.isNull();
}

bool XmlDecoder::readBooleanArray(const QString &name, QList<bool> &values)
{
    return readItems(name, u"Boolean"_s, values, toBoolean);
}

// Item elements carry the OPC UA name of the type, not the C++ one: "SByte" for qint8, and "Byte"
// for quint8.
bool XmlDecoder::readInt8Array(const QString &name, QList<qint8> &values)
{
    return readItems(name, u"SByte"_s, values, toSigned<qint8>);
}

bool XmlDecoder::readInt16Array(const QString &name, QList<qint16> &values)
{
    return readItems(name, u"Int16"_s, values, toSigned<qint16>);
}

bool XmlDecoder::readInt32Array(const QString &name, QList<int> &values)
{
    return readItems(name, u"Int32"_s, values, toSigned<int>);
}

bool XmlDecoder::readEnumeratedArray(const QString &name, QList<int> &values,
                                     const UaNodeId &dataTypeId)
{
    const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(dataTypeId);
    // Items are named after the enumeration. Without a definition that name is unknown, and only
    // Int32 items are found.
    const QString typeName
        = definition ? XmlText::toElementName(definition->elementName()) : u"Int32"_s;
    const quint16 index = dataTypeId.namespaceIndex();
    const QDomElement list = findChild(name);
    // Older files have the items in the model's own namespace.
    const QStringList namespaces{ NamespaceGlobals::Schema_OPC_UA_Types,
                                  NamespaceGlobals::typesNamespace(index),
                                  UaNodeId::namespaceUri(index), list.namespaceURI() };
    for (QDomElement item = list.firstChildElement(); !item.isNull();
         item = item.nextSiblingElement()) {
        int value = 0;
        // Int32 items count even when the enumeration's own name is known. "Running_2" adds 2; an
        // item that does not end in a number adds nothing, so values can get fewer entries than
        // the list has items.
        if ((isNamed(item, typeName, namespaces) || isNamed(item, u"Int32"_s, namespaces))
            && readEnumeration(item.text(), value))
            values.append(value);
    }
    return !list.isNull();
}

bool XmlDecoder::readInt64Array(const QString &name, QList<qint64> &values)
{
    return readItems(name, u"Int64"_s, values, toSigned<qint64>);
}

bool XmlDecoder::readUInt8Array(const QString &name, QList<quint8> &values)
{
    return readItems(name, u"Byte"_s, values, toUnsigned<quint8>);
}

bool XmlDecoder::readUInt16Array(const QString &name, QList<quint16> &values)
{
    return readItems(name, u"UInt16"_s, values, toUnsigned<quint16>);
}

bool XmlDecoder::readUInt32Array(const QString &name, QList<quint32> &values)
{
    return readItems(name, u"UInt32"_s, values, toUnsigned<quint32>);
}

bool XmlDecoder::readUInt64Array(const QString &name, QList<quint64> &values)
{
    return readItems(name, u"UInt64"_s, values, toUnsigned<quint64>);
}

bool XmlDecoder::readDoubleArray(const QString &name, QList<double> &values)
{
    return readItems(name, u"Double"_s, values, toFloating<double>);
}

bool XmlDecoder::readFloatArray(const QString &name, QList<float> &values)
{
    return readItems(name, u"Float"_s, values, toFloating<float>);
}

bool XmlDecoder::readStringArray(const QString &name, QStringList &values)
{
    return readItems(name, u"String"_s, values, toText);
}

bool XmlDecoder::readByteStringArray(const QString &name, QList<QByteArray> &values)
{
    return readItems(name, u"ByteString"_s, values, toBytes);
}

bool XmlDecoder::readGuidArray(const QString &name, QList<QUuid> &values)
{
    return readItems(name, u"Guid"_s, values, toGuid);
}

bool XmlDecoder::readNodeIdArray(const QString &name, QList<UaNodeId> &values)
{
    return readItems(name, u"NodeId"_s, values, std::bind_front(&XmlDecoder::toNodeId, this));
}

bool XmlDecoder::readQualifiedNameArray(const QString &name, QList<UaQualifiedName> &values)
{
    return readItems(name, u"QualifiedName"_s, values,
                     std::bind_front(&XmlDecoder::toQualifiedName, this));
}

bool XmlDecoder::readLocalizedTextArray(const QString &name, QList<UaLocalizedText> &values)
{
    return readItems(name, u"LocalizedText"_s, values, XmlStructureReader::localizedText);
}

bool XmlDecoder::readDateTimeArray(const QString &name, QList<QDateTime> &values)
{
    return readItems(name, u"DateTime"_s, values, toDateTime);
}

bool XmlDecoder::readStatusCodeArray(const QString &name, QList<UaStatusCode> &values)
{
    return readItems(name, u"StatusCode"_s, values, toStatusCode);
}

bool XmlDecoder::readExtensionObjectArray(const QString &name, QList<UaExtensionObject> &values)
{
    return readItems(name, u"ExtensionObject"_s, values,
                     std::bind_front(&XmlDecoder::toExtensionObject, this));
}

// Shared by generic values and unions; T must offer setDataType() and decode().
template <typename T>
bool XmlDecoder::readStructures(const QString &name, QList<T> &values, const UaNodeId &dataTypeId)
{
    const QDomElement list = findChild(name);
    const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(dataTypeId);
    // Without a definition the name of the items is unknown, so none is read, but a list that is
    // there still gives true.
    if (!definition)
        return !list.isNull();
    QStringList itemNames{ XmlText::toElementName(definition->elementName()) };
    if (definition->type() == DaAbstractEncoding::Enumeration)
        itemNames.append(u"OptionSet"_s); // as older files name them
    for (QDomElement item = list.firstChildElement(); !item.isNull();
         item = item.nextSiblingElement()) {
        // Only the local name is compared here; unlike in readItems(), items of every namespace
        // are taken.
        if (!itemNames.contains(XmlText::localName(item)))
            continue;
        // Each item starts from a fresh value, so a field that is missing in one item cannot keep
        // the content of the item before.
        T value;
        // The type has to be set before decodeFrom(), so that decode() runs on a value that
        // already has it.
        value.setDataType(dataTypeId);
        decodeFrom(item, value);
        values.append(value);
    }
    return !list.isNull();
}

bool XmlDecoder::readGenericValueArray(const QString &name, QList<UaGenericValue> &values,
                                       const UaNodeId &dataTypeId)
{
    return readStructures(name, values, dataTypeId);
}

bool XmlDecoder::readUnionArray(const QString &name, QList<UaUnion> &values,
                                const UaNodeId &dataTypeId)
{
    return readStructures(name, values, dataTypeId);
}

bool XmlDecoder::readEncodeableArray(const QString &name, const QList<IEncodeable *> & /*objects*/)
{
    return !findChild(name).isNull();
}

bool XmlDecoder::readDomNodes(const QString &name, QList<QDomNode> &values)
{
    const QDomElement element = findChild(name);
    // Every child node is taken, not only elements, so text nodes and comments are included. A
    // missing element has no first child, and the loop does not run.
    for (QDomNode child = element.firstChild(); !child.isNull(); child = child.nextSibling())
        values.append(XmlText::independentCopy(child));
    // The copy keeps the value apart from the tree that is being read, so later changes to one do
    // not show in the other.
    return !element.isNull();
}
