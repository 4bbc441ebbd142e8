/*
 * Lets all who wait for a NodeId share one flag, so that find() only tests a bool until
 * nodeRegistered() sets it.
 */
#include "pendingnode.h"

#include "nodes/renumbering.h"
#include "nodes/zuvidenode.h"

namespace {

QMap<UaNodeId, std::weak_ptr<bool>> &awaitedNodes()
{
    static QMap<UaNodeId, std::weak_ptr<bool>> s_mapAwaited;
    return s_mapAwaited;
}

} // namespace

ZuVideNode *PendingNode::find()
{
    if (m_nodeId.isNull() || (m_pArrived && !*m_pArrived))
        return nullptr;
    if (ZuVideNode *node = ZuVideNode::findNode(m_nodeId))
        return node;

    // The map holds the flag weakly: it lives only as long as a PendingNode waits.
    std::weak_ptr<bool> &awaited = awaitedNodes()[m_nodeId];
    m_pArrived = awaited.lock();
    if (!m_pArrived) {
        m_pArrived = std::make_shared<bool>(false);
        awaited = m_pArrived;
    }
    return nullptr;
}

void PendingNode::changeId(const Renumbering &renumbering)
{
    UaNodeId id = m_nodeId;
    // Starts anew without a flag, because the old one belongs to the old NodeId.
    if (renumbering.apply(id))
        *this = PendingNode(id);
}

void PendingNode::nodeRegistered(const UaNodeId &nodeId)
{
    QMap<UaNodeId, std::weak_ptr<bool>> &awaited = awaitedNodes();
    if (awaited.isEmpty())
        return;
    if (const std::shared_ptr<bool> arrived = awaited.take(nodeId).lock())
        *arrived = true;
}
