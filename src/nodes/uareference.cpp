/*
 * Links two nodes with a typed reference and keeps both of them and TypeHierarchy informed. The
 * ends are QPointers, so an end that has been deleted reads as null and its NodeId as a default
 * one. Encoding stores three NodeIds; decoding looks the ends up among the registered nodes, which
 * therefore have to exist first.
 */
#include "uareference.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "nodes/nodechanges.h"
#include "nodes/referencelist.h"
#include "nodes/typehierarchy.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

UaReference::UaReference(QObject *parent)
    : QObject(parent)
{}

UaReference::UaReference(ZuVideNode *source, ZuVideNode *target, const UaNodeId &referenceType)
    : m_pSource(source)
    , m_pTarget(target)
    , m_referenceType(referenceType)
{}

UaReference::~UaReference()
{
    // Does nothing when a derived destructor has already called it.
    leaveNodes();
}

ZuVideNode *UaReference::source() const
{
    return m_pSource;
}

ZuVideNode *UaReference::target() const
{
    return m_pTarget;
}

UaNodeId UaReference::sourceNodeId() const
{
    return m_pSource ? m_pSource->nodeId() : UaNodeId();
}

UaNodeId UaReference::targetNodeId() const
{
    return m_pTarget ? m_pTarget->nodeId() : UaNodeId();
}

void UaReference::setReferenceType(const UaNodeId &referenceType)
{
    // Reported for the former and the new type, since one loses a reference and the other gains
    // it.
    TypeHierarchy::referenceChanged(m_referenceType);
    m_referenceType = referenceType;
    TypeHierarchy::referenceChanged(m_referenceType);
    ReferenceList::identifiersChanged();
}

bool UaReference::isHierarchical() const
{
    return TypeHierarchy::isHierarchical(m_referenceType);
}

bool UaReference::createsAddressSpace() const
{
    return TypeHierarchy::createsAddressSpace(m_referenceType);
}

bool UaReference::operator==(const UaReference &other) const
{
    // Goes through the virtual source() and target(), so a derived class may find its ends in its
    // own way. The origin does not count.
    return m_referenceType == other.m_referenceType && source() == other.source()
        && target() == other.target();
}

void UaReference::encode(AbstractEncoder *encoder) const
{
    encoder->writeNodeId(u"Source"_s, sourceNodeId());
    encoder->writeNodeId(u"Target"_s, targetNodeId());
    encoder->writeNodeId(u"ReferenceType"_s, m_referenceType);
}

void UaReference::decode(AbstractDecoder *decoder)
{
    UaNodeId sourceId;
    UaNodeId targetId;
    decoder->readNodeId(u"Source"_s, sourceId);
    decoder->readNodeId(u"Target"_s, targetId);
    decoder->readNodeId(u"ReferenceType"_s, m_referenceType);
    // Null for an unknown NodeId, which is not kept here: sourceNodeId() then gives a default one.
    m_pSource = ZuVideNode::findNode(sourceId);
    m_pTarget = ZuVideNode::findNode(targetId);
}

void UaReference::leaveNodes()
{
    if (m_bDestroying)
        return;
    // Set before the nodes are told, so that a call that comes back here through them ends at
    // once.
    m_bDestroying = true;
    TypeHierarchy::referenceChanged(m_referenceType);

    // One connection may have an object for each end: then the other one goes too.
    const bool isListed = m_iPositionAtSource >= 0 || m_iPositionAtTarget >= 0;
    // NOLINTBEGIN(*VirtualCall): a derived class comes here from its own destructor
    const UaNodeId sourceId = isListed ? sourceNodeId() : UaNodeId();
    const UaNodeId targetId = isListed ? targetNodeId() : UaNodeId();
    // NOLINTEND(*VirtualCall)
    if (isListed)
        NodeChanges::noteParted(sourceId, targetId);
    // Both ids were read before this, as an end may become null while the nodes drop the
    // reference.
    if (m_pSource)
        m_pSource->dropReference(this, targetId, false);
    if (m_pTarget)
        m_pTarget->dropReference(this, sourceId, true);
}

#include "moc_uareference.cpp"
