#pragma once

#include "core/uanodeidhash.h"

#include <QHash>
#include <QList>
#include <QSet>

class ZuVideNode;

/// Notes what changes while it exists: references, links and names by themselves, other attributes
/// when note() is told.
class NodeChanges
{
public:
    NodeChanges();
    ~NodeChanges();
    Q_DISABLE_COPY_MOVE(NodeChanges)

    /// Those whose files would differ now, in the order of the first change.
    [[nodiscard]] const QList<quint16> &models() const { return m_lstModels; }
    /// Also when only a reference or link that starts there did.
    [[nodiscard]] bool contains(const ZuVideNode *node) const;
    /// Those of the nodes that changed, or had or have a part below them that did.
    [[nodiscard]] QList<ZuVideNode *> changedAmong(QList<ZuVideNode *> nodes) const;

    /// Whether the node got its place below its model parent since the first of them began, which
    /// is that of a whole edit.
    [[nodiscard]] static bool hasNewPlace(const ZuVideNode *node);
    /// The same for any reference between two nodes.
    [[nodiscard]] static bool areNewlyJoined(const UaNodeId &source, const UaNodeId &target);

    // These cost next to nothing while no changes are noted.

    static void note(const UaNodeId &node) { note(node, node); }
    /// For a reference or link that starts at a node. The file of the higher model holds it.
    static void note(const UaNodeId &source, const UaNodeId &target);
    /// For a reference that goes.
    static void noteParted(const UaNodeId &source, const UaNodeId &target);

private:
    QList<quint16> m_lstModels;
    QSet<UaNodeId> m_setNodes;
    using Ends = std::pair<UaNodeId, UaNodeId>;

    static void note(const UaNodeId &source, const UaNodeId &target, bool joins);

    /// In the outermost: the ends of references, whether these came or went, and for each that was
    /// asked for yet whether they came first.
    QList<std::pair<Ends, bool>> m_lstJoined;
    QHash<Ends, bool> m_mapJoined;
    NodeChanges *m_pOuter; ///< gets to know the same

    static NodeChanges *ms_pInnermost;
};
