#pragma once

#include "tables/referencenode.h"

/// The row of a reference that a new instance gets to a node below itself. Until there is such an
/// instance its target is that node's declaration.
class ReferenceNodeBrowsePath final : public ReferenceNode
{
public:
    ReferenceNodeBrowsePath(ZuVideNode *declaration, ZuVideNode *referenceType,
                            const QList<UaQualifiedName> &path);

    /// Null when the source lacks a node of the path.
    [[nodiscard]] ZuVideNode *target() const override;
    void setSource(ZuVideNode *source) override;
    [[nodiscard]] Qt::ItemFlags flags(const QModelIndex &index) const override;

private:
    QList<UaQualifiedName> m_lstPath;
    QPointer<ZuVideNode> m_pSource;
    bool m_bHasSource = false;
};
