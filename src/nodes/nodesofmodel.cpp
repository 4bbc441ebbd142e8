/*
 * Finds the nodes of a namespace as one run in the sorted map of all nodes, starting at the lower
 * bound of numeric identifier 0 in that namespace.
 */
#include "nodesofmodel.h"

#include "nodes/zuvidenode.h"

QList<ZuVideNode *> nodesOfModel(quint16 namespaceIndex)
{
    QList<ZuVideNode *> nodes;
    const ZuVideNode::NodeMap &all = ZuVideNode::allNodes();
    for (auto it = all.lowerBound(UaNodeId(0, namespaceIndex));
         it != all.end() && it.key().namespaceIndex() == namespaceIndex; ++it) {
        // An entry can hold null, which callers don't get.
        if (it.value())
            nodes.append(it.value());
    }
    return nodes;
}

bool hasNodes(quint16 namespaceIndex)
{
    const ZuVideNode::NodeMap &all = ZuVideNode::allNodes();
    const auto first = all.lowerBound(UaNodeId(0, namespaceIndex));
    return first != all.end() && first.key().namespaceIndex() == namespaceIndex;
}
