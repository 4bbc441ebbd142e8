#pragma once

#include "nodes/zuvidenode.h"

#include <QPointer>

#include <memory>
#include <optional>
#include <vector>

class UaInformationModel;

/// An item of a tree of nodes. A node has one below each item of a node that holds it.
class UaInformationModelNode
{
public:
    using Children = std::vector<std::unique_ptr<UaInformationModelNode>>;

    ~UaInformationModelNode();
    Q_DISABLE_COPY_MOVE(UaInformationModelNode)

    /// Null once the node is deleted; its items go soon after.
    [[nodiscard]] ZuVideNode *node() const { return m_pNode; }
    /// Null for the root, which is no row of the tree.
    [[nodiscard]] UaInformationModelNode *parent() const { return m_pParent; }
    /// The position among the parent's children.
    [[nodiscard]] int row() const { return m_iRow; }

    /// Empty until the item is populated.
    [[nodiscard]] const Children &children() const { return m_lstChildren; }
    [[nodiscard]] bool isPopulated() const { return m_bPopulated; }
    /// Creates the items below this one, once.
    void populateNode();

private:
    friend class UaInformationModel;

    UaInformationModelNode(UaInformationModel *model, UaInformationModelNode *parent,
                           ZuVideNode *node);
    /// Tells the children from this row on where they stand.
    void numberChildren(int row);

    UaInformationModel *m_pModel;
    UaInformationModelNode *m_pParent;
    QPointer<ZuVideNode> m_pNode;
    /// Where the model lists the item, also when the node is gone.
    const QObject *m_pKey;
    Children m_lstChildren;
    int m_iRow = 0;
    bool m_bPopulated = false;
    /// What views were told while the item was not populated.
    mutable std::optional<bool> m_bHasChildren;
};
