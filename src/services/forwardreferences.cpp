/*
 * Filters a node's reference list by direction and type, and derives the list of targets from that
 * filter, so both results have the same order and length.
 */
#include "forwardreferences.h"

#include "nodes/zuvidenode.h"

QList<QPointer<UaReference>> forwardReferences(const ZuVideNode *node,
                                               const UaNodeId &referenceType)
{
    QList<QPointer<UaReference>> result;
    for (const QPointer<UaReference> &reference : node->references()) {
        // A reference without a target is left out, so forwardTargets() can append target()
        // unchecked.
        if (reference->source() == node && reference->target()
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
