/*
 * Holds the references of one node, roughly sorted by the names of their targets, and answers
 * searches in long lists from caches. Lists of up to ShortList entries are simply walked. For
 * longer ones there are a hash index over source, target and type, a list of the forward
 * references of certain types, and a list of stragglers, the entries out of order. Index and
 * singles are built at first need and hold only while ms_iIdentifierVersion stays the same;
 * noteNew() and remove() keep them in step with the list.
 */
#include "referencelist.h"

#include "core/uanodeidhash.h"
#include "nodes/zuvidenode.h"

#include <algorithm>
#include <utility>

// The list is not simply sorted: exports and generated code show its order, and where one of
// several references counts, the first does. A new one goes in front of the first greater target,
// whatever stands behind that; what ends at the owner, or came before its target, stays where it
// is. Most of this file only finds that place without a walk.

quint64 ReferenceList::ms_iIdentifierVersion = 1;

namespace {

size_t hashOf(const UaNodeId &sourceId, const UaNodeId &targetId, const UaNodeId &referenceType)
{
    // Each hash seeds the next, so the two ends aren't interchangeable.
    return qHash(sourceId, qHash(targetId, qHash(referenceType)));
}

size_t hashOf(const UaReference *reference)
{
    return hashOf(reference->sourceNodeId(), reference->targetNodeId(), reference->referenceType());
}

bool matches(const UaReference *reference, const UaNodeId &sourceId, const UaNodeId &targetId,
             const UaNodeId &referenceType)
{
    return reference->referenceType() == referenceType && reference->sourceNodeId() == sourceId
        && reference->targetNodeId() == targetId;
}

// The types that findForward() looks up in m_lstSingles; for others it walks the list.
bool isSingle(const UaNodeId &referenceType)
{
    return referenceType == BaseNodeId::HasTypeDefinition
        || referenceType == BaseNodeId::HasModellingRule
        || referenceType == BaseNodeId::HasModelParent;
}

/// Whether the target is known and has a greater name.
bool isGreater(const UaReference *reference, const QString &name)
{
    const ZuVideNode *target = reference ? reference->target() : nullptr;
    // An equal name isn't greater, so a new reference goes behind those whose targets have the
    // same name, "pump" behind "Pump" included.
    return target && target->displayName().text().compare(name, Qt::CaseInsensitive) > 0;
}

} // namespace

const QList<QPointer<UaReference>> ReferenceList::outgoing() const
{
    if (!m_lstOutgoing) {
        QList<QPointer<UaReference>> found;
        for (const QPointer<UaReference> &reference : entries()) {
            if (reference && reference->source() == m_links.owner())
                found.append(reference);
        }
        m_lstOutgoing = found;
    }
    return *m_lstOutgoing;
}

UaReference *ReferenceList::find(const UaNodeId &sourceId, const UaNodeId &targetId,
                                 const UaNodeId &referenceType) const
{
    if (size() <= LinkList<UaReference>::ShortList) {
        for (qsizetype i = 0; i < size(); ++i) {
            UaReference *reference = at(i);
            if (reference && matches(reference, sourceId, targetId, referenceType))
                return reference;
        }
        return nullptr;
    }

    if (!isIndexed())
        buildIndex();
    // The index returns equal hashes in no useful order, and different references may share a
    // hash. Hence each is compared in full and the one that stands first in the list wins, as in
    // the walk above.
    UaReference *first = nullptr;
    const auto [begin, end] = m_index.equal_range(hashOf(sourceId, targetId, referenceType));
    for (auto it = begin; it != end; ++it) {
        if (matches(*it, sourceId, targetId, referenceType)
            && (!first || m_links.position(*it) < m_links.position(first)))
            first = *it;
    }
    return first;
}

UaReference *ReferenceList::findForward(const UaNodeId &referenceType) const
{
    if (size() <= LinkList<UaReference>::ShortList || !isSingle(referenceType)) {
        for (qsizetype i = 0; i < size(); ++i) {
            UaReference *reference = at(i);
            if (reference && reference->referenceType() == referenceType
                && reference->source() == m_links.owner())
                return reference;
        }
        return nullptr;
    }

    // The counter starts at 1, and clear() sets the version here to 0, which marks the singles as
    // not built.
    if (m_iSinglesVersion != ms_iIdentifierVersion) {
        m_lstSingles.clear();
        for (qsizetype i = 0; i < size(); ++i) {
            if (UaReference *reference = at(i))
                noteSingle(reference);
        }
        m_iSinglesVersion = ms_iIdentifierVersion;
    }
    // The singles stand in the order in which they were noted. One that was inserted at the front
    // of the list later is at the end here, so the positions decide.
    UaReference *first = nullptr;
    for (UaReference *reference : std::as_const(m_lstSingles)) {
        if (reference->referenceType() == referenceType
            && (!first || m_links.position(reference) < m_links.position(first)))
            first = reference;
    }
    return first;
}

void ReferenceList::append(UaReference *reference)
{
    // Has to come before the reference is linked, or the last entry in order could be the
    // reference itself.
    if (m_bOrdered) {
        const qsizetype last = lastInOrder(size() - 1);
        follow(reference, last < 0 ? nullptr : at(last));
    }
    m_links.append(reference);
    noteNew(reference);
}

void ReferenceList::insertByTargetName(UaReference *reference, const ZuVideNode *target)
{
    // The order needs no new check: nothing in front of this position has a greater name, and a
    // smaller name further back already stood behind a greater one, so it is a straggler by now.
    m_links.insert(positionForTarget(target), reference);
    noteNew(reference);
}

bool ReferenceList::remove(UaReference *reference)
{
    return remove(reference, true);
}

void ReferenceList::moveByTargetName(UaReference *reference, const ZuVideNode *target)
{
    if (takeOut(reference))
        sortIn(reference, target);
}

void ReferenceList::sortIn(UaReference *reference, const ZuVideNode *target)
{
    reference->target(); // looked up while it is not listed, so that the order stays known
    insertByTargetName(reference, target);
}

bool ReferenceList::remove(UaReference *reference, bool mayLeaveHole)
{
    if (!m_links.remove(reference, mayLeaveHole))
        return false;
    // The caches hold plain pointers, so a removed reference must leave all of them, or a later
    // search would use it after it is deleted.
    forgetOutgoingWith(reference);
    m_lstStragglers.removeOne(reference);
    m_lstSingles.removeOne(reference);
    // It hashes differently once an end that no longer listed it is deleted.
    if (isIndexed() && m_index.remove(hashOf(reference), reference) == 0)
        m_iIndexVersion = 0;
    return true;
}

void ReferenceList::clear()
{
    m_links.clear();
    m_lstOutgoing.reset();
    m_lstStragglers.clear();
    m_index.clear();
    // Version 0 makes the next search in a long list build the index again.
    m_iIndexVersion = 0;
    m_lstSingles.clear();
    m_iSinglesVersion = 0;
}

qsizetype ReferenceList::positionForTarget(const ZuVideNode *target) const
{
    // Without a target there is no name to compare, and the reference goes to the front.
    if (!target)
        return 0;
    const QString name = target->displayName().text();
    if (size() <= LinkList<UaReference>::ShortList || !isOrdered()) {
        qsizetype position = 0;
        while (position < size() && !isGreater(at(position), name))
            ++position;
        return position;
    }

    // Binary search among the entries in order. If the middle is a straggler, the nearest entry in
    // order before it decides; if there is none from begin on, that half has nothing to offer.
    // Take the names A, D, B, E with B as the straggler, and C to insert: middle 2 falls back to
    // D, which is greater, so end is 1; middle 0 is A, so begin is 1. C goes in front of D.
    qsizetype begin = 0;
    qsizetype end = size();
    while (begin < end) {
        const qsizetype middle = (begin + end) / 2;
        const qsizetype inOrder = lastInOrder(middle);
        if (inOrder >= begin && isGreater(at(inOrder), name))
            end = inOrder;
        else
            begin = middle + 1;
    }
    // A straggler stays listed when the greater entry before it is removed, and may then be the
    // first greater one itself. With A, D, G and D as the straggler, the search for C ends at G,
    // position 2; D corrects that to 1.
    for (const UaReference *straggler : std::as_const(m_lstStragglers)) {
        if (isGreater(straggler, name))
            begin = std::min(begin, m_links.position(straggler));
    }
    return begin;
}

bool ReferenceList::isOrdered() const
{
    // The loop below hands each entry to follow(), which dereferences it, so the holes have to be
    // closed first.
    m_links.closeHoles();
    if (m_bOrderKnown)
        return m_bOrdered;
    m_bOrderKnown = true;
    m_bOrdered = true;
    m_lstStragglers.clear();
    const UaReference *last = nullptr;
    // follow() clears m_bOrdered once there are too many stragglers, which ends the loop. A list
    // with a few of them still counts as ordered.
    for (qsizetype i = 0; i < size() && m_bOrdered; ++i) {
        if (follow(at(i), last))
            last = at(i);
    }
    return m_bOrdered;
}

/// The nearest entry from the index to the front that is no straggler; -1 when there is none.
qsizetype ReferenceList::lastInOrder(qsizetype index) const
{
    // Passes over holes, too. The search through the stragglers stays short, since their number is
    // limited while the list counts as ordered.
    while (index >= 0 && (!at(index) || m_lstStragglers.contains(at(index))))
        --index;
    return index;
}

/// Takes note of an entry behind all others, of which the last one in order is given. False for a
/// straggler.
bool ReferenceList::follow(const UaReference *reference, const UaReference *last) const
{
    // An entry without a target belongs at the front, so any earlier one with a target makes it a
    // straggler.
    const ZuVideNode *target = reference->target();
    const auto isGreaterThanIt = [target](const UaReference *other) {
        return target ? isGreater(other, target->displayName().text()) : other->target() != nullptr;
    };
    // Comparing with the last one in order isn't enough: if F is removed from A, F, D, the
    // straggler D is greater than a new B, though A isn't.
    if (!(last && isGreaterThanIt(last)) && std::ranges::none_of(m_lstStragglers, isGreaterThanIt))
        return true;
    m_lstStragglers.append(reference);
    // Beyond this number, positionForTarget() walks the whole list instead.
    m_bOrdered = m_lstStragglers.size() <= LinkList<UaReference>::ShortList;
    return false;
}

void ReferenceList::noteNew(UaReference *reference)
{
    // Caches of an older version are left as they are, because the next search that needs them
    // builds them anew.
    forgetOutgoingWith(reference);
    if (isIndexed())
        m_index.insert(hashOf(reference), reference);
    if (m_iSinglesVersion == ms_iIdentifierVersion)
        noteSingle(reference);
}

void ReferenceList::noteSingle(UaReference *reference) const
{
    if (isSingle(reference->referenceType()) && reference->source() == m_links.owner())
        m_lstSingles.append(reference);
}

void ReferenceList::forgetOutgoingWith(const UaReference *reference)
{
    // References that only end at the owner aren't in the cached list and leave it valid.
    if (m_lstOutgoing && reference->sourceNodeId() == m_links.owner()->nodeId())
        m_lstOutgoing.reset();
}

void ReferenceList::buildIndex() const
{
    m_index.clear();
    m_index.reserve(size());
    for (qsizetype i = 0; i < size(); ++i) {
        if (UaReference *reference = at(i))
            m_index.insert(hashOf(reference), reference);
    }
    // The hashes come from NodeIds, so the index is good only for the identifiers of this version.
    m_iIndexVersion = ms_iIdentifierVersion;
}
