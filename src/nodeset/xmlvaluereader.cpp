/*
 * Reads the content of a "Value" element into a UaValue. A table leads from the element name to a
 * function that joins a decoder method with the matching setter, and read runs such a function for
 * each child whose name the table holds. The decoder carries the namespace map, so ids and names
 * inside the value come out with loaded indexes. A new type needs an entry in the table here and a
 * case in XmlValueWriter, under the same element name.
 */
#include "xmlvaluereader.h"

#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uaqualifiedname.h"
#include "core/uastatuscode.h"
#include "core/uavalue.h"
#include "nodeset/xmldecoder.h"

#include <QDomElement>
#include <QHash>

#include <functional>

using namespace Qt::StringLiterals;

namespace {

/// Reads the field with the name into the value.
using Read = std::function<void(XmlDecoder &, const QString &, UaValue &)>;

// Builds a table entry from a decoder method and a setter. T comes from the reference parameter of
// the decoder method; the setter has a parameter type of its own, so it may take the content by
// value or by reference.
template <typename T, typename Argument>
Read reader(bool (AbstractDecoder::*read)(const QString &, T &), void (UaValue::*store)(Argument))
{
    return [=](XmlDecoder &decoder, const QString &name, UaValue &value) {
        // The braces give numbers the value 0. The result of the decoder method is not tested, so
        // the setter receives this initial content if the decoder leaves it unchanged.
        T content{};
        (decoder.*read)(name, content);
        (value.*store)(content);
    };
}

/// By the names of the elements.
const QHash<QString, Read> &readers()
{
    using D = AbstractDecoder;
    using V = UaValue;
    // The table is built at the first call and shared afterwards. Both halves of an entry must
    // agree on scalar or list and on sign and width: SByte goes with Int8 and Byte with UInt8.
    // Enumerations have no entry, as XmlValueWriter writes them as Int32.
    static const QHash<QString, Read> readers = {
        { u"Boolean"_s, reader(&D::readBoolean, &V::setBool) },
        { u"SByte"_s, reader(&D::readInt8, &V::toInt8) },
        { u"Byte"_s, reader(&D::readUInt8, &V::toByte) },
        { u"Int16"_s, reader(&D::readInt16, &V::toInt16) },
        { u"UInt16"_s, reader(&D::readUInt16, &V::toUInt16) },
        { u"Int32"_s, reader(&D::readInt32, &V::toInt32) },
        { u"UInt32"_s, reader(&D::readUInt32, &V::toUInt32) },
        { u"Int64"_s, reader(&D::readInt64, &V::toInt64) },
        { u"UInt64"_s, reader(&D::readUInt64, &V::toUInt64) },
        { u"Float"_s, reader(&D::readFloat, &V::toFloat) },
        { u"Double"_s, reader(&D::readDouble, &V::toDouble) },
        { u"String"_s, reader(&D::readString, &V::setString) },
        { u"DateTime"_s, reader(&D::readDateTime, &V::toDateTime) },
        { u"Guid"_s, reader(&D::readGuid, &V::toGuid) },
        { u"ByteString"_s, reader(&D::readByteString, &V::setByteString) },
        { u"NodeId"_s, reader(&D::readNodeId, &V::toNodeId) },
        { u"StatusCode"_s, reader(&D::readStatusCode, &V::toStatusCode) },
        { u"QualifiedName"_s, reader(&D::readQualifiedName, &V::toQualifiedName) },
        { u"LocalizedText"_s, reader(&D::readLocalizedText, &V::toLocalizedText) },
        { u"ExtensionObject"_s, reader(&D::readExtensionObject, &V::toExtensionObject) },
        { u"ListOfBoolean"_s, reader(&D::readBooleanArray, &V::toListOfBoolean) },
        { u"ListOfSByte"_s, reader(&D::readInt8Array, &V::toListOfSByte) },
        { u"ListOfByte"_s, reader(&D::readUInt8Array, &V::toListOfByte) },
        { u"ListOfInt16"_s, reader(&D::readInt16Array, &V::toListOfInt16) },
        { u"ListOfUInt16"_s, reader(&D::readUInt16Array, &V::toListOfUInt16) },
        { u"ListOfInt32"_s, reader(&D::readInt32Array, &V::toListOfInt32) },
        { u"ListOfUInt32"_s, reader(&D::readUInt32Array, &V::toListOfUInt32) },
        { u"ListOfInt64"_s, reader(&D::readInt64Array, &V::toListOfInt64) },
        { u"ListOfUInt64"_s, reader(&D::readUInt64Array, &V::toListOfUInt64) },
        { u"ListOfFloat"_s, reader(&D::readFloatArray, &V::toListOfFloat) },
        { u"ListOfDouble"_s, reader(&D::readDoubleArray, &V::toListOfDouble) },
        { u"ListOfString"_s, reader(&D::readStringArray, &V::toListOfString) },
        { u"ListOfDateTime"_s, reader(&D::readDateTimeArray, &V::toListOfDateTime) },
        { u"ListOfGuid"_s, reader(&D::readGuidArray, &V::toListOfGuids) },
        { u"ListOfByteString"_s, reader(&D::readByteStringArray, &V::toListOfByteString) },
        { u"ListOfNodeId"_s, reader(&D::readNodeIdArray, &V::toListOfNodeIds) },
        { u"ListOfStatusCode"_s, reader(&D::readStatusCodeArray, &V::toListOfStatusCodes) },
        { u"ListOfQualifiedName"_s,
          reader(&D::readQualifiedNameArray, &V::toListOfQualifiedNames) },
        { u"ListOfLocalizedText"_s,
          reader(&D::readLocalizedTextArray, &V::toListOfLocalizedTexts) },
        { u"ListOfExtensionObject"_s,
          reader(&D::readExtensionObjectArray, &V::toListOfExtensionObjects) },
    };
    return readers;
}

} // namespace

UaValue XmlValueReader::read(const QDomElement &valueElement, const QList<quint16> &namespaceMap)
{
    UaValue value;
    XmlDecoder decoder(valueElement);
    // The map and the namespace must be set before the first read, since the decoder works with
    // them while it decodes. Nothing has to be popped, because the decoder lives no longer than
    // this call.
    decoder.setNamespaceList(namespaceMap);
    decoder.pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
    // All children are stored into the same value object in document order.
    for (QDomElement child = valueElement.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement()) {
        // Elements of other schemas are passed over without a line in the log, unlike unknown
        // names from the OPC UA types.
        if (child.namespaceURI() != NamespaceGlobals::Schema_OPC_UA_Types)
            continue;
        // The local name leaves out the prefix, so "uax:Int32" is looked up as "Int32".
        const QString name = child.localName();
        // An unknown name gives an empty function, which counts as false here. The decoder
        // receives the name and finds the field itself; the child element is not passed to it.
        if (const Read read = readers().value(name))
            read(decoder, name, value);
        else
            Trace::writeLine(u"Value %1 not supported"_s.arg(name), Trace::Info);
    }
    return value;
}
