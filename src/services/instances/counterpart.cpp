/*
 * Collects the browse names from the declaration up to its holder and follows the same path down
 * from the node.
 */
#include "counterpart.h"

#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/instances/instantiator.h"

ZuVideNode *counterpart(ZuVideNode *node, const ZuVideNode *holder, const ZuVideNode *declaration,
                        BelowPlaceholders below)
{
    QList<UaQualifiedName> path;
    for (const ZuVideNode *step = declaration; step != holder; step = step->modelParent()) {
        if (!step)
            return nullptr;
        // The declaration itself may be a placeholder; only one between it and the holder breaks
        // the path.
        if (step != declaration && below == BelowPlaceholders::Nothing
            && Placeholders::isRule(step->modellingRule()))
            return nullptr;
        path.prepend(step->browseName());
    }
    if (!(node->nodeClass() & NodeClasses::Types))
        return Instantiator::nodeWithPath(node, path);
    // One type must hold the whole path; the first that does wins.
    for (ZuVideNode *type : withSuperTypes(node)) {
        if (ZuVideNode *found = Instantiator::nodeWithPath(type, path))
            return found;
    }
    return nullptr;
}
