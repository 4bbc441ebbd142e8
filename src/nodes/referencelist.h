#pragma once

#include "nodes/linklist.h"
#include "nodes/uareference.h"

#include <QMultiHash>

#include <optional>

/// The references of a node. Long lists find a reference by its ends and type without a walk.
class ReferenceList
{
public:
    explicit ReferenceList(const ZuVideNode *owner)
        : m_links(owner)
    {}

    [[nodiscard]] const QList<QPointer<UaReference>> entries() const { return m_links.entries(); }
    /// Those that start at the owner, in the same order. Const, so that walking it does not copy
    /// it.
    [[nodiscard]] const QList<QPointer<UaReference>> outgoing() const;
    [[nodiscard]] qsizetype size() const { return m_links.size(); }
    [[nodiscard]] UaReference *at(qsizetype index) const { return m_links.at(index); }
    [[nodiscard]] bool contains(const UaReference *reference) const
    {
        return m_links.contains(reference);
    }
    /// The first reference of the type between two nodes; null when there is none.
    [[nodiscard]] UaReference *find(const UaNodeId &sourceId, const UaNodeId &targetId,
                                    const UaNodeId &referenceType) const;

    /// The first reference of the type from the owner of the list; null when there is none.
    [[nodiscard]] UaReference *findForward(const UaNodeId &referenceType) const;

    void append(UaReference *reference);
    /// In front of the first reference whose target has a greater display name; an unknown target
    /// comes first.
    void insertByTargetName(UaReference *reference, const ZuVideNode *target);
    bool remove(UaReference *reference);
    /// For a listed reference whose target is known by now.
    void moveByTargetName(UaReference *reference, const ZuVideNode *target);
    /// While its target gets another name. False for one that is not listed.
    bool takeOut(UaReference *reference) { return remove(reference, false); }
    void sortIn(UaReference *reference, const ZuVideNode *target);
    void clear();

    /// A NodeId or a reference type changed: what lists know by them is out of date.
    static void identifiersChanged() { ++ms_iIdentifierVersion; }
    /// The target of a listed reference has another name, or was unknown until now.
    void forgetOrder() { m_bOrderKnown = false; }

private:
    bool remove(UaReference *reference, bool mayLeaveHole);
    [[nodiscard]] qsizetype positionForTarget(const ZuVideNode *target) const;
    [[nodiscard]] bool isOrdered() const;
    [[nodiscard]] qsizetype lastInOrder(qsizetype index) const;
    bool follow(const UaReference *reference, const UaReference *last) const;
    [[nodiscard]] bool isIndexed() const { return m_iIndexVersion == ms_iIdentifierVersion; }
    void buildIndex() const;
    /// Keeps what is known of a long list up to date.
    void noteNew(UaReference *reference);
    void noteSingle(UaReference *reference) const;
    void forgetOutgoingWith(const UaReference *reference);

    LinkList<UaReference> m_links;
    mutable QMultiHash<size_t, UaReference *> m_index;
    mutable quint64 m_iIndexVersion = 0;

    /// Kept while only references that end at the owner come and go: a type has one for each
    /// instance.
    mutable std::optional<QList<QPointer<UaReference>>> m_lstOutgoing;

    /// What long lists have of the types of which a node has one forward reference at most.
    mutable QList<UaReference *> m_lstSingles;
    mutable quint64 m_iSinglesVersion = 0;

    /// Whether the targets ascend in display name, the unknown ones first, apart from a few entries
    /// that stand behind a greater one: most nodes got their parent after their type.
    mutable bool m_bOrdered = false;
    mutable QList<const UaReference *> m_lstStragglers;
    mutable bool m_bOrderKnown = false;

    static quint64 ms_iIdentifierVersion;
};
