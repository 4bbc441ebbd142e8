/*
 * Decides whether a value can stand in a variable of a given data type and value rank, and what
 * the structures inside a value belong to. valueFits() checks the rank and then the type, with
 * further checks for abstract types and structures. A structure is traced to its data type by an
 * id that may name the type or one of its encodings. Questions about nested parts go through
 * functions made for changing values, so they work on a copy, answer false for each part and
 * gather the result in a captured flag.
 */
#include "valuefit.h"

#include "core/changevalues.h"
#include "core/structurelevel.h"
#include "core/uaeuinformation.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaoptionset.h"
#include "core/uarange.h"
#include "core/uaunion.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"

#include <algorithm>

bool fitsAbstractType(UaValue::ValueType type, const UaNodeId &dataTypeId)
{
    // Integer and UInteger are subtypes of Number, so they are asked first. With Number in front,
    // an Integer variable would take a Double.
    if (ZuVideNode::isTypeOrSubtype(dataTypeId, BaseNodeId::Integer))
        return isSignedInteger(type);
    if (ZuVideNode::isTypeOrSubtype(dataTypeId, BaseNodeId::UInteger))
        return isUnsignedInteger(type);
    if (ZuVideNode::isTypeOrSubtype(dataTypeId, BaseNodeId::Number)) {
        return isSignedInteger(type) || isUnsignedInteger(type) || type == UaValue::Float
            || type == UaValue::Double;
    }
    return true;
}

namespace {

bool fitsDataType(const UaValue &value, const UaNodeId &dataTypeId)
{
    const UaValue::ValueType expected = ComplexDataUtils::valueTypeFromDataType(dataTypeId);
    switch (expected) {
    case UaValue::Null:
        return true;
    case UaValue::AnyValue:
        return fitsAbstractType(value.type(), dataTypeId);
    case UaValue::ExtensionObject:
        // An empty array passes, because all_of is true without elements.
        return value.type() == expected
            && (value.arrayType() == UaValue::Array
                    ? std::ranges::all_of(value.listOfExtensionObjects(),
                                          [&dataTypeId](const UaExtensionObject &element) {
                                              return hasStructureOf(element, dataTypeId);
                                          })
                    : hasStructureOf(value.extensionObject(), dataTypeId));
    // An Int32 passes for an enumeration here; carriedValue() turns it into entries with
    // asEntries() afterwards.
    case UaValue::Enumeration:
        return value.type() == expected || value.type() == UaValue::Int32;
    default:
        return value.type() == expected;
    }
}

bool fitsValueRank(const UaValue &value, int valueRank)
{
    // Rank -1 takes only a scalar, -2 and -3 take both forms, and 0 or more needs an array. The
    // number of dimensions is not compared.
    return valueRank == -1 ? value.arrayType() == UaValue::Scalar
                           : valueRank < 0 || value.arrayType() == UaValue::Array;
}

/// Null when it is not loaded.
const UaDataType *dataTypeOf(const UaExtensionObject &value)
{
    const UaDataType *dataType = UaDataType::findDataType(value.identifier());
    return dataType ? dataType : ComplexDataUtils::dataTypeFromEncoding(value.identifier());
}

} // namespace

bool isSignedInteger(UaValue::ValueType type)
{
    return type == UaValue::SByte || type == UaValue::Int16 || type == UaValue::Int32
        || type == UaValue::Int64;
}

bool isUnsignedInteger(UaValue::ValueType type)
{
    return type == UaValue::Byte || type == UaValue::UInt16 || type == UaValue::UInt32
        || type == UaValue::UInt64;
}

bool typeFits(const UaNodeId &typeId, const UaNodeId &bound)
{
    return ZuVideNode::isTypeOrSubtype(typeId, bound) || !ZuVideNode::findNode(typeId)
        || !ZuVideNode::findNode(bound);
}

bool rankFits(int valueRank, int bound)
{
    // The enumerators count up from -3, so Any is -2, Scalar -1, OneOrMoreDimensions 0 and
    // OneDimension 1. These are the numbers that OPC UA gives to ValueRank.
    enum : int { ScalarOrOneDimension = -3, Any, Scalar, OneOrMoreDimensions, OneDimension };
    switch (bound) {
    case Any:
        return true;
    case ScalarOrOneDimension:
        // A bound of -3 allows -3, -1 and 1, but neither -2 nor 0, which would also let in more
        // dimensions.
        return valueRank == bound || valueRank == Scalar || valueRank == OneDimension;
    case OneOrMoreDimensions:
        return valueRank >= OneOrMoreDimensions;
    default:
        // A scalar or a fixed number of dimensions cannot be narrowed: a bound of 2 allows only 2.
        return valueRank == bound;
    }
}

bool valueFits(const UaValue &value, const UaNodeId &dataTypeId, int valueRank)
{
    return fitsValueRank(value, valueRank) && fitsDataType(value, dataTypeId);
}

const UaDataType *waitingType(const UaExtensionObject &value)
{
    if (value.encoding() == UaExtensionObject::Decoded)
        return nullptr;
    const UaDataType *dataType = dataTypeOf(value);
    const bool isXml = value.encoding() == UaExtensionObject::XmlEncoding;
    // An XML body waits even when its type is whole, a binary one only as long as the type is not.
    return dataType && (isXml || !StructureLevel::isWhole(dataType)) ? dataType : nullptr;
}

bool hasStructureOf(const UaExtensionObject &value, const UaNodeId &dataTypeId)
{
    // The bits say nothing of their type.
    if (value.type() == UaExtensionObject::OptionSet
        && ZuVideNode::isTypeOrSubtype(dataTypeId, BaseNodeId::OptionSet))
        return true;
    const UaDataType *dataType = dataTypeOf(value);
    // A structure whose data type is a bit field passes for whatever data type is asked for.
    return dataType
        && (ZuVideNode::isTypeOrSubtype(dataType->nodeId(), dataTypeId) || dataType->isBitfield());
}

bool holdsStructureOf(UaValue value, const std::set<UaNodeId> &dataTypeIds)
{
    bool isFound = false;
    changeExtensionObjects(value, [&](const UaExtensionObject &object) {
        const UaDataType *dataType = dataTypeOf(object);
        // The flag is only ever set, so one match at any depth is enough, though the walk goes on.
        isFound |= dataType && dataTypeIds.contains(dataType->nodeId());
        return false;
    });
    return isFound;
}

/// The fields of a structure are looked at themselves.
static bool isEmptyObject(const UaExtensionObject &object)
{
    switch (object.type()) {
    case UaExtensionObject::NoContent:
    case UaExtensionObject::GenericValue:
        return true;
    case UaExtensionObject::Union:
        return !object.genericUnion().field();
    case UaExtensionObject::OptionSet:
        // Each byte must be zero: two zero bytes count 2 of 2, while one set bit leaves 1 of 2. No
        // bytes at all give 0 of 0 and are empty, too.
        return object.optionSet().value().count('\0') == object.optionSet().value().size();
    default:
        return object == UaExtensionObject(UaRange())
            || object == UaExtensionObject(UaEUInformation());
    }
}

static bool isEmptyText(const UaValue &value)
{
    return value == UaValue(QString()) || value == UaValue(UaLocalizedText());
}

bool isDefaultValue(const UaValue &value)
{
    bool isDefault = true;
    const auto look = [&isDefault](const UaValue &part, const UaNodeId &dataTypeId) {
        // A single part with content turns the flag off for good. Parts that are neither null,
        // empty nor structures are compared with the default of their own data type.
        isDefault &= part.isNull() || isEmptyText(part)
            || (part.arrayType() == UaValue::Array && part.arrayLength() == 0)
            || (part.type() == UaValue::ExtensionObject
                    ? std::ranges::all_of(part.listOfExtensionObjects(), isEmptyObject)
                    : part == UaGenericValue::defaultValue(dataTypeId, -1));
        return false;
    };
    UaValue copy = value;
    changeTypedValues(copy, {}, look);
    return isDefault;
}
