#pragma once

#include "nodes/nodeattributes.h"

/// What a row of the Children table says about its child.
struct ChildAttributes : NodeAttributes
{
    /// Those of a new child.
    ChildAttributes();
    /// What the node's class lacks is as in a new child, and so is the reference type.
    [[nodiscard]] static ChildAttributes of(const ZuVideNode *node);
    /// Equal, where NaN is the same as NaN.
    [[nodiscard]] bool isSameAs(const ChildAttributes &other) const;

    ZuVideNode::NodeClass nodeClass = ZuVideNode::NoClass;
    quint16 namespaceIndex = 0;
    /// Empty when it is the text of the BrowseName.
    QString storedSymbolicName;

    /// From the parent to the child.
    UaNodeId referenceTypeId = BaseNodeId::HasComponent;
    UaNodeId typeDefinitionId = BaseNodeId::BaseObjectType;
    UaNodeId modellingRuleId = BaseNodeId::Mandatory;
};
