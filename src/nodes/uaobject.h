/*
 * Tells objects apart by their node class and gives them an encoding of their own.
 */
#pragma once

#include "nodes/zuvidenode.h"

/// An Object node.
class UaObject : public ZuVideNode
{
public:
    using ZuVideNode::ZuVideNode;

    [[nodiscard]] NodeClass nodeClass() const override { return Object; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
