#pragma once

#include "nodes/zuvidenode.h"

#include <QSet>

#include <set>

/// The nodes that no hierarchical path from the root reaches, in the models that may be changed.
/// They are left over when models below have changed.
class UnreferencedNodes
{
public:
    UnreferencedNodes();

    [[nodiscard]] const QList<ZuVideNode *> &nodes() const { return m_lstNodes; }

    /// Deletes the nodes and marks the models. What a node that stays needs stays, too, with its
    /// parts: its types, data types, reference types and declarations, and the other end of what a
    /// locked model refers to. The log tells of each node what becomes of it.
    void remove();

private:
    /// Keeps the node if it was about to go.
    void keep(ZuVideNode *node, const ZuVideNode *user);
    void keepPlaceAndParts(const ZuVideNode *node);
    void keepNeededNodes();
    void keepWhatItNeeds(const ZuVideNode *user);
    void keepDataTypes(const ZuVideNode *user);
    void keepReferredNodes(const ZuVideNode *user);
    [[nodiscard]] QSet<const ZuVideNode *> stayingNodes() const;

    QList<ZuVideNode *> m_lstNodes;
    QSet<const ZuVideNode *> m_setGoing;
    /// The types among those, which cost a look at each value and reference.
    std::set<UaNodeId> m_setDataTypes;
    std::set<UaNodeId> m_setReferenceTypes;
    /// What stays, and may need others.
    QList<const ZuVideNode *> m_lstStaying;
};
