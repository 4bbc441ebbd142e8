/*
 * Answers two questions about a node of the model: which declarations its type offers, and which
 * declaration it follows or overrides. The placeholder checks judge a declaration by its own
 * modelling rule and an ordinary instance by the type of its parent. The searches for components
 * and overrides walk a type and its supertypes and let the first declaration with a browse name
 * win. The search for an instance declaration builds on them and goes down a path of browse names.
 * Nothing here changes a node.
 */
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/declaredchildren.h"
#include "services/instantiator.h"

#include <algorithm>
#include <set>

namespace {

/// Whether a placeholder in the type of the node's parent asks for nodes like this one.
bool fitsPlaceholderOfParent(const ZuVideNode *node, const UaNodeId &rule)
{
    // Without a parent instance there is no type whose placeholders could apply, so nodes directly
    // below a type or a folder without a known type end here or at the next lookup with false.
    const ZuVideNode *parent = node->modelParent();
    if (!parent || !(parent->nodeClass() & NodeClasses::Instances))
        return false;
    ZuVideNode *parentType = ZuVideNode::findNode(parent->typeDefinitionId());
    if (!parentType)
        return false;
    const UaNodeId typeId = node->typeDefinitionId();
    const Instantiator::TypeComponents components = Instantiator::findTypeComponents(parentType);
    // The node's type may be a subtype of the placeholder's type, not the reverse. A placeholder
    // for type A with subtype B accepts nodes of type A and of type B.
    return std::ranges::any_of(components, [&](const ZuVideNode *component) {
        return (component->nodeClass() & NodeClasses::Instances)
            && component->modellingRule() == rule
            && ZuVideNode::isTypeOrSubtype(typeId, component->typeDefinitionId());
    });
}

/// The types of the references by which the parent holds its child. A child that is about to be
/// deleted still lists them, its parent does not.
QList<UaNodeId> holdingReferenceTypes(const ZuVideNode *parent, const ZuVideNode *child)
{
    QList<UaNodeId> types;
    for (const QPointer<UaReference> &reference : child->references()) {
        // The reference has to be found from both sides: the child's list alone would still count
        // a parent that has let go of it.
        if (reference->target() == child && reference->source() == parent
            && reference->createsAddressSpace()
            && parent->reference(child->nodeId(), reference->referenceType(), false))
            types.append(reference->referenceType());
    }
    return types;
}

/// The node so many model parents above.
ZuVideNode *ancestor(ZuVideNode *node, qsizetype levels)
{
    // Zero levels give the node itself, and a chain that is too short gives null, which callers
    // have to expect.
    for (; node && levels > 0; --levels)
        node = node->modelParent();
    return node;
}

} // namespace

bool Instantiator::checkPlaceHolder(ZuVideNode *node, const UaNodeId &rule)
{
    if (!(node->nodeClass() & NodeClasses::Members))
        return false;
    // A declaration, or a node that has one, is judged by the modelling rule alone. It does not
    // fall through to the parent's type, even when the rule does not match.
    if (isInstanceDeclaration(node) || node->hasInstanceDeclarationNode())
        return checkModellingRule(node, rule);
    return (node->nodeClass() & NodeClasses::Instances) && fitsPlaceholderOfParent(node, rule);
}

bool Instantiator::isMandatoryPlaceHolder(ZuVideNode *node)
{
    return checkPlaceHolder(node, BaseNodeId::MandatoryPlaceholder);
}

bool Instantiator::isOptionalPlaceHolder(ZuVideNode *node)
{
    return checkPlaceHolder(node, BaseNodeId::OptionalPlaceholder);
}

bool Instantiator::hasPlaceholderChildren(ZuVideNode *node)
{
    // Methods are left out here, while placeholderChildrenTypes() does not filter by node class.
    return std::ranges::any_of(DeclaredChildren::of(node), [](const auto &child) {
        return child.declaration->nodeClass() != ZuVideNode::Method
            && (isOptionalPlaceHolder(child.declaration)
                || isMandatoryPlaceHolder(child.declaration));
    });
}

Instantiator::TypeComponents Instantiator::findTypeComponents(ZuVideNode *type)
{
    TypeComponents components;
    for (const DeclaredChildren::Child &child : DeclaredChildren::of(type))
        components.insert(child.declaration->browseName(), child.declaration);
    return components;
}

QList<Instantiator::Placeholder> Instantiator::placeholderChildrenTypes(ZuVideNode *node)
{
    QList<Placeholder> placeholders;
    for (const DeclaredChildren::Child &child : DeclaredChildren::of(node)) {
        ZuVideNode *declaration = child.declaration;
        // The third member is null when the type definition of the declaration is not loaded.
        if (Placeholders::isRule(declaration->modellingRule())) {
            placeholders.append({ declaration, declaration->modellingRule(),
                                  ZuVideNode::findNode(declaration->typeDefinitionId()) });
        }
    }
    return placeholders;
}

// Gathers placeholders from the leaders of the node first and from the type last. If a leader and
// the type both declare one with the same browse name, the leader's is offered and the type's is
// dropped.
QList<Instantiator::Placeholder> Instantiator::offeredPlaceholders(const ZuVideNode *node,
                                                                   ZuVideNode *type)
{
    QList<Placeholder> offered;
    std::set<UaQualifiedName> names;
    QList<ZuVideNode *> holders = leadersOf(node);
    holders.append(type);
    for (ZuVideNode *holder : std::as_const(holders)) {
        for (const Placeholder &placeholder : placeholderChildrenTypes(holder)) {
            if (names.insert(placeholder.declaration->browseName()).second)
                offered.append(placeholder);
        }
    }
    return offered;
}

// Lists what an instance of the type would get, with the types of the references that hold each
// child. A child held by two references appears once, with both types.
QList<Instantiator::Component> Instantiator::components(const UaNodeId &typeId)
{
    QList<Component> components;
    std::set<UaQualifiedName> names;
    for (const ZuVideNode *declaringType : withSuperTypes(ZuVideNode::findNode(typeId))) {
        for (const QPointer<ZuVideNode> &child : declaringType->modelChildren()) {
            const QList<UaNodeId> referenceTypes = holdingReferenceTypes(declaringType, child);
            // A child that is no longer held is skipped before its name is recorded. Otherwise it
            // would hide a child of the same name that a supertype still declares.
            if (referenceTypes.isEmpty() || names.contains(child->browseName()))
                continue;
            names.insert(child->browseName());
            components.append({ child, referenceTypes });
        }
    }
    return components;
}

ZuVideNode *Instantiator::overrideNode(ZuVideNode *node, const UaQualifiedName &browseName,
                                       const QList<UaNodeId> &referenceTypes)
{
    // Without given types, Aggregates and its subtypes count. Given types have to match exactly,
    // so a subtype of a listed type is not accepted.
    const auto counts = [&referenceTypes](const UaNodeId &type) {
        return referenceTypes.isEmpty() ? ZuVideNode::isTypeOrSubtype(type, BaseNodeId::Aggregates)
                                        : referenceTypes.contains(type);
    };
    // The first entry is left out, so that a node is not reported as overriding its own child.
    for (const ZuVideNode *type : withSuperTypes(node).mid(1)) {
        for (const QPointer<UaReference> &reference : type->outgoingReferences()) {
            ZuVideNode *target = reference->target();
            if (target && target->browseName() == browseName && counts(reference->referenceType()))
                return target;
        }
    }
    return nullptr;
}

bool Instantiator::isOverride(ZuVideNode *node, const UaQualifiedName &browseName)
{
    return overrideNode(node, browseName);
}

ZuVideNode *Instantiator::findComponentFromSuperType(ZuVideNode *type,
                                                     const UaQualifiedName &browseName)
{
    return overrideNode(type, browseName);
}

// Follows the path from the type down to the declaration that corresponds to the node. Once a name
// is not found, the search goes on in the type of the instance that lies at this place of the
// path. An empty path gives the type itself.
ZuVideNode *Instantiator::findInstanceDeclarationHelper(ZuVideNode *node,
                                                        QList<UaQualifiedName> path,
                                                        ZuVideNode *type)
{
    ZuVideNode *declaration = type;
    while (!path.isEmpty()) {
        // The node's own children come before those of its supertypes, so an override is found
        // before what it overrides.
        ZuVideNode *next = forwardTarget(declaration, BaseNodeId::Aggregates, path.first());
        if (!next)
            next = findComponentFromSuperType(declaration, path.first());
        if (!next || next == declaration) {
            // The path still holds the names not yet found, so its size says how far above the
            // node the search stands. With the path A, B and A already found, one name is left,
            // and the ancestor one level up is the instance A, whose type may declare B.
            const ZuVideNode *parent = ancestor(node, path.size());
            ZuVideNode *parentType
                = parent ? ZuVideNode::findNode(parent->typeDefinitionId()) : nullptr;
            // The same type a second time has nothing new to offer. Giving up here ends the search
            // for a name that is declared nowhere.
            if (!parentType || parentType == type)
                return nullptr;
            // The path is not shortened, so the next round looks for the same name in the new
            // type.
            next = parentType;
            type = parentType;
        } else {
            path.removeFirst();
        }
        declaration = next;
    }
    return declaration;
}
