#pragma once

#include "tree/uainformationmodelbrowse.h"

/// Lets the user select types only.
class UaInformationModelTypes : public UaInformationModelBrowse
{
    Q_OBJECT

public:
    using UaInformationModelBrowse::UaInformationModelBrowse;

protected:
    [[nodiscard]] Qt::ItemFlags nodeFlags(ZuVideNode *node) const override;
};
