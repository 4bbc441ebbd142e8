/*
 * Tells views apart by their node class and gives them an encoding of their own.
 */
#pragma once

#include "nodes/zuvidenode.h"

/// A View node.
class UaView : public ZuVideNode
{
public:
    using ZuVideNode::ZuVideNode;

    [[nodiscard]] NodeClass nodeClass() const override { return View; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
