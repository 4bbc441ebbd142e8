#pragma once

#include "nodes/uareference.h"
#include "nodes/zuvidenode.h"

#include <algorithm>
#include <vector>

/// Where the node's references lead, in the order of the display names. A node that was renamed, or
/// one of several with the same name, stands in the same place after a restart.
template <typename Follows>
std::vector<ZuVideNode *> sortedTargets(const ZuVideNode *node, Follows follows)
{
    std::vector<ZuVideNode *> targets;
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference && reference->source() == node && reference->target() && follows(*reference))
            targets.push_back(reference->target());
    }
    std::ranges::sort(targets, [](const ZuVideNode *a, const ZuVideNode *b) {
        const int order
            = a->displayName().text().compare(b->displayName().text(), Qt::CaseInsensitive);
        return order != 0 ? order < 0 : a->nodeId() < b->nodeId();
    });
    return targets;
}

/// Visits the node and what its references lead to, each subtree before the next reference. The
/// visitor refuses a node whose subtree is to be left out; it must do so the second time.
template <typename Visit, typename Follows>
void walkForward(ZuVideNode *start, Visit visit, Follows follows)
{
    std::vector<ZuVideNode *> pending = { start };
    while (!pending.empty()) {
        ZuVideNode *node = pending.back();
        pending.pop_back();
        if (!node || !visit(node))
            continue;
        const std::vector<ZuVideNode *> targets = sortedTargets(node, follows);
        pending.insert(pending.end(), targets.rbegin(), targets.rend());
    }
}
