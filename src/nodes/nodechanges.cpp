/*
 * Links the NodeChanges that exist into a stack, from the innermost through m_pOuter to the
 * outermost, and tells each of them of every noted change. A record begun inside another thus sees
 * only its own part, while the outer one misses nothing. Which references came or went is kept by
 * the outermost alone, where areNewlyJoined() looks it up.
 */
#include "nodechanges.h"

#include "nodes/zuvidenode.h"

#include <utility>

NodeChanges *NodeChanges::ms_pInnermost = nullptr;

NodeChanges::NodeChanges()
    : m_pOuter(std::exchange(ms_pInnermost, this))
{}

NodeChanges::~NodeChanges()
{
    // Walks to the link that points here, so an object may also go while inner ones still exist.
    NodeChanges **place = &ms_pInnermost;
    while (*place != this)
        place = &(*place)->m_pOuter;
    *place = m_pOuter;
}

void NodeChanges::note(const UaNodeId &source, const UaNodeId &target)
{
    note(source, target, true);
}

void NodeChanges::noteParted(const UaNodeId &source, const UaNodeId &target)
{
    note(source, target, false);
}

void NodeChanges::note(const UaNodeId &source, const UaNodeId &target, bool joins)
{
    // A reference from namespace 1 to namespace 3 counts for model 3.
    const quint16 model = qMax(source.namespaceIndex(), target.namespaceIndex());
    for (NodeChanges *changes = ms_pInnermost; changes; changes = changes->m_pOuter) {
        changes->m_setNodes.insert(source);
        // Equal ends mean a change of the node itself, not a reference.
        if (!changes->m_pOuter && source != target)
            changes->m_lstJoined.append({ { source, target }, joins });
        if (!changes->m_lstModels.contains(model))
            changes->m_lstModels.append(model);
    }
}

bool NodeChanges::contains(const ZuVideNode *node) const
{
    return m_setNodes.contains(node->nodeId());
}

bool NodeChanges::hasNewPlace(const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    return parent && areNewlyJoined(parent->nodeId(), node->nodeId());
}

bool NodeChanges::areNewlyJoined(const UaNodeId &source, const UaNodeId &target)
{
    NodeChanges *changes = ms_pInnermost;
    while (changes && changes->m_pOuter)
        changes = changes->m_pOuter;
    if (!changes)
        return false;
    // Noting only appends; the hashing waits until somebody asks. The first entry for a pair wins:
    // a reference that was removed and then added again has false first, and so isn't new.
    for (const auto &[ends, joins] : std::exchange(changes->m_lstJoined, {})) {
        if (!changes->m_mapJoined.contains(ends))
            changes->m_mapJoined.insert(ends, joins);
    }
    return changes->m_mapJoined.value({ source, target });
}

QList<ZuVideNode *> NodeChanges::changedAmong(QList<ZuVideNode *> nodes) const
{
    if (nodes.isEmpty())
        return nodes; // thousands of others may have changed
    QSet<const ZuVideNode *> changed;
    for (const UaNodeId &id : m_setNodes) {
        // What is gone has left a change where it hung.
        const ZuVideNode *node = ZuVideNode::findNode(id);
        // Stops at a node that is already in the set, as its parents are in there, too.
        for (; node && !changed.contains(node); node = node->modelParent())
            changed.insert(node);
    }
    nodes.removeIf([&changed](const ZuVideNode *node) { return !changed.contains(node); });
    return nodes;
}
