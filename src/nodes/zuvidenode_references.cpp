/*
 * Adds, finds and removes the references in a node's list and keeps both ends in step. Two
 * existing ends normally share one UaReference; an end known by NodeId alone is held in a
 * UaDanglingReference. New objects go through offerReference(), which keeps them as soon as one
 * end lists them, whereas removeReference() takes an object off the list and leaves deletion to
 * the caller. Both adding and removing report the reference type to TypeHierarchy, whose answers
 * depend on it.
 */
#include "nodes/nodechanges.h"
#include "nodes/typehierarchy.h"
#include "nodes/uadanglingreference.h"
#include "nodes/zuvidenode.h"

#include <QSet>

// What a node does with its list of references.

/// Lets the ends list a new reference; it is deleted when they know the connection already. The
/// second end may be null.
static void offerReference(UaReference *reference, ZuVideNode *first, ZuVideNode *second)
{
    const bool isListed = first->addReference(reference);
    // The second end is asked first in this line so that || cannot skip it when the first end has
    // taken the reference.
    if ((second && second->addReference(reference)) || isListed)
        NodeChanges::note(reference->sourceNodeId(), reference->targetNodeId());
    else
        delete reference;
}

bool ZuVideNode::addReference(UaReference *reference)
{
    // Has to be read before source() and target() are called, since these can enter the reference
    // into this very list.
    const bool wasListed = m_references.contains(reference);
    const bool startsHere = reference->source() == this;
    ZuVideNode *target = reference->target();
    if (!wasListed && m_references.contains(reference))
        return true; // an end that was pending until now has entered it

    // Compares the three ids, so a separate object for the same connection is found as well; the
    // new one is then refused with false and stays the caller's.
    UaReference *equal = m_references.find(reference->sourceNodeId(), reference->targetNodeId(),
                                           reference->referenceType());
    TypeHierarchy::referenceChanged(reference->referenceType());
    if (equal) {
        if (startsHere && target) // its name may have been unknown before
            m_references.moveByTargetName(equal, target);
        return false;
    }
    if (startsHere)
        m_references.insertByTargetName(reference, target);
    else
        m_references.append(reference);
    return true;
}

void ZuVideNode::addReference(ZuVideNode *target, const UaNodeId &referenceType)
{
    offerReference(new UaReference(this, target, referenceType), this, target);
}

void ZuVideNode::addReference(const UaNodeId &targetId, const UaNodeId &referenceType)
{
    if (targetId == m_nodeId)
        return;
    if (ZuVideNode *target = findNode(targetId))
        addReference(target, referenceType);
    else
        offerReference(new UaDanglingReference(this, targetId, referenceType), this, nullptr);
}

void ZuVideNode::addInverseReference(const UaNodeId &sourceId, const UaNodeId &referenceType)
{
    if (sourceId == m_nodeId)
        return;
    if (ZuVideNode *source = findNode(sourceId))
        offerReference(new UaReference(source, this, referenceType), this, source);
    else
        offerReference(new UaDanglingReference(sourceId, this, referenceType), this, nullptr);
}

void ZuVideNode::removeReference(UaReference *reference)
{
    // Stops when the reference was not listed, so TypeHierarchy hears of real removals alone. The
    // object is not deleted.
    if (m_bDestroying || !m_references.remove(reference))
        return;
    TypeHierarchy::referenceChanged(reference->referenceType());
}

UaReference *ZuVideNode::removeReference(const UaNodeId &nodeId, const UaNodeId &referenceType,
                                         bool inverse)
{
    if (m_bDestroying)
        return nullptr;
    UaReference *found = reference(nodeId, referenceType, inverse);
    if (found)
        removeReference(found);
    return found;
}

UaReference *ZuVideNode::reference(const UaNodeId &nodeId, const UaNodeId &referenceType,
                                   bool inverse) const
{
    UaReference *found = inverse ? m_references.find(nodeId, m_nodeId, referenceType)
                                 : m_references.find(m_nodeId, nodeId, referenceType);
    // Matching ids are not enough: the end that should be here must be this very object.
    if (!found || (inverse ? found->target() : found->source()) != this)
        return nullptr;
    return found;
}

void ZuVideNode::dropReference(UaReference *reference, const UaNodeId &otherId, bool inverse)
{
    // When this node listed the object itself, nothing more is to do. Otherwise it may hold a
    // twin, an equal reference with an object of its own, which is looked up by the id of the
    // other end; with a null id the search is skipped.
    if (m_bDestroying || m_references.remove(reference) || otherId.isNull())
        return;
    UaReference *twin = removeReference(otherId, reference->referenceType(), inverse);
    // A twin that is already being destroyed must not be deleted a second time.
    if (twin && !twin->m_bDestroying)
        delete twin;
}

void ZuVideNode::appendReference(UaReference *reference)
{
    // No check for an equal reference is made, so callers must have ruled one out.
    m_references.append(reference);
    TypeHierarchy::referenceChanged(reference->referenceType());
}

void ZuVideNode::targetArrived(const UaReference *reference)
{
    // The place in the list depends on the target's name, which could not be known while the
    // target was pending.
    if (m_references.contains(reference))
        m_references.forgetOrder();
}

bool ZuVideNode::hasHierarchicalReference() const
{
    for (qsizetype i = 0; i < m_references.size(); ++i) {
        const UaReference *reference = m_references.at(i);
        if (reference && reference->isHierarchical() && reference->source() == this)
            return true;
    }
    return false;
}

bool ZuVideNode::isHierarchicalReferenced() const
{
    for (qsizetype i = 0; i < m_references.size(); ++i) {
        const UaReference *reference = m_references.at(i);
        if (reference && reference->isHierarchical() && reference->target() == this)
            return true;
    }
    return false;
}

QList<ZuVideNode *> ZuVideNode::referencedNodes() const
{
    QList<ZuVideNode *> result;
    QSet<ZuVideNode *> known;
    for (const QPointer<UaReference> &reference : references()) {
        ZuVideNode *other = reference->source();
        if (other == this)
            other = reference->target();
        if (known.contains(other))
            continue;
        known.insert(other);
        result.append(other);
    }
    return result;
}

void ZuVideNode::deleteReferences()
{
    for (const QPointer<UaReference> &reference : references()) {
        const bool startsHere = reference->source() == this;
        ZuVideNode *other = startsHere ? reference->target() : reference->source();
        if (!other)
            continue;
        // startsHere serves as inverse, because a reference that starts here is an incoming one
        // for the neighbour. The objects in this node's own list are not deleted.
        const UaReference *removed
            = other->removeReference(m_nodeId, reference->referenceType(), startsHere);
        if (removed && !m_references.contains(removed))
            delete removed; // the neighbour had an object of its own
    }
}

void ZuVideNode::recurveReferences(const ZuVideNode *from, ZuVideNode *to)
{
    for (const QPointer<UaReference> &old : from->references()) {
        const UaNodeId type = old->referenceType();
        const bool startsHere = old->source() == from;
        ZuVideNode *other = startsHere ? old->target() : old->source();
        UaReference *reference = nullptr;
        if (other) {
            // Takes the old object off the neighbour's list before the new one is offered; the
            // list of from is not touched.
            other->removeReference(old);
            reference
                = startsHere ? new UaReference(to, other, type) : new UaReference(other, to, type);
        } else {
            // Without the other node, its NodeId is carried over from the old reference, so the
            // new one waits for the same node.
            reference = startsHere ? new UaDanglingReference(to, old->targetNodeId(), type)
                                   : new UaDanglingReference(old->sourceNodeId(), to, type);
        }
        offerReference(reference, to, other);
    }
}
