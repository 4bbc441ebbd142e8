#pragma once

#include "core/uanodeid.h"

#include <QList>
#include <QSet>

class ZuVideNode;

/// The order in which a NodeSet file lists the nodes of a model: each type with its components,
/// then its subtypes; then the instances as they stand in the address space.
class NodeOrder
{
public:
    [[nodiscard]] static QList<ZuVideNode *> nodesOf(quint16 namespaceIndex);

private:
    explicit NodeOrder(quint16 namespaceIndex)
        : m_iNamespaceIndex(namespaceIndex)
    {}

    /// Marks the nodes from which some node of the model can be reached. The others are left out
    /// of all walks: a small model must not cost the time of all that are loaded.
    void findWays();
    void addTypes(const UaNodeId &start);
    void addInstances(ZuVideNode *start);
    void addComponents(ZuVideNode *type);
    void addEncodings(ZuVideNode *dataType);
    void addRemainingNodes();
    /// Nodes of other models are only passed on the way.
    void add(ZuVideNode *node);

    quint16 m_iNamespaceIndex;
    QList<ZuVideNode *> m_lstNodes;
    QSet<const ZuVideNode *> m_setWays;
    QSet<const ZuVideNode *> m_setAdded;
    QSet<const ZuVideNode *> m_setVisitedTypes;
    QSet<const ZuVideNode *> m_setVisitedInstances;
};
