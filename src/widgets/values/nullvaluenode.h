#pragma once

#include "widgets/values/abstractgenericvaluenode.h"

/// The row below a union of which no field is selected.
class NullValueNode final : public AbstractGenericValueNode
{
public:
    NullValueNode()
        : AbstractGenericValueNode({ QStringLiteral("Null") })
    {}

    [[nodiscard]] UaValue value() const override { return {}; }
};
