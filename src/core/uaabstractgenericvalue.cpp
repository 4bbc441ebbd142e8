#include "uaabstractgenericvalue.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/dastructure.h"
#include "core/elementnames.h"
#include "core/structurefields.h"
#include "core/uaabstractgenericvalueprivate.h"
#include "core/uaextensionobject.h"
#include "core/uaqualifiedname.h"
#include "core/uastatuscode.h"
#include "core/uavalue.h"
#include "nodes/complexdatautils.h"

using namespace Qt::StringLiterals;

namespace {

void encodeScalar(const DaField *field, const QString &name, UaValue::ValueType type,
                  const UaValue &value, AbstractEncoder *encoder)
{
    switch (type) {
    case UaValue::Boolean:
        return encoder->writeBoolean(name, value.getBool());
    case UaValue::ByteString:
        return encoder->writeByteString(name, value.getByteString());
    case UaValue::DateTime:
        return encoder->writeDateTime(name, value.dateTime());
    case UaValue::Double:
        return encoder->writeDouble(name, value.getDouble());
    case UaValue::Float:
        return encoder->writeFloat(name, value.getFloat());
    case UaValue::Guid:
        return encoder->writeGuid(name, value.guid());
    case UaValue::SByte:
        return encoder->writeInt8(name, value.getInt8());
    case UaValue::Int16:
        return encoder->writeInt16(name, value.getInt16());
    case UaValue::Int32:
        return encoder->writeInt32(name, value.getInt32());
    case UaValue::Int64:
        return encoder->writeInt64(name, value.getInt64());
    case UaValue::ExtensionObject:
        return StructureFields::encode(field, name, value.extensionObject(), encoder);
    case UaValue::LocalizedText:
        return encoder->writeLocalizedText(name, value.localizedText());
    case UaValue::NodeId:
        return encoder->writeNodeId(name, value.nodeId());
    case UaValue::QualifiedName:
        return encoder->writeQualifiedName(name, value.qualifiedName());
    case UaValue::StatusCode:
        return encoder->writeStatusCode(name, value.statusCode());
    case UaValue::String:
        return encoder->writeString(name, value.getString());
    case UaValue::Byte:
        return encoder->writeUInt8(name, value.getUInt8());
    case UaValue::UInt16:
        return encoder->writeUInt16(name, value.getUInt16());
    case UaValue::UInt32:
        return encoder->writeUInt32(name, value.getUInt32());
    case UaValue::UInt64:
        return encoder->writeUInt64(name, value.getUInt64());
    case UaValue::Enumeration:
        return encoder->writeEnumerated(name, value.getInt32(), field->dataTypeId());
    default:
        return; // no values exist of the other types
    }
}

void encodeArray(const DaField *field, const QString &name, UaValue::ValueType type,
                 const UaValue &value, AbstractEncoder *encoder)
{
    switch (type) {
    case UaValue::Boolean:
        return encoder->writeBooleanArray(name, value.listOfBoolean());
    case UaValue::ByteString:
        return encoder->writeByteStringArray(name, value.listOfByteString());
    case UaValue::DateTime:
        return encoder->writeDateTimeArray(name, value.listOfDateTime());
    case UaValue::Double:
        return encoder->writeDoubleArray(name, value.listOfDouble());
    case UaValue::Float:
        return encoder->writeFloatArray(name, value.listOfFloat());
    case UaValue::Guid:
        return encoder->writeGuidArray(name, value.listOfGuids());
    case UaValue::SByte:
        return encoder->writeInt8Array(name, value.listOfSByte());
    case UaValue::Int16:
        return encoder->writeInt16Array(name, value.listOfInt16());
    case UaValue::Int32:
        return encoder->writeInt32Array(name, value.listOfInt32());
    case UaValue::Int64:
        return encoder->writeInt64Array(name, value.listOfInt64());
    case UaValue::ExtensionObject:
        return StructureFields::encodeArray(field, name, value.listOfExtensionObjects(), encoder);
    case UaValue::LocalizedText:
        return encoder->writeLocalizedTextArray(name, value.listOfLocalizedTexts());
    case UaValue::NodeId:
        return encoder->writeNodeIdArray(name, value.listOfNodeIds());
    case UaValue::QualifiedName:
        return encoder->writeQualifiedNameArray(name, value.listOfQualifiedNames());
    case UaValue::StatusCode:
        return encoder->writeStatusCodeArray(name, value.listOfStatusCodes());
    case UaValue::String:
        return encoder->writeStringArray(name, value.listOfString());
    case UaValue::Byte:
        return encoder->writeUInt8Array(name, value.listOfByte());
    case UaValue::UInt16:
        return encoder->writeUInt16Array(name, value.listOfUInt16());
    case UaValue::UInt32:
        return encoder->writeUInt32Array(name, value.listOfUInt32());
    case UaValue::UInt64:
        return encoder->writeUInt64Array(name, value.listOfUInt64());
    case UaValue::Enumeration:
        return encoder->writeEnumeratedArray(name, value.listOfInt32(), field->dataTypeId());
    default:
        return;
    }
}

/// Reads with one operation of the decoder; the Null value when it delivers nothing.
template <typename T>
UaValue read(AbstractDecoder *decoder, const QString &name,
             bool (AbstractDecoder::*operation)(const QString &, T &))
{
    T value{};
    return (decoder->*operation)(name, value) ? UaValue(value) : UaValue();
}

template <typename T>
UaValue read(AbstractDecoder *decoder, const QString &name,
             bool (AbstractDecoder::*operation)(const QString &, QList<T> &),
             void (UaValue::*store)(const QList<T> &))
{
    QList<T> values;
    UaValue value;
    if ((decoder->*operation)(name, values))
        (value.*store)(values);
    return value;
}

UaValue decodeScalar(const DaField *field, const QString &name, UaValue::ValueType type,
                     AbstractDecoder *decoder)
{
    switch (type) {
    case UaValue::Boolean:
        return read(decoder, name, &AbstractDecoder::readBoolean);
    case UaValue::ByteString:
        return read(decoder, name, &AbstractDecoder::readByteString);
    case UaValue::DateTime:
        return read(decoder, name, &AbstractDecoder::readDateTime);
    case UaValue::Double:
        return read(decoder, name, &AbstractDecoder::readDouble);
    case UaValue::Float:
        return read(decoder, name, &AbstractDecoder::readFloat);
    case UaValue::Guid:
        return read(decoder, name, &AbstractDecoder::readGuid);
    case UaValue::SByte:
        return read(decoder, name, &AbstractDecoder::readInt8);
    case UaValue::Int16:
        return read(decoder, name, &AbstractDecoder::readInt16);
    case UaValue::Int32:
        return read(decoder, name, &AbstractDecoder::readInt32);
    case UaValue::Int64:
        return read(decoder, name, &AbstractDecoder::readInt64);
    case UaValue::ExtensionObject:
        return StructureFields::decode(field, name, decoder);
    case UaValue::LocalizedText:
        return read(decoder, name, &AbstractDecoder::readLocalizedText);
    case UaValue::NodeId:
        return read(decoder, name, &AbstractDecoder::readNodeId);
    case UaValue::QualifiedName:
        return read(decoder, name, &AbstractDecoder::readQualifiedName);
    case UaValue::StatusCode:
        return read(decoder, name, &AbstractDecoder::readStatusCode);
    case UaValue::String:
        return read(decoder, name, &AbstractDecoder::readString);
    case UaValue::Byte:
        return read(decoder, name, &AbstractDecoder::readUInt8);
    case UaValue::UInt16:
        return read(decoder, name, &AbstractDecoder::readUInt16);
    case UaValue::UInt32:
        return read(decoder, name, &AbstractDecoder::readUInt32);
    case UaValue::UInt64:
        return read(decoder, name, &AbstractDecoder::readUInt64);
    case UaValue::Enumeration: {
        int number = 0;
        UaValue value;
        if (decoder->readEnumerated(name, number, field->dataTypeId()))
            value.toEnumeration(number);
        return value;
    }
    default:
        return UaValue();
    }
}

UaValue decodeArray(const DaField *field, const QString &name, UaValue::ValueType type,
                    AbstractDecoder *decoder)
{
    using Decoder = AbstractDecoder;
    switch (type) {
    case UaValue::Boolean:
        return read(decoder, name, &Decoder::readBooleanArray, &UaValue::toListOfBoolean);
    case UaValue::ByteString:
        return read(decoder, name, &Decoder::readByteStringArray, &UaValue::toListOfByteString);
    case UaValue::DateTime:
        return read(decoder, name, &Decoder::readDateTimeArray, &UaValue::toListOfDateTime);
    case UaValue::Double:
        return read(decoder, name, &Decoder::readDoubleArray, &UaValue::toListOfDouble);
    case UaValue::Float:
        return read(decoder, name, &Decoder::readFloatArray, &UaValue::toListOfFloat);
    case UaValue::Guid:
        return read(decoder, name, &Decoder::readGuidArray, &UaValue::toListOfGuids);
    case UaValue::SByte:
        return read(decoder, name, &Decoder::readInt8Array, &UaValue::toListOfSByte);
    case UaValue::Int16:
        return read(decoder, name, &Decoder::readInt16Array, &UaValue::toListOfInt16);
    case UaValue::Int32:
        return read(decoder, name, &Decoder::readInt32Array, &UaValue::toListOfInt32);
    case UaValue::Int64:
        return read(decoder, name, &Decoder::readInt64Array, &UaValue::toListOfInt64);
    case UaValue::ExtensionObject:
        return StructureFields::decodeArray(field, name, decoder);
    case UaValue::LocalizedText:
        return read(decoder, name, &Decoder::readLocalizedTextArray,
                    &UaValue::toListOfLocalizedTexts);
    case UaValue::NodeId:
        return read(decoder, name, &Decoder::readNodeIdArray, &UaValue::toListOfNodeIds);
    case UaValue::QualifiedName:
        return read(decoder, name, &Decoder::readQualifiedNameArray,
                    &UaValue::toListOfQualifiedNames);
    case UaValue::StatusCode:
        return read(decoder, name, &Decoder::readStatusCodeArray, &UaValue::toListOfStatusCodes);
    case UaValue::String:
        return read(decoder, name, &Decoder::readStringArray, &UaValue::toListOfString);
    case UaValue::Byte:
        return read(decoder, name, &Decoder::readUInt8Array, &UaValue::toListOfByte);
    case UaValue::UInt16:
        return read(decoder, name, &Decoder::readUInt16Array, &UaValue::toListOfUInt16);
    case UaValue::UInt32:
        return read(decoder, name, &Decoder::readUInt32Array, &UaValue::toListOfUInt32);
    case UaValue::UInt64:
        return read(decoder, name, &Decoder::readUInt64Array, &UaValue::toListOfUInt64);
    case UaValue::Enumeration: {
        QList<int> numbers;
        UaValue value;
        if (decoder->readEnumeratedArray(name, numbers, field->dataTypeId()))
            value.toListOfEnumerations(numbers);
        return value;
    }
    default:
        return UaValue();
    }
}

/// Only a mandatory scalar is always there.
bool isCertain(const DaField *field)
{
    return !field->isOptional() && field->valueRank() == -1;
}

} // namespace

UaNodeId UaAbstractGenericValuePrivate::xmlIdentifier() const
{
    return ComplexDataUtils::getXmlIdentifier(m_pDataType);
}

UaAbstractGenericValue::UaAbstractGenericValue(UaAbstractGenericValuePrivate *shared)
    : ZuVideStructure(shared)
{}

UaDataType *UaAbstractGenericValue::dataType() const
{
    return m_pPrivate.as<UaAbstractGenericValuePrivate>()->m_pDataType;
}

UaNodeId UaAbstractGenericValue::dataTypeId() const
{
    const UaDataType *type = dataType();
    return type ? type->nodeId() : UaNodeId();
}

UaNodeId UaAbstractGenericValue::binaryIdentifier() const
{
    return ComplexDataUtils::getBinaryIdentifier(dataType());
}

DaStructure *UaAbstractGenericValue::daStructure() const
{
    const UaDataType *type = dataType();
    return type ? dynamic_cast<DaStructure *>(type->definition()) : nullptr;
}

void UaAbstractGenericValue::encodeField(const DaField *field, const UaValue &value,
                                         AbstractEncoder *encoder) const
{
    const QString name = ElementNames::of(field, dataType());
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(field->dataTypeId());
    StructureBody &body = encoder->structureBody();
    if (!isCertain(field))
        body.enter({});
    if (field->valueRank() == -1)
        encodeScalar(field, name, type, value, encoder);
    else
        encodeArray(field, name, type, value, encoder);
    if (!isCertain(field))
        body.leave();
}

UaValue UaAbstractGenericValue::decodeField(const DaField *field, const QString &name,
                                            AbstractDecoder *decoder) const
{
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(field->dataTypeId());
    StructureBody &body = decoder->structureBody();
    if (!isCertain(field))
        body.enter({});
    const UaValue value = field->valueRank() == -1 ? decodeScalar(field, name, type, decoder)
                                                   : decodeArray(field, name, type, decoder);
    if (!isCertain(field))
        body.leave();
    return value;
}
