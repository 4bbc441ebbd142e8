#pragma once

#include "nodes/linklist.h"
#include "nodes/uareference.h"

#include <QMultiHash>

/// The references of a node. Long lists find a reference by its ends and type without a walk.
class ReferenceList
{
public:
    explicit ReferenceList(const ZuVideNode *owner)
        : m_links(owner)
        , m_pOwner(owner)
    {}

    [[nodiscard]] const QList<QPointer<UaReference>> entries() const { return m_links.entries(); }
    [[nodiscard]] qsizetype size() const { return m_links.size(); }
    [[nodiscard]] UaReference *at(qsizetype index) const { return m_links.at(index); }
    [[nodiscard]] bool contains(const UaReference *reference) const
    {
        return m_links.contains(reference);
    }
    /// The first reference of the type between two nodes; null when there is none.
    [[nodiscard]] UaReference *find(const UaNodeId &sourceId, const UaNodeId &targetId,
                                    const UaNodeId &referenceType) const;

    void append(UaReference *reference);
    /// In front of the first reference whose target has a greater display name; an unknown target
    /// comes first.
    void insertByTargetName(UaReference *reference, const ZuVideNode *target);
    bool remove(UaReference *reference);
    void clear();

    /// A NodeId or a reference type changed: what lists know by them is out of date.
    static void identifiersChanged() { ++ms_iIdentifierVersion; }

private:
    [[nodiscard]] qsizetype positionForTarget(const ZuVideNode *target) const;
    [[nodiscard]] bool isIndexed() const { return m_iIndexVersion == ms_iIdentifierVersion; }
    void buildIndex() const;

    LinkList<UaReference> m_links;
    const ZuVideNode *m_pOwner;
    mutable QMultiHash<size_t, UaReference *> m_index;
    mutable quint64 m_iIndexVersion = 0;

    static quint64 ms_iIdentifierVersion;
};
