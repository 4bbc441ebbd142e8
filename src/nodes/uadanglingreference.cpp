#include "uadanglingreference.h"

#include "nodes/zuvidenode.h"

UaDanglingReference::UaDanglingReference(ZuVideNode *source, const UaNodeId &targetId,
                                         const UaNodeId &referenceType)
    : UaReference(source, nullptr, referenceType)
    , m_pendingTarget(targetId)
{}

UaDanglingReference::UaDanglingReference(const UaNodeId &sourceId, ZuVideNode *target,
                                         const UaNodeId &referenceType)
    : UaReference(nullptr, target, referenceType)
    , m_pendingSource(sourceId)
{}

UaDanglingReference::UaDanglingReference(const UaNodeId &sourceId, const UaNodeId &targetId,
                                         const UaNodeId &referenceType)
    : UaReference(nullptr, nullptr, referenceType)
    , m_pendingSource(sourceId)
    , m_pendingTarget(targetId)
{}

UaDanglingReference::~UaDanglingReference()
{
    if (!m_pSource)
        m_pSource = m_pendingSource.find();
    if (!m_pTarget)
        m_pTarget = m_pendingTarget.find();
    leaveNodes(); // while the pending NodeIds are still known
}

ZuVideNode *UaDanglingReference::source() const
{
    if (!m_pSource) {
        if (ZuVideNode *node = m_pendingSource.find()) {
            m_pSource = node;
            node->addReference(const_cast<UaDanglingReference *>(this));
        }
    }
    return m_pSource;
}

ZuVideNode *UaDanglingReference::target() const
{
    if (!m_pTarget) {
        if (ZuVideNode *node = m_pendingTarget.find()) {
            m_pTarget = node;
            if (m_pSource)
                m_pSource->targetArrived(this);
            node->addReference(const_cast<UaDanglingReference *>(this));
        }
    }
    return m_pTarget;
}

UaNodeId UaDanglingReference::sourceNodeId() const
{
    return m_pSource ? UaReference::sourceNodeId() : m_pendingSource.nodeId();
}

UaNodeId UaDanglingReference::targetNodeId() const
{
    return m_pTarget ? UaReference::targetNodeId() : m_pendingTarget.nodeId();
}

void UaDanglingReference::changePendingIds(const Renumbering &renumbering)
{
    m_pendingSource.changeId(renumbering);
    m_pendingTarget.changeId(renumbering);
}
