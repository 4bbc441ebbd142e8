#pragma once

#include "nodes/zuvidenode.h"

/// A Variable node.
class UaVariable : public ZuVideNode
{
public:
    /// From a vendor extension of NodeSet files. Nothing here reads, writes or uses it.
    enum ValueHandling : int { DefaultHandling = 0, AlternativeHandling = 1 };

    using ZuVideNode::ZuVideNode;

    [[nodiscard]] NodeClass nodeClass() const override { return Variable; }

    /// Always the first one: nothing sets another.
    [[nodiscard]] ValueHandling valueHandling() const { return m_eValueHandling; }
    void setValueHandling(ValueHandling handling) { m_eValueHandling = handling; }
    [[nodiscard]] static QString valueHandlingToString(ValueHandling handling);
    [[nodiscard]] static ValueHandling valueHandlingFromString(const QString &text);

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    ValueHandling m_eValueHandling = DefaultHandling;
};
