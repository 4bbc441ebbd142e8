#include "internaldanglingreference.h"

#include "nodes/zuvidenode.h"

InternalDanglingReference::InternalDanglingReference(ZuVideNode *source, const UaNodeId &targetId,
                                                     InternalReferenceType type)
    : InternalReference(source, nullptr, type)
    , m_pendingTarget(targetId)
{}

InternalDanglingReference::InternalDanglingReference(const UaNodeId &sourceId, ZuVideNode *target,
                                                     InternalReferenceType type)
    : InternalReference(nullptr, target, type)
    , m_pendingSource(sourceId)
{}

ZuVideNode *InternalDanglingReference::source() const
{
    if (!m_pSource) {
        if (ZuVideNode *node = m_pendingSource.find()) {
            m_pSource = node;
            node->addInternalReference(const_cast<InternalDanglingReference *>(this));
        }
    }
    return m_pSource;
}

ZuVideNode *InternalDanglingReference::target() const
{
    if (!m_pTarget) {
        if (ZuVideNode *node = m_pendingTarget.find()) {
            m_pTarget = node;
            node->addInternalReference(const_cast<InternalDanglingReference *>(this));
        }
    }
    return m_pTarget;
}

UaNodeId InternalDanglingReference::sourceNodeId() const
{
    return m_pSource ? InternalReference::sourceNodeId() : m_pendingSource.nodeId();
}

UaNodeId InternalDanglingReference::targetNodeId() const
{
    return m_pTarget ? InternalReference::targetNodeId() : m_pendingTarget.nodeId();
}

void InternalDanglingReference::changePendingIds(const Renumbering &renumbering)
{
    m_pendingSource.changeId(renumbering);
    m_pendingTarget.changeId(renumbering);
}
