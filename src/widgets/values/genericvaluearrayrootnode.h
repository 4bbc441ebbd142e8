#pragma once

#include "widgets/values/abstractgenericvaluearraynode.h"

/// A whole list of structures or unions.
class GenericValueArrayRootNode final : public AbstractGenericValueArrayNode
{
public:
    GenericValueArrayRootNode(const UaNodeId &dataTypeId, const UaValue &array);

    [[nodiscard]] UaValue value() const override;
    void addDefaultValue() override;
};
