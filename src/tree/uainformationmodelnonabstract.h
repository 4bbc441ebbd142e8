#pragma once

#include "tree/uainformationmodeltypes.h"

/// Lets the user select types that can have instances.
class UaInformationModelNonAbstract final : public UaInformationModelTypes
{
    Q_OBJECT

public:
    using UaInformationModelTypes::UaInformationModelTypes;

protected:
    [[nodiscard]] Qt::ItemFlags nodeFlags(ZuVideNode *node) const override;
};
