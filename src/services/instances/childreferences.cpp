/*
 * Sorts the outgoing references of a node by where they are shown, and finds what holds a node.
 * selectView() decides for a single reference, and referencesInView() filters by its answer,
 * keeping the order. parentReference() and otherParents() look the opposite way, at references
 * that end at the node. No state is kept between calls.
 */
#include "childreferences.h"

#include "nodes/nodeclasses.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instantiator.h"

#include <algorithm>

/// For a child of the node: whether another node holds it in the same way.
static bool hangsElsewhereToo(const ZuVideNode *child, const ZuVideNode *node)
{
    return std::ranges::any_of(child->references(), [&](const UaReference *reference) {
        return reference->target() == child && reference->source() != node && makesChild(reference);
    });
}

bool hasFieldOfItsOwn(const UaNodeId &type)
{
    return type == BaseNodeId::HasModellingRule || type == BaseNodeId::HasEncoding
        || type == BaseNodeId::HasDescription || type == BaseNodeId::HasTypeDefinition
        || type == BaseNodeId::HasSubtype;
}

ReferenceView selectView(const ZuVideNode *node, const UaReference *reference)
{
    ZuVideNode *target = reference->target();
    if (reference->source() != node || !target)
        return ReferenceView::Nowhere;
    // Asked before makesChild(), so that such a configuration is listed as a reference even where
    // it would count as a child.
    if (Instantiator::isHistoricalDataConfiguration(target, reference->referenceType()))
        return ReferenceView::References;
    if (makesChild(reference)) {
        if (target->modelParent() == node)
            return ReferenceView::Children;
        // A member with another model parent, or none, is a child here only if no other node holds
        // it. Where two such nodes hold it, both list it under References.
        if (target->nodeClass() & NodeClasses::Members) {
            return hangsElsewhereToo(target, node) ? ReferenceView::References
                                                   : ReferenceView::Children;
        }
    }
    return hasFieldOfItsOwn(reference->referenceType()) ? ReferenceView::Nowhere
                                                        : ReferenceView::References;
}

QList<QPointer<UaReference>> referencesInView(const ZuVideNode *node, ReferenceView view)
{
    QList<QPointer<UaReference>> references;
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        if (selectView(node, reference) == view)
            references.append(reference);
    }
    return references;
}

UaReference *parentReference(const ZuVideNode *node)
{
    const ZuVideNode *wanted
        = node->nodeClass() & NodeClasses::Types ? node->superType() : node->modelParent();
    UaReference *first = nullptr;
    for (UaReference *reference : node->references()) {
        if (reference->target() != node || !reference->source()
            || !reference->createsAddressSpace())
            continue;
        // Without a wanted parent the first match will do. Otherwise the loop goes on, as the
        // reference from the wanted one may come later.
        if (!wanted || reference->source() == wanted)
            return reference;
        if (!first)
            first = reference;
    }
    return first;
}

QList<ZuVideNode *> otherParents(const ZuVideNode *node, const ZuVideNode *parent)
{
    QList<ZuVideNode *> parents;
    for (const UaReference *reference : node->references()) {
        ZuVideNode *source = reference->source();
        // A source that holds the node by two references is listed twice.
        if (reference->target() == node && source && source != parent
            && reference->isHierarchical())
            parents.append(source);
    }
    return parents;
}
