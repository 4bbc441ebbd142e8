/*
 * Decides which reference makes a node a child. References of HasChild and its subtypes go first,
 * and Organizes counts only where none of them ends at the node. makesChild() judges a single
 * reference by this, and holdingReference() picks one from the node's list.
 */
#include "holdingreference.h"

#include "nodes/zuvidenode.h"

#include <algorithm>

static bool isChildReference(const UaReference *reference)
{
    return ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::HasChild);
}

static bool isOrganizing(const UaReference *reference)
{
    return ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Organizes);
}

static bool hangsByChildReference(const ZuVideNode *node)
{
    return std::ranges::any_of(node->references(), [node](const UaReference *reference) {
        return reference && reference->target() == node && isChildReference(reference);
    });
}

bool makesChild(const UaReference *reference)
{
    if (isChildReference(reference))
        return true;
    const ZuVideNode *target = reference->target();
    // Without a target node nothing can be found that goes before Organizes, so the reference
    // counts.
    return isOrganizing(reference) && !(target && hangsByChildReference(target));
}

UaReference *holdingReference(const ZuVideNode *node)
{
    // Chosen once for the whole node: an Organizes reference from the model parent is passed over
    // if a HasChild reference comes from elsewhere.
    const auto holds = hangsByChildReference(node) ? isChildReference : isOrganizing;
    const ZuVideNode *modelParent = node->modelParent();
    UaReference *first = nullptr;
    for (UaReference *reference : node->references()) {
        if (!reference || reference->target() != node || !holds(reference))
            continue;
        if (!modelParent || reference->source() == modelParent)
            return reference;
        // Kept in case no suitable reference starts at the model parent.
        if (!first)
            first = reference;
    }
    return first;
}
