#pragma once

#include "tables/referencenode.h"

/// The row of a reference to a node that is missing. It can only be removed.
class AwaitedReferenceNode final : public ReferenceNode
{
public:
    AwaitedReferenceNode(quint16 namespaceIndex, const UaNodeId &referenceTypeId,
                         const UaNodeId &targetId);

    [[nodiscard]] UaNodeId referenceTypeId() const { return m_referenceTypeId; }
    [[nodiscard]] UaNodeId targetId() const { return m_targetId; }

    [[nodiscard]] QString typeText() const override;
    [[nodiscard]] QString targetText() const override { return m_targetId.toString(); }
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;

private:
    UaNodeId m_referenceTypeId;
    UaNodeId m_targetId;
};
