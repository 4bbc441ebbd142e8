/*
 * Answers questions about a node's type and about the nodes below it. Supertypes and subtypes come
 * from TypeHierarchy; type definition and modelling rule are each a forward reference that
 * setForwardReference() replaces. nodesBelow() does the walk down the references, and the methods
 * built on it differ in the filter they pass. Properties are found by browse name over HasProperty
 * references.
 */
#include "nodes/nodechanges.h"
#include "nodes/nodeclasses.h"
#include "nodes/typehierarchy.h"
#include "nodes/zuvidenode.h"

#include <QSet>

// What a node says of its type and of what stands below it.

ZuVideNode *ZuVideNode::superType() const
{
    return TypeHierarchy::superType(this);
}

bool ZuVideNode::isSubtypeOf(const UaNodeId &typeId, bool includeSelf) const
{
    // A type without a node gives false even with includeSelf, unlike isTypeOrSubtype(), which
    // compares the ids first.
    const ZuVideNode *type = findNode(typeId);
    if (!type)
        return false;
    if (type == this)
        return includeSelf;

    // Ends the climb should the supertypes form a loop.
    QSet<const ZuVideNode *> visited;
    for (const ZuVideNode *node = superType(); node && !visited.contains(node);
         node = node->superType()) {
        if (node == type)
            return true;
        visited.insert(node);
    }
    return false;
}

QList<UaNodeId> ZuVideNode::allSubTypesOf(const UaNodeId &typeId, bool includeSelf)
{
    QList<UaNodeId> result = TypeHierarchy::subTypes(typeId);
    if (includeSelf)
        result.prepend(typeId);
    return result;
}

bool ZuVideNode::isTypeOrSubtype(const UaNodeId &id, const UaNodeId &typeId)
{
    return id == typeId || TypeHierarchy::isSubType(id, typeId);
}

UaReference *ZuVideNode::forwardReference(const UaNodeId &referenceType) const
{
    return m_references.findForward(referenceType);
}

void ZuVideNode::setForwardReference(const UaNodeId &targetId, const UaNodeId &referenceType)
{
    // Deleting must take the reference off the list, or the loop would meet it again. If the
    // wanted target turns up, it is kept and nothing more happens.
    while (UaReference *reference = forwardReference(referenceType)) {
        if (reference->targetNodeId() == targetId)
            return;
        delete reference;
    }
    ZuVideNode *target = findNode(targetId);
    // The old reference is gone by now, so a NodeId without a node just clears it.
    if (!target)
        return;
    auto *reference = new UaReference(this, target, referenceType);
    appendReference(reference);
    // A reference of a node to itself must not be listed twice.
    if (target != this)
        target->appendReference(reference);
    NodeChanges::note(m_nodeId, targetId);
}

UaNodeId ZuVideNode::typeDefinitionId() const
{
    const UaReference *reference = forwardReference(BaseNodeId::HasTypeDefinition);
    return reference ? reference->targetNodeId() : UaNodeId();
}

void ZuVideNode::setTypeDefinitionId(const UaNodeId &typeId)
{
    setForwardReference(typeId, BaseNodeId::HasTypeDefinition);
}

UaNodeId ZuVideNode::modellingRule() const
{
    const UaReference *reference = forwardReference(BaseNodeId::HasModellingRule);
    return reference ? reference->targetNodeId() : UaNodeId();
}

bool ZuVideNode::hasModellingRule() const
{
    return forwardReference(BaseNodeId::HasModellingRule);
}

void ZuVideNode::setModellingRule(const UaNodeId &ruleId)
{
    setForwardReference(ruleId, BaseNodeId::HasModellingRule);
}

bool ZuVideNode::isTargetOf(const UaNodeId &referenceType) const
{
    // Compares the exact type: for isDataVariable(), a target of HasOrderedComponent, a subtype of
    // HasComponent, does not count.
    for (qsizetype i = 0; i < m_references.size(); ++i) {
        const UaReference *reference = m_references.at(i);
        if (reference && reference->referenceType() == referenceType && reference->target() == this)
            return true;
    }
    return false;
}

bool ZuVideNode::isProperty() const
{
    return isTargetOf(BaseNodeId::HasProperty);
}

bool ZuVideNode::isDataVariable() const
{
    return nodeClass() == Variable && isTargetOf(BaseNodeId::HasComponent);
}

/// Walks down forward references: a node, everything below it, then the next one, each once.
template <typename Follow>
QList<ZuVideNode *> ZuVideNode::nodesBelow(Follow follow) const
{
    struct Step
    {
        const ZuVideNode *node;
        qsizetype next;
    };
    QList<ZuVideNode *> result;
    QSet<const ZuVideNode *> found;
    QList<Step> path = { { this, 0 } };
    while (!path.isEmpty()) {
        // step refers into path and must not be used after path.append(), which can move the
        // elements; next is therefore advanced before that.
        Step &step = path.last();
        const ZuVideNode *node = step.node;
        if (step.next >= node->m_references.size()) {
            path.removeLast();
            continue;
        }
        const UaReference *reference = node->m_references.at(step.next++);
        if (!reference || reference->source() != node)
            continue;
        ZuVideNode *target = reference->target();
        // follow() is asked before the target is recorded, so a node refused over one reference
        // can still be reached over another.
        if (!target || found.contains(target) || !follow(reference, target))
            continue;
        found.insert(target);
        result.append(target);
        path.append({ target, 0 });
    }
    return result;
}

QList<ZuVideNode *> ZuVideNode::hierarchicalReferencedNodes() const
{
    return nodesBelow([](const UaReference *reference, const ZuVideNode * /*target*/) {
        return reference->isHierarchical();
    });
}

QList<ZuVideNode *> ZuVideNode::ownedNodesBelow(const UaNodeId &referenceType) const
{
    return nodesBelow([&referenceType](const UaReference *reference, const ZuVideNode *target) {
        const UaNodeId type = reference->referenceType();
        if (!isTypeOrSubtype(type, referenceType) && !isTypeOrSubtype(type, BaseNodeId::Organizes))
            return false;
        // A model parent settles it: the node counts below that parent alone, whatever else refers
        // to it.
        if (const ZuVideNode *parent = target->modelParent())
            return parent == reference->source();
        // Without a model parent, a type that is merely organized is not owned. A folder that
        // organizes an ObjectType does not include it, but one that organizes an Object does.
        return type != BaseNodeId::Organizes || !(target->nodeClass() & NodeClasses::Types);
    });
}

QList<UaNodeId> ZuVideNode::addressChildNodes() const
{
    QList<UaNodeId> result;
    // HasChild also covers HasSubtype, so subtypes can be included here, while Aggregates in
    // childNodes() leaves them out.
    for (const ZuVideNode *node : ownedNodesBelow(BaseNodeId::HasChild))
        result.append(node->m_nodeId);
    return result;
}

QList<ZuVideNode *> ZuVideNode::childNodes() const
{
    return ownedNodesBelow(BaseNodeId::Aggregates);
}

UaReference *ZuVideNode::propertyReference(const UaQualifiedName &name) const
{
    for (qsizetype i = 0; i < m_references.size(); ++i) {
        UaReference *reference = m_references.at(i);
        if (!reference || reference->referenceType() != BaseNodeId::HasProperty
            || reference->source() != this)
            continue;
        const ZuVideNode *property = reference->target();
        // The whole qualified name has to match, namespace index included, and a property that is
        // still pending is passed over.
        if (property && property->m_browseName == name)
            return reference;
    }
    return nullptr;
}

ZuVideNode *ZuVideNode::getProperty(const UaQualifiedName &name) const
{
    const UaReference *reference = propertyReference(name);
    return reference ? reference->target() : nullptr;
}

bool ZuVideNode::setProperty(const UaQualifiedName &name, ZuVideNode *property)
{
    // Deletes the reference to the former property, not the property node; with no such property,
    // deleting null does nothing.
    delete propertyReference(name);
    auto *reference = new UaReference(this, property, BaseNodeId::HasProperty);
    const bool isListedHere = addReference(reference);
    // Both ends are asked in separate statements, so neither call is skipped. The property must
    // not be null.
    const bool isListedThere = property->addReference(reference);
    if (!isListedHere && !isListedThere)
        delete reference;
    // Tells whether the property listed the reference, not whether this node did.
    return isListedThere;
}
