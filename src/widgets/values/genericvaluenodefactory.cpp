/*
 * Chooses the kind of row for a value: a list first, then a union, and a plain row for the rest. A
 * union's row calls createNode() again for its selected field, so making that row also makes what
 * lies below it. newValue() supplies what such a newly selected field starts with, and the two
 * valueOf() functions wrap an edited structure or union into a UaValue again.
 */
#include "genericvaluenodefactory.h"

#include "core/dafield.h"
#include "core/structurefields.h"
#include "core/structurelevel.h"
#include "core/uaextensionobject.h"
#include "core/uagenericvalue.h"
#include "core/uaunion.h"
#include "nodes/uadatatype.h"
#include "widgets/values/genericvaluearraynode.h"
#include "widgets/values/genericvaluearrayrootnode.h"
#include "widgets/values/genericvaluenode.h"
#include "widgets/values/genericvaluerootnode.h"
#include "widgets/values/genericvalueunionnode.h"
#include "widgets/values/nullvaluenode.h"

namespace {

using Subject = AbstractGenericValueNode::Subject;

// The array type has to be checked as well, since a list of unions is no union itself and gets a
// row for lists.
bool isUnion(const UaValue &value)
{
    return value.type() == UaValue::ExtensionObject && value.arrayType() == UaValue::Scalar
        && value.extensionObject().type() == UaExtensionObject::Union;
}

/// A body that is not decoded is named after the data type that it should have.
Subject rootSubject(const UaValue &value, const UaNodeId &dataTypeId)
{
    // A decoded object may be of a subtype, so its own identifier goes before the data type that
    // was asked for.
    const UaExtensionObject object = value.extensionObject();
    const bool isDecoded = object.encoding() == UaExtensionObject::Decoded;
    return Subject::ofRoot(isDecoded ? object.identifier() : dataTypeId);
}

} // namespace

std::unique_ptr<AbstractGenericValueNode> GenericValueNodeFactory::createNode(const DaField *field,
                                                                              const UaValue &value)
{
    if (!field)
        return std::make_unique<NullValueNode>();
    // The rank of the field decides here, not the value, so a list that is still Null gets a
    // list's row too.
    if (field->valueRank() > 0)
        return std::make_unique<GenericValueArrayNode>(Subject::ofField(field), value);
    if (isUnion(value))
        return std::make_unique<GenericValueUnionNode>(Subject::ofField(field), value);
    return std::make_unique<GenericValueNode>(Subject::ofField(field), value);
}

std::unique_ptr<AbstractGenericValueNode>
GenericValueNodeFactory::createRoot(const UaValue &value, const UaNodeId &dataTypeId)
{
    // No field tells a rank here, so the form of the value itself decides.
    if (value.arrayType() == UaValue::Array)
        return std::make_unique<GenericValueArrayRootNode>(dataTypeId, value);
    if (isUnion(value))
        return std::make_unique<GenericValueUnionNode>(rootSubject(value, dataTypeId), value);
    return std::make_unique<GenericValueRootNode>(rootSubject(value, dataTypeId), value);
}

std::unique_ptr<AbstractGenericValueNode>
GenericValueNodeFactory::createRootElement(const UaValue &value, const UaNodeId &dataTypeId)
{
    const Subject subject = rootSubject(value, dataTypeId);
    if (isUnion(value))
        return std::make_unique<GenericValueUnionRootArrayElementNode>(subject, value);
    return std::make_unique<GenericValueRootArrayElementNode>(subject, value);
}

UaValue GenericValueNodeFactory::newValue(const UaNodeId &dataTypeId, int valueRank)
{
    // This check is for a single value; a list, say of rank 1, goes straight on to its default
    // value.
    if (valueRank == -1 && !StructureLevel::hasBoundedValues(UaDataType::findDataType(dataTypeId)))
        return {};
    const UaValue value = UaGenericValue::defaultValue(dataTypeId, valueRank);
    return StructureFields::isSet(value) ? value : UaValue();
}

UaValue GenericValueNodeFactory::valueOf(const UaGenericValue &structure)
{
    UaExtensionObject object;
    object.setGenericValue(structure);
    UaValue value;
    value.toExtensionObject(object);
    return value;
}

UaValue GenericValueNodeFactory::valueOf(const UaUnion &genericUnion)
{
    UaExtensionObject object;
    object.setUnion(genericUnion);
    UaValue value;
    value.toExtensionObject(object);
    return value;
}
