#pragma once

#include "nodes/zuvidenode.h"

/// A Method node.
class UaMethod : public ZuVideNode
{
public:
    using ZuVideNode::ZuVideNode;

    [[nodiscard]] NodeClass nodeClass() const override { return Method; }
    /// The end of the chain of instance declarations; null for a method without one.
    [[nodiscard]] ZuVideNode *methodDeclaration() const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
