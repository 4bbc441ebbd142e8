#include "tree/uainformationmodeltypes.h"

#include "nodes/zuvidenode.h"

Qt::ItemFlags UaInformationModelTypes::nodeFlags(ZuVideNode *node) const
{
    constexpr int types = ZuVideNode::ObjectType | ZuVideNode::VariableType
        | ZuVideNode::ReferenceType | ZuVideNode::DataType;
    const Qt::ItemFlags flags = UaInformationModelBrowse::nodeFlags(node);
    return node->nodeClass() & types ? flags : flags & ~Qt::ItemIsSelectable;
}
