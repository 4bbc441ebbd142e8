/*
 * Carries out the user's changes to single references, and searches the nodes for references of a
 * type. A change has to pass the check on the model that stores the reference before it touches
 * anything; a ChangeMarker then stands around the change itself, and the instances are brought in
 * line through AdditionalReferences. NodeMemory keeps what was removed: remove() enters it there
 * and add() takes it back. Both searches share one walk over the nodes and differ in the condition
 * they hand to it.
 */
#include "referenceediting.h"

#include "core/trace.h"
#include "nodes/awaitedreferences.h"
#include "nodes/circles.h"
#include "project/modellocking.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/changemarker.h"
#include "services/models/modifiednamespaces.h"
#include "services/models/storingmodel.h"

using namespace Qt::StringLiterals;

namespace {

/// Says why not.
bool mayChangeReference(const UaNodeId &source, const UaNodeId &target)
{
    // With ends in namespaces 2 and 5 the reference is stored in 5, so a lock on 5 refuses it and
    // a lock on 2 does not matter.
    const quint16 model = storingModel(source, target);
    if (ModelLocking::createInstace()->canEditModel(model))
        return true;
    Trace::writeLine(
        u"Ignoring the change of a reference from %1 to %2. It belongs to the locked model %3."_s
            .arg(source.toString(), target.toString(), UaNodeId::namespaceUri(model)),
        Trace::Error);
    return false;
}

/// Says why not.
bool canStoreType(const UaNodeId &source, const UaNodeId &target, const UaNodeId &referenceType)
{
    // An equal index is allowed: for ends in 2 and 4, a type from 4 passes and one from 5 does
    // not.
    if (referenceType.namespaceIndex() <= storingModel(source, target))
        return true;
    Trace::writeLine(
        u"Ignoring reference from %1 to %2. Its type %3 belongs to a higher model than both."_s.arg(
            source.toString(), target.toString(), referenceType.toString()),
        Trace::Error);
    return false;
}

/// The first one of the type or a subtype for which that holds.
const UaReference *findReference(const UaNodeId &referenceType,
                                 const std::function<bool(const UaReference *)> &holds)
{
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            if (ZuVideNode::isTypeOrSubtype(reference->referenceType(), referenceType)
                && holds(reference))
                return reference;
        }
    }
    return nullptr;
}

} // namespace

UaReference *ReferenceEditing::add(ZuVideNode *source, ZuVideNode *target,
                                   const UaNodeId &referenceType)
{
    // The checks come before the first write, so a reference refused by them leaves no mark in
    // NodeMemory or in the instances.
    if (Instantiator::createsLoop(source, target, referenceType)) {
        const QString line
            = u"Ignoring reference from %1 to %2. This reference would create a loop."_s;
        Trace::writeLine(line.arg(source->browseName().name(), target->browseName().name()),
                         Trace::Info);
        return nullptr;
    }
    if (!mayChangeReference(source->nodeId(), target->nodeId())
        || !canStoreType(source->nodeId(), target->nodeId(), referenceType))
        return nullptr;
    NodeMemory::setRemoved(source, target, referenceType, false);
    AdditionalReferences::keepInInstances(source, target, referenceType);
    const ChangeMarker marker;
    if (!Instantiator::addReference(source, target, referenceType))
        return nullptr;
    AdditionalReferences::handOnToOverrides(source, target, referenceType);
    return source->reference(target->nodeId(), referenceType, false);
}

void ReferenceEditing::remove(UaReference *reference)
{
    if (!reference || !mayChangeReference(reference->sourceNodeId(), reference->targetNodeId()))
        return;
    const ChangeMarker marker;
    // Type and ends are read before the delete, since the reference cannot be asked afterwards.
    // The ends are QPointers, so that the check below also notices a node that went meanwhile.
    const UaNodeId type = reference->referenceType();
    const QPointer source = reference->source();
    const QPointer target = reference->target();
    delete reference;
    // With an end missing, the reference is gone all the same, but there is no pair of nodes to
    // remember it for.
    if (!source || !target)
        return;
    NodeMemory::setRemoved(source, target, type, true);
    AdditionalReferences::removeFromInstances(source, target, type);
}

void ReferenceEditing::removeAwaited(ZuVideNode *node, const AwaitedReference &awaited)
{
    if (!mayChangeReference(awaited.sourceId(), awaited.targetId()))
        return;
    const ChangeMarker marker;
    AwaitedReferences::remove(node, awaited.otherId, awaited.type);
    NodeChanges::note(node->nodeId());
    AdditionalReferences::removeAwaitedFromInstances(node, awaited);
}

const UaReference *ReferenceEditing::findAnyOf(const UaNodeId &referenceType)
{
    return findReference(referenceType, [](const UaReference *) { return true; });
}

const UaReference *ReferenceEditing::findCircleOf(const UaNodeId &referenceType)
{
    // Lists for a node what it would hold if the given type led to parts. With A to B by
    // HasComponent and B to A by the given type, A lists B and B lists A, so the second reference
    // lies on a circle; without the extra type B would list nothing.
    Circles circles([&referenceType](const ZuVideNode *node) {
        QList<const ZuVideNode *> parts;
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            const UaNodeId type = reference->referenceType();
            if (reference->target()
                && (ZuVideNode::isTypeOrSubtype(type, BaseNodeId::HasChild)
                    || ZuVideNode::isTypeOrSubtype(type, referenceType)))
                parts.append(reference->target());
        }
        return parts;
    });
    return findReference(referenceType, [&circles](const UaReference *reference) {
        return reference->source() && reference->target()
            && circles.leadToEachOther(reference->source(), reference->target());
    });
}

void ReferenceEditing::markWithReferences(const ZuVideNode *node)
{
    ModifiedNamespaceList models;
    models.addNamespace(node->nodeId().namespaceIndex());
    // Incoming references count as well: a node in 2 that is referenced from a node in 4 marks
    // both 2 and 4.
    for (const QPointer<UaReference> &reference : node->references())
        models.addNamespace(storingModel(reference));
    ModifiedNamespaces::createInstance()->namespacesModified(models);
}
