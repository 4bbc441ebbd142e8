/*
 * Splits an array into one child node per element and joins the children's values again in
 * value(), where an optional field without elements can also be Null.
 */
#include "genericvaluearraynode.h"

#include "core/arrayelements.h"
#include "nodes/complexdatautils.h"
#include "widgets/values/genericvaluenode.h"
#include "widgets/values/genericvaluenodefactory.h"

GenericValueArrayNode::GenericValueArrayNode(Subject subject, const UaValue &array)
    : AbstractGenericValueArrayNode(std::move(subject))
    , m_eValueType(ComplexDataUtils::valueTypeFromDataType(dataTypeId()))
    , m_bNull(array.type() == UaValue::Null) // isNull() also says so of no structures
{
    const Subject element = Subject::ofElement(dataTypeId());
    for (const UaValue &value : ArrayElements::split(array, m_eValueType))
        addChild(std::make_unique<GenericValueArrayElementNode>(element, value));
}

UaValue GenericValueArrayNode::value() const
{
    // m_bNull counts only while there are no elements. addDefaultValue() leaves it set, but the
    // new child already makes value() return an array.
    if (isOptional() && m_bNull && childrenCount() == 0)
        return {};
    return ArrayElements::join(childValues(), m_eValueType);
}

void GenericValueArrayNode::addDefaultValue()
{
    addChild(std::make_unique<GenericValueArrayElementNode>(
        Subject::ofElement(dataTypeId()), GenericValueNodeFactory::newValue(dataTypeId())));
}
