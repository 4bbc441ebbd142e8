/*
 * Stands for a reference with one or both ends known by NodeId, and finds the nodes on demand.
 * source() and target() repeat the lookup until it succeeds, then keep the pointer and enter the
 * reference at the node found. Until then the NodeId getters answer with the pending id.
 */
#include "uadanglingreference.h"

#include "nodes/renumbering.h"
#include "nodes/zuvidenode.h"

UaDanglingReference::UaDanglingReference(ZuVideNode *source, const UaNodeId &targetId,
                                         const UaNodeId &referenceType)
    : UaReference(source, nullptr, referenceType)
    , m_targetId(targetId)
{}

UaDanglingReference::UaDanglingReference(const UaNodeId &sourceId, ZuVideNode *target,
                                         const UaNodeId &referenceType)
    : UaReference(nullptr, target, referenceType)
    , m_sourceId(sourceId)
{}

UaDanglingReference::UaDanglingReference(const UaNodeId &sourceId, const UaNodeId &targetId,
                                         const UaNodeId &referenceType)
    : UaReference(nullptr, nullptr, referenceType)
    , m_sourceId(sourceId)
    , m_targetId(targetId)
{}

UaDanglingReference::~UaDanglingReference()
{
    // Looked up directly, because source() and target() would enter the dying reference at the
    // node.
    if (!m_pSource)
        m_pSource = ZuVideNode::findNode(m_sourceId);
    if (!m_pTarget)
        m_pTarget = ZuVideNode::findNode(m_targetId);
    leaveNodes(); // while the pending NodeIds are still known
}

ZuVideNode *UaDanglingReference::source() const
{
    if (!m_pSource) {
        if (ZuVideNode *node = ZuVideNode::findNode(m_sourceId)) {
            // Set before addReference(), so that a call of source() from there returns at once and
            // does not enter the reference again.
            m_pSource = node;
            node->addReference(const_cast<UaDanglingReference *>(this));
        }
    }
    return m_pSource;
}

ZuVideNode *UaDanglingReference::target() const
{
    if (!m_pTarget) {
        if (ZuVideNode *node = ZuVideNode::findNode(m_targetId)) {
            m_pTarget = node;
            // Reads the member and not source(), so asking for the target does not resolve the
            // other end as well.
            if (m_pSource)
                m_pSource->targetArrived(this);
            node->addReference(const_cast<UaDanglingReference *>(this));
        }
    }
    return m_pTarget;
}

UaNodeId UaDanglingReference::sourceNodeId() const
{
    return m_pSource ? UaReference::sourceNodeId() : m_sourceId;
}

UaNodeId UaDanglingReference::targetNodeId() const
{
    return m_pTarget ? UaReference::targetNodeId() : m_targetId;
}

void UaDanglingReference::changePendingIds(const Renumbering &renumbering)
{
    // An end that has its node takes its NodeId from there, so a change here shows only for
    // pending ends.
    renumbering.apply(m_sourceId);
    renumbering.apply(m_targetId);
}
