/*
 * Walks the outgoing references of a node, filtered by a reference type and its subtypes.
 * forwardReferences() collects those whose target is loaded, forwardTargets() maps them to nodes,
 * and isReachable() repeats that from node to node. forwardTarget() walks the list itself, so that
 * it can stop at the first match.
 */
#include "forwardreferences.h"

#include "nodes/zuvidenode.h"

#include <QSet>

QList<QPointer<UaReference>> forwardReferences(const ZuVideNode *node,
                                               const UaNodeId &referenceType)
{
    QList<QPointer<UaReference>> result;
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        if (reference->target()
            && ZuVideNode::isTypeOrSubtype(reference->referenceType(), referenceType))
            result.append(reference);
    }
    return result;
}

QList<ZuVideNode *> forwardTargets(const ZuVideNode *node, const UaNodeId &referenceType)
{
    QList<ZuVideNode *> result;
    for (const QPointer<UaReference> &reference : forwardReferences(node, referenceType))
        result.append(reference->target());
    return result;
}

ZuVideNode *forwardTarget(const ZuVideNode *node, const UaNodeId &referenceType,
                          const UaQualifiedName &name)
{
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        ZuVideNode *target = reference->target();
        if (target && target->browseName() == name
            && ZuVideNode::isTypeOrSubtype(reference->referenceType(), referenceType))
            return target;
    }
    return nullptr;
}

bool isReachable(const ZuVideNode *wanted, ZuVideNode *start, const UaNodeId &referenceType)
{
    // Visited nodes are not opened again, so circles end. The start counts as visited from the
    // beginning, but each target is compared with the wanted node before that check, so a circle
    // back to the start is still found.
    QSet<const ZuVideNode *> visited{ start };
    QList<ZuVideNode *> open{ start };
    while (!open.isEmpty()) {
        for (ZuVideNode *target : forwardTargets(open.takeLast(), referenceType)) {
            if (target == wanted)
                return true;
            if (!visited.contains(target)) {
                visited.insert(target);
                open.append(target);
            }
        }
    }
    return false;
}
