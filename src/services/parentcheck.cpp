#include "parentcheck.h"

#include "nodes/leaders.h"
#include "nodes/zuvidenode.h"

#include <QSet>

bool canBeParentOf(const ZuVideNode *candidate, const ZuVideNode *node)
{
    QSet<const ZuVideNode *> visited{ candidate };
    QList<const ZuVideNode *> pending{ candidate };
    while (!pending.isEmpty()) {
        const ZuVideNode *holder = pending.takeLast();
        if (holder == node || leadersOf(holder).contains(node))
            return false;
        QList<const ZuVideNode *> above{ holder->modelParent() };
        for (const QPointer<UaReference> &reference : holder->references()) {
            if (reference->target() == holder && reference->createsAddressSpace())
                above.append(reference->source());
        }
        for (const ZuVideNode *next : std::as_const(above)) {
            if (next && !visited.contains(next)) {
                visited.insert(next);
                pending.append(next);
            }
        }
    }
    return true;
}
