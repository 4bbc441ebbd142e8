/*
 * Works out NodeIds for the nodes below a node that fit those of their parents. ChildNodeIds does
 * this in its constructor: it first collects the children of the same namespace, parents before
 * their own children, then maps old NodeIds to new ones and leaves out those that stay.
 * hasFittingNodeIds() only tests whether that map is empty, while recalculateNodeIds() has it
 * carried out.
 */
#include "nodes/awaitedreferences.h"
#include "nodes/formernodeids.h"
#include "services/instances/instantiator.h"
#include "services/models/modelupdate.h"

#include <QHash>
#include <QUuid>

#include <set>

namespace {

bool hasOneParent(const ZuVideNode *child)
{
    // Only hierarchical references that end at the child and have a source count. With two of them
    // the parent would be ambiguous, so the answer is false.
    int parents = 0;
    for (const QPointer<UaReference> &reference : child->references()) {
        if (reference->target() == child && reference->source() && reference->isHierarchical())
            ++parents;
    }
    return parents == 1;
}

/// Works out new NodeIds for what stands below a node, before any of them changes.
class ChildNodeIds
{
public:
    explicit ChildNodeIds(ZuVideNode *top)
        : m_iNamespace(top->nodeId().namespaceIndex())
    {
        // While collecting, the top is in the set so that a loop of references can't make it its
        // own descendant. Afterwards it moves to the taken ones, because it keeps its NodeId.
        m_setNodes.insert(top->nodeId());
        collect(top);
        m_setNodes.erase(top->nodeId());
        m_setTaken.insert(top->nodeId());
        for (const Child &child : m_lstChildren)
            renumber(child);
    }

    [[nodiscard]] const QMap<UaNodeId, UaNodeId> &newIds() const { return m_mapNewIds; }

private:
    struct Child
    {
        const ZuVideNode *parent;
        const ZuVideNode *node;
    };

    void collect(const ZuVideNode *node)
    {
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            const ZuVideNode *child = reference->target();
            if (!child || child->nodeId().namespaceIndex() != m_iNamespace)
                continue;
            const ZuVideNode *parent = child->modelParent();
            // The model parent decides if there is one. Otherwise a hierarchical reference will
            // do, if it is the only one that leads to the child.
            const bool belongs
                = parent ? parent == node : reference->isHierarchical() && hasOneParent(child);
            if (!belongs || !m_setNodes.insert(child->nodeId()).second)
                continue;
            // Added before its own children, so that the new NodeId of a parent is known when
            // theirs are worked out.
            m_lstChildren.append(Child{ node, child });
            collect(child);
        }
    }

    void renumber(const Child &child)
    {
        const UaNodeId oldId = child.node->nodeId();
        const UaNodeId parentId = child.parent->nodeId();
        // A parent that keeps its NodeId is not in the map, hence the fallback. If the parent
        // changes from "Old" to "New", its child Speed gets "New.Speed".
        const UaNodeId newId = idBelow(m_mapNewIds.value(parentId, parentId), child.node);
        m_setTaken.insert(newId);
        if (newId != oldId)
            m_mapNewIds.insert(oldId, newId);
    }

    [[nodiscard]] UaNodeId idBelow(const UaNodeId &parentId, const ZuVideNode *node)
    {
        const UaNodeId id = node->nodeId();
        switch (parentId.identifierType()) {
        case UaNodeId::String:
            return freeText(parentId.string() + u'.' + node->browseName().name());
        case UaNodeId::Guid:
            // A Guid does not depend on the parent, so an existing one stays.
            return id.identifierType() == UaNodeId::Guid
                ? id
                : UaNodeId(QUuid::createUuid(), m_iNamespace);
        case UaNodeId::Numeric:
            return id.identifierType() == UaNodeId::Numeric ? id : freeNumber(node);
        default:
            return id;
        }
    }

    /// A NodeId that another child gives up is free.
    [[nodiscard]] bool isFree(const UaNodeId &id) const
    {
        return !m_setTaken.contains(id)
            && (AwaitedReferences::isFreeNodeId(id) || m_setNodes.contains(id));
    }
    [[nodiscard]] UaNodeId freeText(const QString &text) const
    {
        UaNodeId id(text, m_iNamespace);
        // If "Pump.Speed" is not free, "Pump.Speed1" is tried, then "Pump.Speed2".
        for (int number = 1; !isFree(id); ++number)
            id.setString(text + QString::number(number));
        return id;
    }
    [[nodiscard]] UaNodeId freeNumber(const ZuVideNode *node)
    {
        const UaNodeId first = FormerNodeIds::findOrNext(node, m_iNamespace);
        if (first.identifierType() == UaNodeId::Numeric && !m_setTaken.contains(first))
            return first;
        // A reference into the hash, so the number reached is kept for the next node of this
        // class. That one finds it among the taken ones and goes on from the number after it.
        UaNodeId &id = m_mapNumbers[node->nodeClass()];
        if (id.isNull())
            id = ZuVideNode::nextNodeId(node->nodeClass(), m_iNamespace);
        while (m_setTaken.contains(id))
            id = { FormerNodeIds::nextNumber(id.numeric() + 1, m_iNamespace), m_iNamespace };
        return id;
    }

    quint16 m_iNamespace;
    QList<Child> m_lstChildren;
    std::set<UaNodeId> m_setNodes;
    std::set<UaNodeId> m_setTaken;
    QMap<UaNodeId, UaNodeId> m_mapNewIds;
    QHash<int, UaNodeId> m_mapNumbers;
};

} // namespace

bool Instantiator::hasFittingNodeIds(ZuVideNode *node)
{
    return ChildNodeIds(node).newIds().isEmpty();
}

std::optional<quint16> Instantiator::recalculateNodeIds(ZuVideNode *node)
{
    const quint16 model = node->nodeId().namespaceIndex();
    const QMap<UaNodeId, UaNodeId> newIds = ChildNodeIds(node).newIds();
    // Asked before anything changes. If a locked model is named, the NodeIds stay and its index is
    // returned; an empty result means that they were changed.
    const std::optional<quint16> locked = ModelUpdate::lockedModelNaming(model, newIds);
    if (!locked)
        ModelUpdate::changeNodeIds(model, newIds);
    return locked;
}
