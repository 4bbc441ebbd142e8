/*
 * Owns child nodes in order through unique pointers, so removing or clearing destroys them, and a
 * child learns its owner when it is added.
 */
#pragma once

#include <QtGlobal>

#include <memory>
#include <vector>

/// An entry of an ArrayModel, or the root that owns the entries.
class ArrayModelNode
{
public:
    ArrayModelNode() = default;
    virtual ~ArrayModelNode() = default;
    Q_DISABLE_COPY_MOVE(ArrayModelNode)

    /// Null for the root.
    [[nodiscard]] ArrayModelNode *parent() const { return m_pParent; }
    [[nodiscard]] int childrenCount() const { return int(m_lstChildren.size()); }
    [[nodiscard]] ArrayModelNode *child(int row) const { return m_lstChildren[row].get(); }

    void addChild(std::unique_ptr<ArrayModelNode> child)
    {
        child->m_pParent = this;
        m_lstChildren.push_back(std::move(child));
    }
    // Exchanges the owning pointers, not the nodes, so each node keeps its address and plain
    // pointers to it stay valid. Both rows must exist.
    void swap(int first, int second) { m_lstChildren[first].swap(m_lstChildren[second]); }
    void remove(int row) { m_lstChildren.erase(m_lstChildren.begin() + row); }
    void clear() { m_lstChildren.clear(); }

private:
    ArrayModelNode *m_pParent = nullptr;
    std::vector<std::unique_ptr<ArrayModelNode>> m_lstChildren;
};
