#pragma once

#include "widgets/values/abstractgenericvaluenode.h"

/// A row whose children are the elements of an array. Its data type is that of the elements.
class AbstractGenericValueArrayNode : public AbstractGenericValueNode
{
public:
    [[nodiscard]] RowButton userData() const override { return RowButton::AddElement; }

    /// Appends a new element.
    virtual void addDefaultValue() = 0;
    void removeValue(int row) { removeChild(row); }

protected:
    using AbstractGenericValueNode::AbstractGenericValueNode;
};
