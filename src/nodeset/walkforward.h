#pragma once

#include "nodes/uareference.h"
#include "nodes/zuvidenode.h"

#include <algorithm>
#include <vector>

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
        const auto firstTarget = pending.size();
        for (const QPointer<UaReference> &reference : node->references()) {
            if (reference && reference->source() == node && reference->target()
                && follows(*reference))
                pending.push_back(reference->target());
        }
        std::reverse(pending.begin() + std::ptrdiff_t(firstTarget), pending.end());
    }
}
