#pragma once

#include "widgets/values/abstractgenericvaluenode.h"

/// A whole structure. One that cannot be taken apart has no children and stays as it is.
class GenericValueRootNode : public AbstractGenericValueNode
{
public:
    GenericValueRootNode(Subject subject, const UaValue &structure)
        : AbstractGenericValueNode(std::move(subject))
        , m_structure(structure)
    {
        addFields(structure);
    }

    [[nodiscard]] UaValue value() const override { return withFields(m_structure); }

private:
    UaValue m_structure;
};

using GenericValueRootArrayElementNode = ArrayElementNode<GenericValueRootNode>;
