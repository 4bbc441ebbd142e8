#pragma once

#include "core/uanodeid.h"
#include "widgets/choosers/abstractbrowsedialog.h"

#include <QPointer>

class ZuVideNode;

/// Lets the user pick the node below which another one shall stand. It changes no node. The tree is
/// kept for the next dialog.
class DialogBrowseParent final : public AbstractBrowseDialog
{
    Q_OBJECT

public:
    /// Without a current node, what may be picked follows from the parent node. The reference type
    /// is the one from the parent to the node. A new data type may have a kind that its parent does
    /// not tell: then only the allowed supertypes can be picked.
    DialogBrowseParent(ZuVideNode *currentNode, ZuVideNode *parentNode,
                       const UaNodeId &referenceType, QWidget *parent = nullptr,
                       const QList<UaNodeId> &allowedSupertypes = {});

    /// The picked one once the dialog is accepted; until then the given or the present one.
    [[nodiscard]] ZuVideNode *parentNode() const;
    void accept() override;

    static void updateTreeView(const ZuVideNode *node);
    static void clearTreeView();

protected:
    [[nodiscard]] bool isSelectionAcceptable() const override;

private:
    QPointer<ZuVideNode> m_pCurrentNode;
    QPointer<ZuVideNode> m_pParentNode;
};
