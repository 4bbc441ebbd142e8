#pragma once

#include <QList>
#include <QPointer>

class ZuVideNode;

/// The references, or the internal links, that a node lists, in their order.
///
/// Some nodes are the end of ten thousand references. Each entry therefore remembers where it
/// stands, and an entry taken out of a long list leaves a hole until somebody wants the whole list.
template <typename Link>
class LinkList
{
public:
    explicit LinkList(const ZuVideNode *owner)
        : m_pOwner(owner)
    {}

    /// Without holes. Const, so that walking it does not copy it.
    [[nodiscard]] const QList<QPointer<Link>> entries() const
    {
        closeHoles();
        return m_lstEntries;
    }

    [[nodiscard]] const ZuVideNode *owner() const { return m_pOwner; }

    // For walks that must not copy: index by index, also while entries come or go.
    [[nodiscard]] qsizetype size() const { return m_lstEntries.size(); }
    /// Null for a hole.
    [[nodiscard]] Link *at(qsizetype index) const { return m_lstEntries.at(index).data(); }

    [[nodiscard]] bool contains(const Link *link) const { return position(link) >= 0; }

    void append(Link *link)
    {
        link->listPosition(m_pOwner) = int(m_lstEntries.size());
        m_lstEntries.append(link);
    }
    void insert(qsizetype index, Link *link)
    {
        link->listPosition(m_pOwner) = int(index);
        m_lstEntries.insert(index, link);
    }
    /// False when the link is not listed. Without a hole for lists that keep an order.
    bool remove(Link *link, bool mayLeaveHole = true)
    {
        const qsizetype index = position(link);
        if (index < 0)
            return false;
        link->listPosition(m_pOwner) = -1;
        if (!mayLeaveHole || m_lstEntries.size() <= ShortList) {
            m_lstEntries.removeAt(index);
        } else {
            m_lstEntries[index] = nullptr;
            if (++m_iHoles > m_lstEntries.size() / 2)
                closeHoles();
        }
        return true;
    }
    void clear()
    {
        m_lstEntries.clear();
        m_iHoles = 0;
    }

    /// Where the link stands now; -1 when it is not listed.
    [[nodiscard]] qsizetype position(const Link *link) const
    {
        int &remembered = const_cast<Link *>(link)->listPosition(m_pOwner);
        if (remembered < 0 || isAt(remembered, link))
            return remembered;
        // Entries in front of it came or went: mostly few.
        for (int distance = 1; distance < ShortList; ++distance) {
            if (isAt(remembered - distance, link))
                return remembered -= distance;
            if (isAt(remembered + distance, link))
                return remembered += distance;
        }
        rememberPositions();
        return isAt(remembered, link) ? remembered : -1;
    }

    /// Up to here a walk costs less than any bookkeeping.
    static constexpr qsizetype ShortList = 64;

    void closeHoles() const
    {
        if (m_iHoles == 0)
            return;
        m_lstEntries.removeIf([](const QPointer<Link> &link) { return link.isNull(); });
        m_iHoles = 0;
    }

private:
    [[nodiscard]] bool isAt(qsizetype index, const Link *link) const
    {
        return index >= 0 && index < m_lstEntries.size() && m_lstEntries.at(index).data() == link;
    }
    void rememberPositions() const
    {
        for (qsizetype i = 0; i < m_lstEntries.size(); ++i) {
            if (Link *link = at(i))
                link->listPosition(m_pOwner) = int(i);
        }
    }

    const ZuVideNode *m_pOwner;
    mutable QList<QPointer<Link>> m_lstEntries;
    mutable qsizetype m_iHoles = 0;
};
