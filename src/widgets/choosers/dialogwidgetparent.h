#pragma once

#include "core/uanodeid.h"

#include <QPointer>
#include <QWidget>

class QLineEdit;
class ZuVideNode;

/// Shows the parent of a node, with a button to choose another one. It changes no node.
class DialogWidgetParent final : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetParent(QWidget *parent = nullptr);
    DialogWidgetParent(ZuVideNode *parentNode, ZuVideNode *currentNode,
                       const UaNodeId &referenceType, QWidget *parent = nullptr);

    /// The node whose parent is chosen; null while it does not exist yet.
    void setCurrentNode(ZuVideNode *node);
    /// Null when there is none.
    [[nodiscard]] ZuVideNode *parentNode() const;
    /// The field is empty for null. Signals nothing.
    void setParentNode(ZuVideNode *node);
    /// The one from the parent to the node.
    void sltSetReferenceType(const UaNodeId &referenceType);
    /// For a new data type, when not all fit that fit its parent.
    void setAllowedSupertypes(const QList<UaNodeId> &types) { m_lstAllowedSupertypes = types; }
    void sltBrowse();

signals:
    /// The user chose another parent. Both signals are emitted, this one first.
    void parentChanged();
    void parentChanged(ZuVideNode *oldParent, ZuVideNode *newParent);

private:
    /// Null when the user cancels.
    [[nodiscard]] ZuVideNode *askForParent();

    QPointer<ZuVideNode> m_pCurrentNode;
    QPointer<ZuVideNode> m_pParentNode;
    UaNodeId m_referenceType;
    QList<UaNodeId> m_lstAllowedSupertypes;
    QLineEdit *m_pParentEdit;
};
