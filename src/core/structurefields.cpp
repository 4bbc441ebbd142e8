/*
 * Writes and reads fields that hold structures, unions or option sets. definition() decides the
 * form: without a definition the field carries a whole extension object, with one its content is
 * written as exactly the declared type. So encode() and encodeArray() first convert the held
 * object to that type, and decode() and decodeArray() wrap what they read in extension objects
 * again. Both directions must branch alike for the same field, since a binary body has no names by
 * which a reader could find its place again.
 */
#include "structurefields.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/daenumeration.h"
#include "core/dastructure.h"
#include "core/structurelevel.h"
#include "core/uaargument.h"
#include "core/uaenumvaluetype.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/uarange.h"
#include "core/uaunion.h"
#include "nodes/complexdatautils.h"

using namespace Qt::StringLiterals;

namespace {

/// A field holds values of exactly its data type. Another structure gives what both have.
UaGenericValue genericValueOf(const UaExtensionObject &object, const UaNodeId &dataTypeId)
{
    const UaGenericValue held = object.genericeValue();
    if (held.dataTypeId() == dataTypeId)
        return held;

    // Starts from a new value of the declared type and copies over what the held one shares with
    // it. If the object has the fields A, B and C and the declared type only A and B, C is
    // dropped.
    UaGenericValue value(dataTypeId);
    const QList<const DaField *> fields = StructureLevel::fieldsOf(value.dataType());
    for (const DaField *field : fields) {
        // A field that is not set in the held value keeps what the new value started with.
        if (const UaValue common = held.field(field); StructureFields::isSet(common))
            value.setField(field, common);
    }
    // Objects of a standard type, such as a range, keep their content in a class of their own, so
    // it is fetched by field name. For other objects this list is empty.
    const QList<std::pair<QString, UaValue>> standard = StructureFields::ofStandardType(object);
    for (const auto &[name, content] : standard)
        value.setField(name, content);
    return value;
}

UaUnion unionOf(const UaExtensionObject &object, const UaNodeId &dataTypeId)
{
    const UaUnion held = object.genericUnion();
    // Nothing is carried over from a union of another type, unlike with structures: a new union of
    // the declared type takes its place.
    return held.dataTypeId() == dataTypeId ? held : UaUnion(dataTypeId);
}

UaExtensionObject optionSetObject(const QByteArray &value, const QByteArray &validBits,
                                  const DaEnumeration *enumeration)
{
    UaOptionSet optionSet(enumeration);
    // Empty bytes are not set, so that the option set keeps what it got when it was made from the
    // enumeration.
    if (!value.isEmpty())
        optionSet.setValue(value);
    if (!validBits.isEmpty())
        optionSet.setValidBits(validBits);
    return UaExtensionObject(optionSet);
}

UaValue objectValue(const UaExtensionObject &object)
{
    UaValue value;
    // Despite its name, this call fills the value from the object.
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
    // The call in decltype is never executed, so an empty list does no harm here.
    QList<decltype(convert(values.first()))> result;
    result.reserve(values.size());
    for (const T &value : values)
        result.append(convert(value));
    return result;
}

} // namespace

QList<std::pair<QString, UaValue>> StructureFields::ofStandardType(const UaExtensionObject &object)
{
    // The names must match those in the definitions of the data types, because genericValueOf()
    // sets the fields by them.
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
    case UaExtensionObject::OptionSet:
        return { { u"Value"_s, UaValue(object.optionSet().value()) },
                 { u"ValidBits"_s, UaValue(object.optionSet().validBits()) } };
    default:
        return {};
    }
}

bool StructureFields::canHold(UaValue::ValueType type)
{
    // Relies on the order of the enumerators: a type placed after Enumeration is refused.
    return type != UaValue::Null && type != UaValue::DataValue && type <= UaValue::Enumeration;
}

bool StructureFields::isSet(const UaValue &value)
{
    // An array counts as set even when it has no elements, because an empty list is content too. A
    // scalar must not be null.
    return value.type() != UaValue::Null
        && (value.arrayType() == UaValue::Array || !value.isNull());
}

// Null tells the callers to use a whole extension object. That is so for a field of the base type
// Structure, which may hold any structure and therefore needs the object's own type beside the
// content.
const DaAbstractEncoding *StructureFields::definition(const DaField *field)
{
    return field->dataTypeId() == BaseNodeId::Structure
        ? nullptr
        : ComplexDataUtils::encodingFromDataTypeId(field->dataTypeId());
}

void StructureFields::encode(const DaField *field, const QString &name,
                             const UaExtensionObject &object, AbstractEncoder *encoder)
{
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = StructureFields::definition(field);
    if (!definition) {
        encoder->writeExtensionObject(name, object);
        return;
    }

    // XML readers fill a missing element with defaults, the binary form has no gaps.
    const bool isEmpty = object.encoding() != UaExtensionObject::Decoded;
    // In the binary form an empty object goes on to the switch below.
    if (isEmpty && encoder->encodingType() == IEncoderDecoder::XmlEncoding)
        return;
    switch (definition->type()) {
    case DaAbstractEncoding::Structure:
        // With the enclosing types A and B, a field of type A would never end and is left out.
        // With A, the null NodeId and B, the search starts after the null NodeId and no longer
        // finds A, so the field is written: the optional or repeated field in between can end the
        // nesting. decode() makes the same test.
        if (!encoder->structureBody().isEndless(typeId))
            encoder->writeGenericValue(name, genericValueOf(object, typeId));
        break;
    case DaAbstractEncoding::Union:
        encoder->writeUnion(name, unionOf(object, typeId));
        break;
    // A field that holds an object but has an enumeration as its definition is an option set.
    case DaAbstractEncoding::Enumeration: {
        UaOptionSet optionSet = object.optionSet();
        encoder->writeEncodeable(name, &optionSet);
        break;
    }
    }
}

void StructureFields::encodeArray(const DaField *field, const QString &name,
                                  const QList<UaExtensionObject> &objects, AbstractEncoder *encoder)
{
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = StructureFields::definition(field);
    if (!definition) {
        encoder->writeExtensionObjectArray(name, objects);
        return;
    }

    if (definition->type() == DaAbstractEncoding::Union) {
        encoder->writeUnionArray(
            name, converted(objects, [&](const auto &object) { return unionOf(object, typeId); }));
        return;
    }
    // Option sets too: they have the fields of their supertype.
    encoder->writeGenericValueArray(name, converted(objects, [&](const auto &object) {
                                        // Each object gives one element, an empty one too, so the
                                        // count and the positions in the array stay as they are.
                                        return genericValueOf(object, typeId);
                                    }));
}

// Mirrors the choices of encode(). Only a field without a definition gives a null value when
// reading fails; with one, an object comes back in any case.
UaValue StructureFields::decode(const DaField *field, const QString &name, AbstractDecoder *decoder)
{
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = StructureFields::definition(field);
    if (!definition) {
        UaExtensionObject object;
        return decoder->readExtensionObject(name, object) ? objectValue(object) : UaValue();
    }

    switch (definition->type()) {
    case DaAbstractEncoding::Structure: {
        // encode() wrote nothing for such a field, so nothing may be read: the decoder would take
        // the bytes of the next field and go ever deeper. The result is an empty extension object.
        if (decoder->structureBody().isEndless(typeId))
            return objectValue({});
        UaGenericValue value;
        // The type must be set before reading, because the decoder learns from it which fields to
        // expect.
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
    // Structures and unions have returned above, and the cast below rests on that. This option set
    // is made without its enumeration and only receives the bytes; optionSetObject() puts them
    // into one that knows it.
    UaOptionSet optionSet;
    decoder->readEncodeable(name, &optionSet);
    return objectValue(optionSetObject(optionSet.value(), optionSet.validBits(),
                                       static_cast<const DaEnumeration *>(definition)));
}

UaValue StructureFields::decodeArray(const DaField *field, const QString &name,
                                     AbstractDecoder *decoder)
{
    const UaNodeId typeId = field->dataTypeId();
    const DaAbstractEncoding *definition = StructureFields::definition(field);
    if (!definition) {
        QList<UaExtensionObject> objects;
        return decoder->readExtensionObjectArray(name, objects) ? UaValue(objects) : UaValue();
    }
    if (definition->type() == DaAbstractEncoding::Union) {
        QList<UaUnion> values;
        // The list is still empty, so the decoder needs the type to make the elements.
        return decoder->readUnionArray(name, values, typeId)
            ? UaValue(converted(values, toObject<UaUnion>))
            : UaValue();
    }

    // Null for a structure. For an option set it is needed after reading, because encodeArray()
    // wrote the elements as generic values.
    const auto *enumeration = dynamic_cast<const DaEnumeration *>(definition);
    QList<UaGenericValue> values;
    if (!decoder->readGenericValueArray(name, values, typeId))
        return UaValue();
    if (!enumeration)
        return UaValue(converted(values, toObject<UaGenericValue>));
    return UaValue(converted(values, [enumeration](const UaGenericValue &value) {
        // These are the names under which ofStandardType() hands out the two parts of an option
        // set, so an array that was written comes back with both.
        return optionSetObject(value.field(u"Value"_s).getByteString(),
                               value.field(u"ValidBits"_s).getByteString(), enumeration);
    }));
}
