/*
 * Renumbers a reference type through changeNodeId instead of the base class version of setNodeId.
 */
#include "uareferencetype.h"

void UaReferenceType::setNodeId(const UaNodeId &nodeId)
{
    changeNodeId(nodeId);
}
