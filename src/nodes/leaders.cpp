/*
 * Follows the links from a node to its declaration and to the node that it overrides, and back to
 * its direct followers. Only leadersOf() goes beyond the first step; hasLeader() asks for NodeIds
 * instead of nodes.
 */
#include "leaders.h"

#include "nodes/awaitedreferences.h"

QList<ZuVideNode *> leadersOf(const ZuVideNode *node)
{
    QList<ZuVideNode *> found;
    const auto add = [&](const ZuVideNode *follower) {
        for (ZuVideNode *leader :
             { follower->instanceDeclarationNode(), follower->overridedNode() }) {
            if (leader && leader != node && !found.contains(leader))
                found.append(leader);
        }
    };
    if (node)
        add(node);
    qsizetype next = 0;
    // Breadth first: with declaration D, overridden node O and E as the declaration of D, the
    // result is D, O, E. Each leader enters once and the node itself never, so the walk ends even
    // in a circle.
    while (next < found.size()) // it grows on the way
        add(found.at(next++));
    return found;
}

bool hasLeader(const ZuVideNode *node)
{
    return !AwaitedReferences::linkedNodeId(node, InternalReference::InstanceDeclaration).isNull()
        || !AwaitedReferences::linkedNodeId(node, InternalReference::OverridedNode).isNull();
}

const ZuVideNode *leaderOfOtherName(const ZuVideNode *node)
{
    const ZuVideNode *leader = node->instanceDeclarationNode();
    if (!leader)
        leader = node->overridedNode();
    return leader && leader->browseName() != node->browseName() ? leader : nullptr;
}

QList<QPointer<ZuVideNode>> directFollowersOf(const ZuVideNode *node)
{
    return node->similarNodes() + node->overridesNodes();
}
