#pragma once

#include "tree/uainformationmodel.h"

/// Lets the user tick the nodes that a node references with one reference type, among those that
/// stand below the same top node.
class UaInformationModelAdditionalReference final : public UaInformationModel
{
    Q_OBJECT

public:
    UaInformationModelAdditionalReference(ZuVideNode *node, const UaNodeId &referenceType,
                                          QObject *parent = nullptr);

    /// Ticks what the node references with this type and nothing else.
    void setReferenceType(const UaNodeId &referenceType);
    [[nodiscard]] QList<QPointer<ZuVideNode>> selectedNodes() const { return m_lstSelected; }

    [[nodiscard]] QVariant data(const QModelIndex &index,
                                int role = Qt::DisplayRole) const override;
    bool setData(const QModelIndex &index, const QVariant &value, int role = Qt::EditRole) override;

protected:
    [[nodiscard]] QList<ZuVideNode *> childNodes(const UaInformationModelNode &item) const override;
    [[nodiscard]] bool isBranch(const UaReference &reference) const override;
    [[nodiscard]] Qt::ItemFlags nodeFlags(ZuVideNode *node) const override;

private:
    void emitChanged(const ZuVideNode *node);

    QPointer<ZuVideNode> m_pNode;
    QList<QPointer<ZuVideNode>> m_lstSelected;
};
