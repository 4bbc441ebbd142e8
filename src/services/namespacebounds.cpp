/*
 * Computes the lowest and highest namespace for a node by walking its references, parts and users.
 * of() covers what holds even if the node's own type, value or name changes, and ofUnchanged()
 * tightens that by these, by its holder and by its copies. Both start from 0 to 0xFFFF, and a
 * limit is never loosened again.
 */
#include "namespacebounds.h"

#include "core/changevalues.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "services/datatypeedit.h"
#include "services/holdingreference.h"
#include "services/nameddatatypes.h"

/// Of the NodeIds and names in the value: a model file cannot hold those of a higher model.
static quint16 highestNamespaceIn(UaValue value)
{
    // Stays 0 for a value without NodeIds or qualified names, which sets no limit.
    quint16 highest = 0;
    changeValues(value, [&highest](const UaValue &part) {
        if (part.type() == UaValue::NodeId) {
            for (const UaNodeId &id : part.listOfNodeIds())
                highest = qMax(highest, id.namespaceIndex());
        } else if (part.type() == UaValue::QualifiedName) {
            for (const UaQualifiedName &name : part.listOfQualifiedNames())
                highest = qMax(highest, name.namespaceIndex());
        }
        return false;
    });
    return highest;
}

/// Of the references that only the node keeps in a model that can name their types.
static quint16 highestReferenceType(const ZuVideNode *node, const ZuVideNode *moving)
{
    quint16 highest = 0;
    for (const UaReference *reference : node->references()) {
        const quint16 type = reference->referenceType().namespaceIndex();
        const ZuVideNode *other
            = reference->source() == node ? reference->target() : reference->source();
        // A reference to an outside node in the type's namespace or above can be stored there.
        // With a type in 4, an outside end in 2 gives 4, while one in 5 gives nothing. Ends that
        // move along offer no such hold, so their types count in any case.
        if (type > highest && other
            && (other == moving || moving->isParentOf(other)
                || other->nodeId().namespaceIndex() < type))
            highest = type;
    }
    return highest;
}

static quint16 highestUsedNamespace(const ZuVideNode *part)
{
    // Leaves out the browse name and the references, which the callers add where they matter.
    quint16 highest = part->typeDefinitionId().namespaceIndex();
    for (const UaNodeId &id : namedDataTypes(part))
        highest = qMax(highest, id.namespaceIndex());
    return qMax(highest, highestNamespaceIn(part->value()));
}

/// Of the subtypes and instances.
static quint16 lowestUser(const ZuVideNode *type)
{
    quint16 lowest = NamespaceBounds().highest;
    for (const UaReference *reference : type->references()) {
        const UaNodeId kind = reference->referenceType();
        // Subtypes are targets and instances are sources, so each kind is taken from its own end;
        // the reference to the type's own supertype is ignored.
        if (kind == BaseNodeId::HasSubtype && reference->source() == type)
            lowest = qMin(lowest, reference->targetNodeId().namespaceIndex());
        else if (kind == BaseNodeId::HasTypeDefinition && reference->target() == type)
            lowest = qMin(lowest, reference->sourceNodeId().namespaceIndex());
    }
    return lowest;
}

static quint16 lowestSource(const UaNodeId &referenceType)
{
    // Stops at the first source found, which is the lowest only if allNodes() delivers the nodes
    // by ascending namespace.
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        for (const UaReference *reference : node->outgoingReferences()) {
            if (reference->referenceType() == referenceType)
                return node->nodeId().namespaceIndex();
        }
    }
    return NamespaceBounds().highest;
}

NamespaceBounds NamespaceBounds::of(const ZuVideNode *node)
{
    NamespaceBounds bounds;
    if (node->nodeClass() & NodeClasses::Types)
        bounds.highest = lowestUser(node);
    if (node->nodeClass() == ZuVideNode::ReferenceType)
        bounds.highest = qMin(bounds.highest, lowestSource(node->nodeId()));
    // Parts move with the node, so all that they use must be within reach of the new namespace,
    // too.
    if (node->nodeClass() & (NodeClasses::Instances | NodeClasses::InstanceTypes)) {
        for (const QPointer<ZuVideNode> &part : node->modelChildrenAll())
            bounds.lowest = std::max(
                { bounds.lowest, highestUsedNamespace(part), highestReferenceType(part, node) });
    }
    // Counted for the node classes without such parts as well.
    bounds.lowest = qMax(bounds.lowest, highestReferenceType(node, node));
    return bounds;
}

NamespaceBounds NamespaceBounds::ofUnchanged(const ZuVideNode *node)
{
    NamespaceBounds bounds = of(node);
    bounds.lowest = std::max(
        { bounds.lowest, highestUsedNamespace(node), node->browseName().namespaceIndex() });
    // The holding reference needs both its source and its type: a holder in 2 with a reference
    // type in 3 gives at least 3. A node without one skips this.
    if (const UaReference *holder = holdingReference(node)) {
        bounds.lowest = std::max({ bounds.lowest, holder->sourceNodeId().namespaceIndex(),
                                   holder->referenceType().namespaceIndex() });
    }
    // Copies and overrides refer to the node, so it may not rise above the lowest of them: with
    // copies in 3 and 5, highest is at most 3.
    for (const ZuVideNode *copy : node->similarNodes() + node->overridesNodes())
        bounds.highest = qMin(bounds.highest, copy->nodeId().namespaceIndex());
    // Variables, arguments and fields name a DataType without a reference to it, so the walk in
    // of() does not meet them.
    if (const auto *type = dynamic_cast<const UaDataType *>(node))
        bounds.highest = qMin(bounds.highest, DataTypeEdit::lowestNamespaceUsing(type));
    return bounds;
}
