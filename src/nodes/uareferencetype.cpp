#include "nodes/uareferencetype.h"

void UaReferenceType::setNodeId(const UaNodeId &nodeId)
{
    changeNodeIds({ { this->nodeId(), nodeId } });
}
