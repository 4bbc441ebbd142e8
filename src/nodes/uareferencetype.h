#pragma once

#include "nodes/zuvidenode.h"

/// A ReferenceType node.
class UaReferenceType : public ZuVideNode
{
public:
    using ZuVideNode::ZuVideNode;

    [[nodiscard]] NodeClass nodeClass() const override { return ReferenceType; }
    /// The references of this type follow.
    void setNodeId(const UaNodeId &nodeId) override;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
