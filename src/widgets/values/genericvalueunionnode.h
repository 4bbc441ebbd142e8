#pragma once

#include "core/uaunion.h"
#include "widgets/values/abstractgenericvaluenode.h"

/// A union, as a field or as a whole value. Its one child is the selected field, or "Null".
class GenericValueUnionNode : public AbstractGenericValueNode
{
public:
    GenericValueUnionNode(Subject subject, const UaValue &value);

    [[nodiscard]] UaValue value() const override;

    /// Those that can be selected.
    [[nodiscard]] QList<const DaField *> fields() const;
    /// Null when none is selected.
    [[nodiscard]] const DaField *childField() const { return m_union.field(); }
    /// Deletes the child; setChildField() has to follow.
    void clear();
    /// Appends the child, with a new value of the field.
    void setChildField(const DaField *field);

private:
    UaUnion m_union;
};

using GenericValueUnionRootArrayElementNode = ArrayElementNode<GenericValueUnionNode>;
