/*
 * Tells variable types apart by their node class and declares their own encoding and decoding.
 */
#pragma once

#include "nodes/zuvidenode.h"

/// A VariableType node.
class UaVariableType : public ZuVideNode
{
public:
    using ZuVideNode::ZuVideNode;

    [[nodiscard]] NodeClass nodeClass() const override { return VariableType; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
