#include "nodes/referencelist.h"

#include "nodes/zuvidenode.h"

quint64 ReferenceList::ms_iIdentifierVersion = 1;
quint64 ReferenceList::ms_iNameVersion = 1;

namespace {

size_t hashOf(const UaNodeId &id, size_t seed)
{
    if (id.identifierType() == UaNodeId::Numeric)
        return qHashMulti(seed, id.namespaceIndex(), id.numeric());
    return qHashMulti(seed, id.namespaceIndex(), id.identifierString());
}

size_t hashOf(const UaNodeId &sourceId, const UaNodeId &targetId, const UaNodeId &referenceType)
{
    return hashOf(sourceId, hashOf(targetId, hashOf(referenceType, 0)));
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

bool isGreater(const ZuVideNode *node, const QString &name)
{
    return node->displayName().text().compare(name, Qt::CaseInsensitive) > 0;
}

} // namespace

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
    UaReference *first = nullptr;
    const auto [begin, end] = m_index.equal_range(hashOf(sourceId, targetId, referenceType));
    for (auto it = begin; it != end; ++it) {
        if (matches(*it, sourceId, targetId, referenceType)
            && (!first || m_links.position(*it) < m_links.position(first)))
            first = *it;
    }
    return first;
}

void ReferenceList::append(UaReference *reference)
{
    if (m_bSorted && size() > 0) {
        const UaReference *last = at(size() - 1);
        const ZuVideNode *lastTarget = last ? last->target() : nullptr;
        const ZuVideNode *target = reference->target();
        m_bSorted = lastTarget && target && !isGreater(lastTarget, target->displayName().text());
    }
    m_links.append(reference);
    if (isIndexed())
        m_index.insert(hashOf(reference), reference);
}

void ReferenceList::insertByTargetName(UaReference *reference, const ZuVideNode *target)
{
    m_links.insert(positionForTarget(target), reference);
    if (isIndexed())
        m_index.insert(hashOf(reference), reference);
}

bool ReferenceList::remove(UaReference *reference)
{
    return remove(reference, true);
}

void ReferenceList::moveByTargetName(UaReference *reference, const ZuVideNode *target)
{
    if (!remove(reference, false))
        return;
    reference->target(); // looked up while it is not listed, so that the order stays known
    insertByTargetName(reference, target);
}

bool ReferenceList::remove(UaReference *reference, bool mayLeaveHole)
{
    if (!m_links.remove(reference, mayLeaveHole))
        return false;
    if (isIndexed())
        m_index.remove(hashOf(reference), reference);
    return true;
}

void ReferenceList::clear()
{
    m_links.clear();
    m_index.clear();
    m_iIndexVersion = 0;
}

qsizetype ReferenceList::positionForTarget(const ZuVideNode *target) const
{
    if (!target)
        return 0;
    const QString name = target->displayName().text();
    if (size() <= LinkList<UaReference>::ShortList || !isSorted()) {
        for (qsizetype i = 0; i < size(); ++i) {
            const UaReference *other = at(i);
            const ZuVideNode *otherTarget = other ? other->target() : nullptr;
            if (otherTarget && isGreater(otherTarget, name))
                return i;
        }
        return size();
    }

    qsizetype begin = 0;
    qsizetype end = size();
    while (begin < end) {
        const qsizetype middle = (begin + end) / 2;
        const ZuVideNode *otherTarget = at(middle)->target();
        if (otherTarget && isGreater(otherTarget, name))
            end = middle;
        else
            begin = middle + 1;
    }
    return begin;
}

/// Whether the known targets ascend, behind all the unknown ones.
bool ReferenceList::isSorted() const
{
    m_links.closeHoles();
    if (m_iOrderVersion == ms_iNameVersion)
        return m_bSorted;
    m_iOrderVersion = ms_iNameVersion;
    m_bSorted = true;
    const ZuVideNode *previous = nullptr;
    for (qsizetype i = 0; i < size() && m_bSorted; ++i) {
        const ZuVideNode *target = at(i)->target();
        if (previous && previous != target)
            m_bSorted = target && !isGreater(previous, target->displayName().text());
        previous = target;
    }
    return m_bSorted;
}

void ReferenceList::buildIndex() const
{
    m_index.clear();
    m_index.reserve(size());
    for (qsizetype i = 0; i < size(); ++i) {
        if (UaReference *reference = at(i))
            m_index.insert(hashOf(reference), reference);
    }
    m_iIndexVersion = ms_iIdentifierVersion;
}
