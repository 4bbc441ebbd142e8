/*
 * Answers two questions about a node's place by climbing from holder to holder: whether a new
 * parent would close a circle, and whether the node lies in a folder among the types. Both walks
 * remember what they have visited.
 */
#include "parentcheck.h"

#include "nodes/leaders.h"
#include "nodes/zuvidenode.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instantiator.h"

#include <QSet>

bool canBeParentOf(const ZuVideNode *candidate, const ZuVideNode *node)
{
    // Folders can organize each other in a circle, so without this set the walk would not end.
    QSet<const ZuVideNode *> visited{ candidate };
    QList<const ZuVideNode *> pending{ candidate };
    while (!pending.isEmpty()) {
        const ZuVideNode *holder = pending.takeLast();
        if (holder == node || leadersOf(holder).contains(node))
            return false;
        // A node can have several holders, and each way up counts. The model parent may be null,
        // which the loop below skips.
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

bool belongsToTypesFolder(ZuVideNode *node)
{
    const ZuVideNode *holder = node->modelParent();
    if (!holder || holder->nodeClass() != ZuVideNode::Object
        || Instantiator::isInstanceDeclaration(node))
        return false;
    QSet<const ZuVideNode *> visited;
    while (holder && holder->nodeId() != BaseNodeId::TypesFolder && !visited.contains(holder)) {
        visited.insert(holder);
        const UaReference *reference = holdingReference(holder);
        holder = reference ? reference->source() : nullptr;
    }
    // A circle or a missing holder ends the climb before the types folder and gives false.
    return holder && holder->nodeId() == BaseNodeId::TypesFolder;
}
