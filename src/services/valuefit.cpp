#include "valuefit.h"

#include "core/uaextensionobject.h"
#include "nodes/complexdatautils.h"
#include "nodes/uadatatype.h"

#include <algorithm>

namespace {

bool fitsAbstractType(UaValue::ValueType type, const UaNodeId &dataTypeId)
{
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

bool fitsDataType(const UaValue &value, const UaNodeId &dataTypeId)
{
    const UaValue::ValueType expected = ComplexDataUtils::valueTypeFromDataType(dataTypeId);
    switch (expected) {
    case UaValue::Null:
        return true;
    case UaValue::AnyValue:
        return fitsAbstractType(value.type(), dataTypeId);
    case UaValue::ExtensionObject:
        return value.type() == expected
            && (value.arrayType() == UaValue::Array
                    ? std::ranges::all_of(value.listOfExtensionObjects(),
                                          [&dataTypeId](const UaExtensionObject &element) {
                                              return hasStructureOf(element, dataTypeId);
                                          })
                    : hasStructureOf(value.extensionObject(), dataTypeId));
    case UaValue::Enumeration:
        return value.type() == expected || value.type() == UaValue::Int32;
    default:
        return value.type() == expected;
    }
}

bool fitsValueRank(const UaValue &value, int valueRank)
{
    return valueRank == -1 ? value.arrayType() == UaValue::Scalar
                           : valueRank < 0 || value.arrayType() == UaValue::Array;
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

bool valueFitsVariable(const UaValue &value, const ZuVideNode *variable)
{
    return fitsValueRank(value, variable->valueRank())
        && fitsDataType(value, variable->dataTypeId());
}

bool hasStructureOf(const UaExtensionObject &value, const UaNodeId &dataTypeId)
{
    const UaNodeId id = value.identifier();
    const UaDataType *dataType = UaDataType::findDataType(id);
    if (!dataType)
        dataType = ComplexDataUtils::dataTypeFromEncoding(id);
    return dataType
        && (ZuVideNode::isTypeOrSubtype(dataType->nodeId(), dataTypeId) || dataType->isBitfield());
}
