#include "namespacebounds.h"

#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "nodes/nodeclasses.h"

static quint16 highestUsedNamespace(const ZuVideNode *part)
{
    quint16 highest = part->typeDefinitionId().namespaceIndex();
    if (part->nodeClass() != ZuVideNode::Variable)
        return highest;
    highest = qMax(highest, part->dataTypeId().namespaceIndex());
    if (part->dataTypeId() == BaseNodeId::Argument && part->valueRank() == 1) {
        const UaValue value = part->value();
        for (const UaExtensionObject &argument : value.listOfExtensionObjects())
            highest = qMax(highest, argument.argument().dataTypeId().namespaceIndex());
    }
    return highest;
}

/// Of the subtypes and instances.
static quint16 lowestUser(const ZuVideNode *type)
{
    quint16 lowest = NamespaceBounds().highest;
    for (const UaReference *reference : type->references()) {
        const UaNodeId kind = reference->referenceType();
        if (kind == BaseNodeId::HasSubtype && reference->source() == type)
            lowest = qMin(lowest, reference->targetNodeId().namespaceIndex());
        else if (kind == BaseNodeId::HasTypeDefinition && reference->target() == type)
            lowest = qMin(lowest, reference->sourceNodeId().namespaceIndex());
    }
    return lowest;
}

static quint16 lowestSource(const UaNodeId &referenceType)
{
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
    if (node->nodeClass() & (NodeClasses::Instances | NodeClasses::InstanceTypes)) {
        for (const QPointer<ZuVideNode> &part : node->modelChildrenAll())
            bounds.lowest = qMax(bounds.lowest, highestUsedNamespace(part));
    }
    return bounds;
}
