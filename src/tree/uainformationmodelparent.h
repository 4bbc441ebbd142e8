#pragma once

#include "tree/uainformationmodel.h"

/// Lets the user choose the node below which another one shall stand.
class UaInformationModelParent final : public UaInformationModel
{
    Q_OBJECT

public:
    /// The reference type is the one from the parent to the child. Nodes of higher namespaces than
    /// the limit cannot be chosen.
    UaInformationModelParent(ZuVideNode *root, ZuVideNode *child, const UaNodeId &referenceType,
                             quint16 maxNamespaceIndex, QObject *parent = nullptr);

    void setCurrentChildNode(ZuVideNode *child);
    /// The one that the child has now can be chosen again, whatever its class. Null for none.
    void setPresentParent(ZuVideNode *parent) { m_pPresentParent = parent; }
    [[nodiscard]] quint16 nsIdxNode() const { return m_iNsIdxNode; }
    void setNsIdxNode(quint16 maxNamespaceIndex);
    /// Instead of all nodes whose class fits; an empty list leaves the choice to the classes.
    void setAllowedParents(const QList<UaNodeId> &parents);

protected:
    [[nodiscard]] bool isOffered(ZuVideNode *node) const override;

private:
    [[nodiscard]] bool canHoldChild(ZuVideNode *node) const;

    QPointer<ZuVideNode> m_pChild;
    QPointer<ZuVideNode> m_pPresentParent;
    UaNodeId m_referenceType;
    quint16 m_iNsIdxNode;
    QList<UaNodeId> m_lstAllowedParents;
};
