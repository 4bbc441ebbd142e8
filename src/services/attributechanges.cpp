/*
 * Writes the marked attributes to a node in the order of AttributeInfo::all(), then carries the
 * former value over if only its type or rank is new. Value and data type are read first, because
 * the writing may clear them.
 */
#include "attributechanges.h"

#include "nodes/nodeclasses.h"
#include "services/valuefit.h"

void applyChanges(ZuVideNode *node, const NodeAttributes &attributes, AttributeMask changed)
{
    const UaValue formerValue = node->value(); // an abstract data type clears it
    const UaNodeId formerDataType = node->dataTypeId();
    // Taken before ValueRank is added below, so new ArrayDimensions alone don't count as retyping.
    const bool isRetyped = changed & (Attribute::DataType | Attribute::ValueRank);
    if (changed & Attribute::ArrayDimensions)
        changed |= Attribute::ValueRank; // which their setter may change
    for (const AttributeInfo &info : AttributeInfo::all()) {
        if ((changed & info.attribute) && (node->nodeClass() & info.nodeClasses))
            info.access.write(attributes, node);
    }
    if (isRetyped && !(changed & Attribute::Value) && (node->nodeClass() & NodeClasses::Values))
        carryValue(node, formerValue, formerDataType);
}
