/*
 * Picks the first number for new nodes of a class: the open project's own, else a fixed default,
 * such as 6001 for variables.
 */
#include "openproject.h"

#include "nodes/zuvidenode.h"

static quint32 defaultStartingNodeId(int nodeClass)
{
    switch (nodeClass) {
    case ZuVideNode::ObjectType:
        return 1001;
    case ZuVideNode::VariableType:
        return 2001;
    case ZuVideNode::DataType:
        return 3001;
    case ZuVideNode::ReferenceType:
        return 4001;
    case ZuVideNode::Object:
        return 5001;
    case ZuVideNode::Variable:
        return 6001;
    case ZuVideNode::Method:
        return 7001;
    case ZuVideNode::View:
        return 8001;
    default:
        return 1;
    }
}

quint32 OpenProject::startingNodeId(int nodeClass)
{
    const std::optional<quint32> own
        = ms_pCurrent ? ms_pCurrent->ownStartingNodeId(nodeClass) : std::nullopt;
    // Tests whether there is a number, not its value, so a project's 0 is respected.
    return own ? *own : defaultStartingNodeId(nodeClass);
}
