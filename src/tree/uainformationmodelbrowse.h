#pragma once

#include "tree/uainformationmodel.h"

/// The tree of the browse dialogs. Nodes of higher namespaces than the limit are shown, but nothing
/// can be done with them.
class UaInformationModelBrowse : public UaInformationModel
{
    Q_OBJECT

public:
    using UaInformationModel::UaInformationModel;

    void setMaxNamespaceIndex(quint16 namespaceIndex);

protected:
    [[nodiscard]] Qt::ItemFlags nodeFlags(ZuVideNode *node) const override;

private:
    quint16 m_iMaxNamespaceIndex = 65535;
};
