/*
 * Tells object types apart by their node class and declares their own encoding and decoding.
 */
#pragma once

#include "nodes/zuvidenode.h"

/// An ObjectType node.
class UaObjectType : public ZuVideNode
{
public:
    using ZuVideNode::ZuVideNode;

    [[nodiscard]] NodeClass nodeClass() const override { return ObjectType; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
