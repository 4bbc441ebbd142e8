/*
 * Holds the two ends of a link as guarded pointers, which turn null when a node is deleted.
 * Neither the constructors nor decode() enter the link in the nodes' lists, so the caller does
 * that; the destructor takes it out of both.
 */
#include "internalreference.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "nodes/nodechanges.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

InternalReference::InternalReference() = default;

InternalReference::InternalReference(ZuVideNode *source, ZuVideNode *target,
                                     InternalReferenceType type)
    : m_pSource(source)
    , m_pTarget(target)
    , m_eType(type)
{}

InternalReference::~InternalReference()
{
    // Noted only when both ends still exist, since their NodeIds are read from the nodes.
    if (m_pSource && m_pTarget)
        NodeChanges::note(m_pSource->nodeId(), m_pTarget->nodeId());
    if (m_pSource)
        m_pSource->removeInternalReference(this);
    if (m_pTarget)
        m_pTarget->removeInternalReference(this);
}

ZuVideNode *InternalReference::source() const
{
    return m_pSource;
}

ZuVideNode *InternalReference::target() const
{
    return m_pTarget;
}

UaNodeId InternalReference::sourceNodeId() const
{
    return m_pSource ? m_pSource->nodeId() : UaNodeId();
}

UaNodeId InternalReference::targetNodeId() const
{
    return m_pTarget ? m_pTarget->nodeId() : UaNodeId();
}

void InternalReference::encode(AbstractEncoder *encoder) const
{
    // The getters are virtual, so a derived link can also write the NodeId of an end that is not
    // loaded.
    encoder->writeNodeId(u"Source"_s, sourceNodeId());
    encoder->writeNodeId(u"Target"_s, targetNodeId());
    encoder->writeInt32(u"ReferenceType"_s, m_eType);
}

void InternalReference::decode(AbstractDecoder *decoder)
{
    UaNodeId sourceId;
    UaNodeId targetId;
    int type = m_eType;
    decoder->readNodeId(u"Source"_s, sourceId);
    decoder->readNodeId(u"Target"_s, targetId);
    decoder->readInt32(u"ReferenceType"_s, type);
    // The nodes have to be loaded by now: an end that is not found stays null, and its NodeId is
    // not kept.
    m_pSource = ZuVideNode::findNode(sourceId);
    m_pTarget = ZuVideNode::findNode(targetId);
    m_eType = InternalReferenceType(type);
}

#include "moc_internalreference.cpp"
