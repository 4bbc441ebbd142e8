/*
 * Carries the references between the nodes of a type over to its instances. The constructor
 * gathers, once, the declarations and the references of the type and its supertypes. For each
 * instance, addTo() then goes through the nodes made from those declarations, translates every
 * target into the instance's own node, and adds what is not there yet.
 */
#include "additionalreferences.h"

#include "nodes/nodeclasses.h"
#include "nodes/supertypes.h"
#include "services/instantiator.h"

AdditionalReferences::AdditionalReferences(ZuVideNode *typeOrDeclaration)
    : m_pDeclaration(typeOrDeclaration)
{
    for (ZuVideNode *root : withSuperTypes(typeOrDeclaration)) {
        m_lstRoots.append(root);
        for (const QPointer<ZuVideNode> &declaration : root->modelChildrenAll())
            m_setDeclarations.insert(declaration);
        for (const Reference &reference : referencesOf(root)) {
            // A subtype belongs to the type; an instance must not get one.
            if (reference.type != BaseNodeId::HasSubtype)
                m_lstRootReferences.append(reference);
        }
    }
}

ZuVideNode *AdditionalReferences::originOf(ZuVideNode *node)
{
    if (!(node->nodeClass() & NodeClasses::Instances))
        return nullptr;
    ZuVideNode *declaration = node->instanceDeclarationNode();
    return declaration ? declaration : Instantiator::typeDefinition(node);
}

void AdditionalReferences::addTo(ZuVideNode *instance) const
{
    for (const QPointer<ZuVideNode> &node : instance->modelChildrenAll()) {
        ZuVideNode *declaration = node->instanceDeclarationNode();
        // Skips what the user added to the instance, and nodes made from some other type's
        // declarations.
        if (!m_setDeclarations.contains(declaration))
            continue;
        for (const Reference &reference : referencesOf(declaration))
            add(instance, node, reference);
    }
    for (const Reference &reference : m_lstRootReferences)
        add(instance, instance, reference);
}

// Type definition and modelling rule are left out because a node holds these for itself; copying
// them would give it a second one.
QList<AdditionalReferences::Reference> AdditionalReferences::referencesOf(ZuVideNode *node)
{
    QList<Reference> references;
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        const UaNodeId type = reference->referenceType();
        if (reference->target() && type != BaseNodeId::HasTypeDefinition
            && type != BaseNodeId::HasModellingRule)
            references.append({ node, reference->target(), type });
    }
    return references;
}

void AdditionalReferences::add(ZuVideNode *instance, ZuVideNode *source,
                               const Reference &reference) const
{
    ZuVideNode *target = reference.target;
    if (!target)
        return;
    // The target decides. A declaration becomes its counterpart in the instance, the type or a
    // supertype becomes the instance itself, and any other node is referred to as it is, unless
    // the reference would make it a part. Without a counterpart the target is null and nothing is
    // added.
    if (m_setDeclarations.contains(target)) {
        target = counterpart(instance, target);
        // A type's reference to its own child does not hold for the child that overrides it.
        if (target && reference.target->modelParent() == reference.source
            && !Instantiator::isMadeFrom(target, reference.target))
            return;
    } else if (m_lstRoots.contains(target)) {
        target = instance;
    } else if (ZuVideNode::isTypeOrSubtype(reference.type, BaseNodeId::Aggregates)) {
        return; // a part of the type, not of its instances
    }
    // This test lets addTo() run again on the same instance without doubling references.
    if (target && !source->reference(target->nodeId(), reference.type, false))
        Instantiator::addReference(source, target, reference.type);
}

// Collects browse names upwards and follows them down from the instance. For a declaration B below
// A below the type, the path is A, B. A placeholder on the way ends the search with null, since
// its name would not be found in the instance; the declaration itself is not tested.
ZuVideNode *AdditionalReferences::counterpart(ZuVideNode *instance, ZuVideNode *declaration) const
{
    QList<UaQualifiedName> path;
    for (ZuVideNode *node = declaration; node != m_pDeclaration;) {
        ZuVideNode *parent = node->modelParent();
        if (!parent)
            break;
        path.prepend(node->browseName());
        node = parent;
        // The instance's copies of placeholders have names of their own.
        if (node != m_pDeclaration
            && (Instantiator::isOptionalPlaceHolder(node)
                || Instantiator::isMandatoryPlaceHolder(node)))
            return nullptr;
    }
    return Instantiator::nodeWithPath(instance, path);
}
