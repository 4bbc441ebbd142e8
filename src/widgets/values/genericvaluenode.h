#pragma once

#include "widgets/values/abstractgenericvaluenode.h"

/// A field or an element. A generic structure has its fields below it; any other value is edited
/// as a whole in its cell.
class GenericValueNode : public AbstractGenericValueNode
{
public:
    GenericValueNode(Subject subject, const UaValue &value)
        : AbstractGenericValueNode(std::move(subject))
        , m_value(value)
    {
        addFields(value);
    }

    [[nodiscard]] UaValue value() const override { return withFields(m_value); }
    /// For a row without children, which gets none by it.
    void setValue(const UaValue &value) { m_value = value; }

private:
    UaValue m_value;
};

using GenericValueArrayElementNode = ArrayElementNode<GenericValueNode>;
