/*
 * Links two nodes of which one may not be loaded yet. source() and target() look the missing end
 * up by its NodeId at each call until it is found, then keep the pointer and enter the link at
 * that node. The NodeId getters never start such a search.
 */
#include "internaldanglingreference.h"

#include "nodes/renumbering.h"
#include "nodes/zuvidenode.h"

InternalDanglingReference::InternalDanglingReference(ZuVideNode *source, const UaNodeId &targetId,
                                                     InternalReferenceType type)
    : InternalReference(source, nullptr, type)
    , m_targetId(targetId)
{}

InternalDanglingReference::InternalDanglingReference(const UaNodeId &sourceId, ZuVideNode *target,
                                                     InternalReferenceType type)
    : InternalReference(nullptr, target, type)
    , m_sourceId(sourceId)
{}

ZuVideNode *InternalDanglingReference::source() const
{
    if (!m_pSource) {
        if (ZuVideNode *node = ZuVideNode::findNode(m_sourceId)) {
            // The pointer has to be set before the link enters the node's list, because
            // listPosition() compares m_pSource with the node to choose between the two positions.
            m_pSource = node;
            node->addInternalReference(const_cast<InternalDanglingReference *>(this));
        }
    }
    return m_pSource;
}

ZuVideNode *InternalDanglingReference::target() const
{
    if (!m_pTarget) {
        if (ZuVideNode *node = ZuVideNode::findNode(m_targetId)) {
            m_pTarget = node;
            node->addInternalReference(const_cast<InternalDanglingReference *>(this));
        }
    }
    return m_pTarget;
}

UaNodeId InternalDanglingReference::sourceNodeId() const
{
    // A loaded node is asked itself, as its NodeId may have changed since the link was made.
    return m_pSource ? InternalReference::sourceNodeId() : m_sourceId;
}

UaNodeId InternalDanglingReference::targetNodeId() const
{
    return m_pTarget ? InternalReference::targetNodeId() : m_targetId;
}

void InternalDanglingReference::changePendingIds(const Renumbering &renumbering)
{
    renumbering.apply(m_sourceId);
    renumbering.apply(m_targetId);
}
