#include "uaabstractgenericvalue.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/structurelevel.h"
#include "core/uaabstractgenericvalueprivate.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/uaqualifiedname.h"
#include "core/uarange.h"
#include "core/uastatuscode.h"
#include "core/uaunion.h"
#include "core/uavalue.h"
#include "nodes/complexdatautils.h"

using namespace Qt::StringLiterals;

namespace {

/// The content of a structure that has a class of its own, by the field names of its data type.
QList<std::pair<QString, UaValue>> standardFields(const UaExtensionObject &object)
{
    switch (object.type()) {
    case UaExtensionObject::Argument: {
        const UaArgument argument = object.argument();
        UaValue dimensions;
        dimensions.toListOfUInt32(argument.arrayDimensions());
        return { { u"Name"_s, UaValue(argument.name()) },
                 { u"DataType"_s, UaValue(argument.dataTypeId()) },
                 { u"ValueRank"_s, UaValue(argument.valueRank()) },
                 { u"ArrayDimensions"_s, dimensions },
                 { u"Description"_s, UaValue(argument.description()) } };
    }
    case UaExtensionObject::Range:
        return { { u"Low"_s, UaValue(object.range().low()) },
                 { u"High"_s, UaValue(object.range().high()) } };
    case UaExtensionObject::EUInformation: {
        const UaEUInformation unit = object.EUInforamtion();
        return { { u"NamespaceUri"_s, UaValue(unit.namespaceUri()) },
                 { u"UnitId"_s, UaValue(unit.unitId()) },
                 { u"DisplayName"_s, UaValue(unit.displayName()) },
                 { u"Description"_s, UaValue(unit.description()) } };
    }
    case UaExtensionObject::EnumValueType: {
        const UaEnumValueType value = object.enumValue();
        return { { u"Value"_s, UaValue(value.value()) },
                 { u"DisplayName"_s, UaValue(value.displayName()) },
                 { u"Description"_s, UaValue(value.description()) } };
    }
    default:
        return {};
    }
}

/// A field holds values of exactly its data type. Another structure gives what both have.
UaGenericValue genericValueOf(const UaExtensionObject &object, const UaNodeId &dataTypeId)
{
    const UaGenericValue held = object.genericeValue();
    if (held.dataTypeId() == dataTypeId)
        return held;

    UaGenericValue value(dataTypeId);
    const QList<const DaField *> fields = StructureLevel::fieldsOf(value.dataType());
    for (const DaField *field : fields) {
        if (const UaValue common = held.field(field); !common.isNull())
            value.setField(field, common);
    }
    const QList<std::pair<QString, UaValue>> standard = standardFields(object);
    for (const auto &[name, content] : standard)
        value.setField(name, content);
    return value;
}

UaUnion unionOf(const UaExtensionObject &object, const UaNodeId &dataTypeId)
{
    const UaUnion held = object.genericUnion();
    return held.dataTypeId() == dataTypeId ? held : UaUnion(dataTypeId);
}

/// What the option sets of an array are written as.
UaGenericValue genericOptionSet(const UaOptionSet &optionSet, const UaNodeId &dataTypeId)
{
    UaGenericValue value;
    value.setDataType(dataTypeId);
    value.setField(u"Value"_s, UaValue(optionSet.value()));
    value.setField(u"ValidBits"_s, UaValue(optionSet.validBits()));
    return value;
}

UaExtensionObject optionSetObject(const QByteArray &value, const QByteArray &validBits,
                                  const DaEnumeration *enumeration)
{
    UaOptionSet optionSet(enumeration);
    if (!value.isEmpty())
        optionSet.setValue(value);
    if (!validBits.isEmpty())
        optionSet.setValidBits(validBits);
    return UaExtensionObject(optionSet);
}

UaValue objectValue(const UaExtensionObject &object)
{
    UaValue value;
    value.toExtensionObject(object);
    return value;
}

template <typename Structure>
UaExtensionObject toObject(const Structure &value)
{
    UaExtensionObject object;
    if constexpr (std::is_same_v<Structure, UaUnion>)
        object.setUnion(value);
    else
        object.setGenericValue(value);
    return object;
}

template <typename T, typename Convert>
auto converted(const QList<T> &values, Convert convert)
{
    QList<decltype(convert(values.first()))> result;
    result.reserve(values.size());
    for (const T &value : values)
        result.append(convert(value));
    return result;
}

// --- Fields of structure types ---

void encodeStructure(const DaField *field, const UaExtensionObject &object,
                     AbstractEncoder *encoder)
{
    const QString name = field->symbolicName();
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(typeId);
    if (typeId == BaseNodeId::Structure || !definition) {
        encoder->writeExtensionObject(name, object);
        return;
    }

    // XML readers fill a missing element with defaults, the binary form has no gaps.
    const bool isEmpty = object.encoding() != UaExtensionObject::Decoded;
    if (isEmpty && encoder->encodingType() == IEncoderDecoder::XmlEncoding)
        return;
    switch (definition->type()) {
    case DaAbstractEncoding::Structure:
        if (!encoder->structureBody().isEndless(typeId))
            encoder->writeGenericValue(name, genericValueOf(object, typeId));
        break;
    case DaAbstractEncoding::Union:
        encoder->writeUnion(name, unionOf(object, typeId));
        break;
    case DaAbstractEncoding::Enumeration: {
        UaOptionSet optionSet = object.optionSet();
        encoder->writeEncodeable(name, &optionSet);
        break;
    }
    }
}

void encodeStructures(const DaField *field, const QList<UaExtensionObject> &objects,
                      AbstractEncoder *encoder)
{
    const QString name = field->symbolicName();
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(typeId);
    if (typeId == BaseNodeId::Structure || !definition) {
        encoder->writeExtensionObjectArray(name, objects);
        return;
    }

    switch (definition->type()) {
    case DaAbstractEncoding::Structure:
        encoder->writeGenericValueArray(name, converted(objects, [&](const auto &object) {
                                            return genericValueOf(object, typeId);
                                        }));
        break;
    case DaAbstractEncoding::Union:
        encoder->writeUnionArray(
            name, converted(objects, [&](const auto &object) { return unionOf(object, typeId); }));
        break;
    case DaAbstractEncoding::Enumeration:
        encoder->writeGenericValueArray(name, converted(objects, [&](const auto &object) {
                                            return genericOptionSet(object.optionSet(), typeId);
                                        }));
        break;
    }
}

UaValue decodeStructure(const DaField *field, AbstractDecoder *decoder)
{
    const QString name = field->symbolicName();
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(typeId);
    if (typeId == BaseNodeId::Structure || !definition) {
        UaExtensionObject object;
        return decoder->readExtensionObject(name, object) ? objectValue(object) : UaValue();
    }

    switch (definition->type()) {
    case DaAbstractEncoding::Structure: {
        if (decoder->structureBody().isEndless(typeId))
            return objectValue({});
        UaGenericValue value;
        value.setDataType(typeId);
        decoder->readGenericValue(name, value);
        return objectValue(toObject(value));
    }
    case DaAbstractEncoding::Union: {
        UaUnion value(typeId);
        decoder->readUnion(name, value);
        return objectValue(toObject(value));
    }
    case DaAbstractEncoding::Enumeration:
        break;
    }
    UaOptionSet optionSet;
    decoder->readEncodeable(name, &optionSet);
    return objectValue(optionSetObject(optionSet.value(), optionSet.validBits(),
                                       static_cast<const DaEnumeration *>(definition)));
}

UaValue decodeStructures(const DaField *field, AbstractDecoder *decoder)
{
    const QString name = field->symbolicName();
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = ComplexDataUtils::encodingFromDataTypeId(typeId);
    if (typeId == BaseNodeId::Structure || !definition) {
        QList<UaExtensionObject> objects;
        return decoder->readExtensionObjectArray(name, objects) ? UaValue(objects) : UaValue();
    }
    if (definition->type() == DaAbstractEncoding::Union) {
        QList<UaUnion> values;
        return decoder->readUnionArray(name, values, typeId)
            ? UaValue(converted(values, toObject<UaUnion>))
            : UaValue();
    }

    const auto *enumeration = dynamic_cast<const DaEnumeration *>(definition);
    QList<UaGenericValue> values;
    if (!decoder->readGenericValueArray(name, values, typeId))
        return UaValue();
    if (!enumeration)
        return UaValue(converted(values, toObject<UaGenericValue>));
    return UaValue(converted(values, [enumeration](const UaGenericValue &value) {
        return optionSetObject(value.field(u"Value"_s).getByteString(),
                               value.field(u"ValidBits"_s).getByteString(), enumeration);
    }));
}

// --- Fields of the other types ---

void encodeScalar(const DaField *field, UaValue::ValueType type, const UaValue &value,
                  AbstractEncoder *encoder)
{
    const QString name = field->symbolicName();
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
        return encodeStructure(field, value.extensionObject(), encoder);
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

void encodeArray(const DaField *field, UaValue::ValueType type, const UaValue &value,
                 AbstractEncoder *encoder)
{
    const QString name = field->symbolicName();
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
        return encodeStructures(field, value.listOfExtensionObjects(), encoder);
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

UaValue decodeScalar(const DaField *field, UaValue::ValueType type, AbstractDecoder *decoder)
{
    const QString name = field->symbolicName();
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
        return decodeStructure(field, decoder);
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

UaValue decodeArray(const DaField *field, UaValue::ValueType type, AbstractDecoder *decoder)
{
    using Decoder = AbstractDecoder;
    const QString name = field->symbolicName();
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
        return decodeStructures(field, decoder);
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
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(field->dataTypeId());
    StructureBody &body = encoder->structureBody();
    if (!isCertain(field))
        body.enter({});
    if (field->valueRank() == -1)
        encodeScalar(field, type, value, encoder);
    else
        encodeArray(field, type, value, encoder);
    if (!isCertain(field))
        body.leave();
}

UaValue UaAbstractGenericValue::decodeField(const DaField *field, AbstractDecoder *decoder) const
{
    const UaValue::ValueType type = ComplexDataUtils::valueTypeFromDataType(field->dataTypeId());
    StructureBody &body = decoder->structureBody();
    if (!isCertain(field))
        body.enter({});
    const UaValue value = field->valueRank() == -1 ? decodeScalar(field, type, decoder)
                                                   : decodeArray(field, type, decoder);
    if (!isCertain(field))
        body.leave();
    return value;
}
