/*
 * Prepares and writes the values of nodes for NodeSet files. valueOf fetches the value of a node
 * and decides whether it can be written, and write then puts it into the encoder as a single
 * element, either scalar or list. The element names are the keys of the table in XmlValueReader,
 * so a value can be read back under the name it was written with. A type without a case produces
 * no element.
 */
#include "xmlvaluewriter.h"

#include "core/changevalues.h"
#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "core/uaextensionobject.h"
#include "core/ualocalizedtext.h"
#include "core/uaqualifiedname.h"
#include "core/uastatuscode.h"
#include "core/uavalue.h"
#include "nodes/zuvidenode.h"
#include "nodeset/xmlencoder.h"

using namespace Qt::StringLiterals;

// Checks the extension objects inside the value before it is written. One binary body makes the
// result a Null value, even if other objects in the same array could be written. An XML body that
// can't be decoded is logged, but the value is still returned.
UaValue XmlValueWriter::valueOf(const ZuVideNode *node)
{
    UaValue value = node->value();
    bool isBinary = false;
    bool fits = true;
    // The walk serves to inspect the objects. Both flags gather over all of them, so a later
    // object that fits can't hide an earlier one that does not.
    changeExtensionObjects(value, [&](const UaExtensionObject &object) {
        isBinary |= object.type() == UaExtensionObject::BinaryBody;
        // Decoding is tried on a copy, so the object that will be written keeps its XML body.
        // Objects with other kinds of body pass without a decoding attempt.
        fits &= object.type() != UaExtensionObject::XmlBody || UaExtensionObject(object).decode({});
        return false;
    });
    // If both problems occur, the binary body decides the message, in line with the result below.
    if (isBinary || !fits) {
        const QString effect = isBinary ? u"left out"_s : u"written as it was read"_s;
        Trace::writeLine(u"The value of %1 (%2) is %3: it does not fit its data type"_s.arg(
                             node->browseName().name(), node->nodeId().toString(), effect),
                         Trace::Error);
    }
    return isBinary ? UaValue() : value;
}

// The namespace is pushed for the value element and popped after it. The two calls must stay
// paired, or what the encoder writes next would fall into the namespace of the OPC UA types.
void XmlValueWriter::write(const UaValue &value, XmlEncoder &encoder)
{
    encoder.pushNamespace(NamespaceGlobals::Schema_OPC_UA_Types);
    // Whatever is not a scalar takes the path for lists.
    if (value.arrayType() == UaValue::Scalar)
        writeScalar(value, encoder);
    else
        writeArray(value, encoder);
    encoder.popNamespace();
}

// The element name tells the reader which type to restore, so it must be the OPC UA name even
// where the encoder method is named by width.
void XmlValueWriter::writeScalar(const UaValue &value, XmlEncoder &encoder)
{
    switch (value.type()) {
    case UaValue::Boolean:
        encoder.writeBoolean(u"Boolean"_s, value.boolean());
        break;
    case UaValue::ByteString:
        encoder.writeByteString(u"ByteString"_s, value.getByteString());
        break;
    case UaValue::DateTime:
        encoder.writeDateTime(u"DateTime"_s, value.dateTime());
        break;
    case UaValue::Double:
        encoder.writeDouble(u"Double"_s, value.getDouble());
        break;
    case UaValue::Float:
        encoder.writeFloat(u"Float"_s, value.getFloat());
        break;
    case UaValue::Guid:
        encoder.writeGuid(u"Guid"_s, value.guid());
        break;
    // SByte is the signed type and Byte the unsigned one. Exchanging the two would turn 200 into
    // -56.
    case UaValue::SByte:
        encoder.writeInt8(u"SByte"_s, value.getInt8());
        break;
    case UaValue::Int16:
        encoder.writeInt16(u"Int16"_s, value.getInt16());
        break;
    // OPC UA encodes enumerations as Int32, and XmlValueReader has no entry for another name. An
    // enumeration value 3 is therefore written as an Int32 element and read back as Int32.
    case UaValue::Int32:
    case UaValue::Enumeration:
        encoder.writeInt32(u"Int32"_s, value.getInt32());
        break;
    case UaValue::Int64:
        encoder.writeInt64(u"Int64"_s, value.getInt64());
        break;
    case UaValue::ExtensionObject:
        encoder.writeExtensionObject(u"ExtensionObject"_s, value.extensionObject());
        break;
    case UaValue::LocalizedText:
        encoder.writeLocalizedText(u"LocalizedText"_s, value.localizedText());
        break;
    case UaValue::NodeId:
        encoder.writeNodeId(u"NodeId"_s, value.nodeId());
        break;
    case UaValue::QualifiedName:
        encoder.writeQualifiedName(u"QualifiedName"_s, value.qualifiedName());
        break;
    case UaValue::StatusCode:
        encoder.writeStatusCode(u"StatusCode"_s, value.statusCode());
        break;
    case UaValue::String:
        encoder.writeString(u"String"_s, value.getString());
        break;
    case UaValue::Byte:
        encoder.writeUInt8(u"Byte"_s, value.getUInt8());
        break;
    case UaValue::UInt16:
        encoder.writeUInt16(u"UInt16"_s, value.getUInt16());
        break;
    case UaValue::UInt32:
        encoder.writeUInt32(u"UInt32"_s, value.getUInt32());
        break;
    case UaValue::UInt64:
        encoder.writeUInt64(u"UInt64"_s, value.getUInt64());
        break;
    // A value of another type, such as the Null value from valueOf, leaves nothing between the
    // push and the pop in write.
    default:
        break;
    }
}

// Follows the cases of writeScalar, with "ListOf" in front of the scalar name. The names must
// equal the keys in XmlValueReader to the letter, as a name that is not found there is logged and
// its content is not read.
void XmlValueWriter::writeArray(const UaValue &value, XmlEncoder &encoder)
{
    switch (value.type()) {
    case UaValue::Boolean:
        encoder.writeBooleanArray(u"ListOfBoolean"_s, value.listOfBoolean());
        break;
    case UaValue::ByteString:
        encoder.writeByteStringArray(u"ListOfByteString"_s, value.listOfByteString());
        break;
    case UaValue::DateTime:
        encoder.writeDateTimeArray(u"ListOfDateTime"_s, value.listOfDateTime());
        break;
    case UaValue::Double:
        encoder.writeDoubleArray(u"ListOfDouble"_s, value.listOfDouble());
        break;
    case UaValue::Float:
        encoder.writeFloatArray(u"ListOfFloat"_s, value.listOfFloat());
        break;
    case UaValue::Guid:
        encoder.writeGuidArray(u"ListOfGuid"_s, value.listOfGuids());
        break;
    case UaValue::SByte:
        encoder.writeInt8Array(u"ListOfSByte"_s, value.listOfSByte());
        break;
    case UaValue::Int16:
        encoder.writeInt16Array(u"ListOfInt16"_s, value.listOfInt16());
        break;
    // As with scalars, a list of enumeration values becomes a list of Int32.
    case UaValue::Int32:
    case UaValue::Enumeration:
        encoder.writeInt32Array(u"ListOfInt32"_s, value.listOfInt32());
        break;
    case UaValue::Int64:
        encoder.writeInt64Array(u"ListOfInt64"_s, value.listOfInt64());
        break;
    case UaValue::ExtensionObject:
        encoder.writeExtensionObjectArray(u"ListOfExtensionObject"_s,
                                          value.listOfExtensionObjects());
        break;
    case UaValue::LocalizedText:
        encoder.writeLocalizedTextArray(u"ListOfLocalizedText"_s, value.listOfLocalizedTexts());
        break;
    case UaValue::NodeId:
        encoder.writeNodeIdArray(u"ListOfNodeId"_s, value.listOfNodeIds());
        break;
    case UaValue::QualifiedName:
        encoder.writeQualifiedNameArray(u"ListOfQualifiedName"_s, value.listOfQualifiedNames());
        break;
    case UaValue::StatusCode:
        encoder.writeStatusCodeArray(u"ListOfStatusCode"_s, value.listOfStatusCodes());
        break;
    case UaValue::String:
        encoder.writeStringArray(u"ListOfString"_s, value.listOfString());
        break;
    // A list of Byte has one element for each number, while a ByteString holds all its bytes in
    // one scalar. The two types must keep separate cases, or the value would come back with
    // another type.
    case UaValue::Byte:
        encoder.writeUInt8Array(u"ListOfByte"_s, value.listOfByte());
        break;
    case UaValue::UInt16:
        encoder.writeUInt16Array(u"ListOfUInt16"_s, value.listOfUInt16());
        break;
    case UaValue::UInt32:
        encoder.writeUInt32Array(u"ListOfUInt32"_s, value.listOfUInt32());
        break;
    case UaValue::UInt64:
        encoder.writeUInt64Array(u"ListOfUInt64"_s, value.listOfUInt64());
        break;
    // As in writeScalar, a type without a case writes nothing, not even an empty list element.
    default:
        break;
    }
}
