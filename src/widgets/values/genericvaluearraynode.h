#pragma once

#include "widgets/values/abstractgenericvaluearraynode.h"

/// A field that holds an array.
class GenericValueArrayNode final : public AbstractGenericValueArrayNode
{
public:
    GenericValueArrayNode(Subject subject, const UaValue &array);

    [[nodiscard]] UaValue value() const override;
    void addDefaultValue() override;
    [[nodiscard]] bool hasNullBox() const override { return isOptional() && childrenCount() == 0; }
    /// Whether an optional field is Null, rather than empty, while it has no elements.
    void setNullValue(bool isNull) override { m_bNull = isNull; }

private:
    UaValue::ValueType m_eValueType;
    bool m_bNull;
};
