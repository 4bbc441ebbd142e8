#include "importerutils.h"

#include "nodes/awaitedreferences.h"
#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"

namespace {

bool isIncomplete(const UaReference *reference)
{
    return !reference->source() || !reference->target()
        || !ZuVideNode::findNode(reference->referenceType());
}

bool isIncomplete(const InternalReference *link)
{
    // The type of a link is no node, so it cannot be missing.
    return !link->source() || !link->target();
}

/// Takes a copy of the list: a reference that finds its other end now changes it.
template <typename Reference>
void removeIncomplete(const QList<QPointer<Reference>> references)
{
    for (const QPointer<Reference> &reference : references) {
        // A QPointer turns null when its object is deleted, which may happen after the copy was
        // made.
        if (!reference || !isIncomplete(reference.data()))
            continue;
        // The ids are read from the reference, so this must come before the delete.
        AwaitedReferences::add(reference->sourceNodeId(), reference->targetNodeId(),
                               reference->referenceType());
        delete reference;
    }
}

} // namespace

void ImporterUtils::removeIncompleteReferences(quint16 namespaceIndex)
{
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        removeIncomplete<UaReference>(node->references());
        removeIncomplete<InternalReference>(node->internalReferences());
    }
    AwaitedReferences::addStandIns(namespaceIndex);
}
