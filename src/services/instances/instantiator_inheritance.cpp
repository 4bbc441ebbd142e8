#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"

#include <algorithm>

namespace {

/// Whether a placeholder in the type of the node's parent asks for nodes like this one.
bool fitsPlaceholderOfParent(const ZuVideNode *node, const UaNodeId &rule)
{
    const ZuVideNode *parent = node->modelParent();
    if (!parent || !(parent->nodeClass() & NodeClasses::Instances))
        return false;
    ZuVideNode *parentType = ZuVideNode::findNode(parent->typeDefinitionId());
    if (!parentType)
        return false;
    const UaNodeId typeId = node->typeDefinitionId();
    const Instantiator::TypeComponents components = Instantiator::findTypeComponents(parentType);
    return std::ranges::any_of(components, [&](const ZuVideNode *component) {
        return (component->nodeClass() & NodeClasses::Instances)
            && component->modellingRule() == rule
            && ZuVideNode::isTypeOrSubtype(typeId, component->typeDefinitionId());
    });
}

QList<Instantiator::Placeholder> placeholdersAmong(const QList<DeclaredPlace::Part> &parts)
{
    QList<Instantiator::Placeholder> placeholders;
    for (const DeclaredPlace::Part &part : parts) {
        if (Placeholders::isRule(part.rule)) {
            placeholders.append({ part.declaration, part.rule,
                                  ZuVideNode::findNode(part.declaration->typeDefinitionId()) });
        }
    }
    return placeholders;
}

/// The node so many model parents above.
ZuVideNode *ancestor(ZuVideNode *node, qsizetype levels)
{
    for (; node && levels > 0; --levels)
        node = node->modelParent();
    return node;
}

} // namespace

bool Instantiator::checkPlaceHolder(ZuVideNode *node, const UaNodeId &rule)
{
    if (!(node->nodeClass() & NodeClasses::Members))
        return false;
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
    const bool isType = node->nodeClass() & NodeClasses::Types;
    const QList<ZuVideNode *> children
        = isType ? findTypeComponents(node).values() : forwardTargets(node, BaseNodeId::Aggregates);
    return std::ranges::any_of(children, [](ZuVideNode *child) {
        return child->nodeClass() != ZuVideNode::Method
            && (isOptionalPlaceHolder(child) || isMandatoryPlaceHolder(child));
    });
}

Instantiator::TypeComponents Instantiator::findTypeComponents(ZuVideNode *type)
{
    TypeComponents components;
    for (const DeclaredPlace::Part &part : DeclaredPlaces().placeOfCopy(type).components())
        components.insert(part.declaration->browseName(), part.declaration);
    return components;
}

QList<Instantiator::Placeholder> Instantiator::placeholderChildrenTypes(ZuVideNode *node)
{
    return placeholdersAmong(DeclaredPlaces().placeOfCopy(node).components());
}

QList<Instantiator::Placeholder> Instantiator::offeredPlaceholders(const ZuVideNode *node,
                                                                   ZuVideNode *type)
{
    return node && type
        ? placeholdersAmong(DeclaredPlaces().placeIfTyped(node, type->nodeId()).components())
        : placeholderChildrenTypes(type);
}

QList<Instantiator::Component> Instantiator::components(const UaNodeId &typeId)
{
    QList<Component> components;
    DeclaredPlaces places; // keeps what it returns
    for (const DeclaredPlace::Part &part : places.placeOfInstance(typeId).parts()) {
        if (part.declaration->hasModelParent() && !part.isShared)
            components.append({ part.declaration, part.referenceTypes });
    }
    return components;
}

ZuVideNode *Instantiator::overrideNode(ZuVideNode *node, const UaQualifiedName &browseName,
                                       const QList<UaNodeId> &referenceTypes)
{
    if (!node || !(node->nodeClass() & NodeClasses::Types))
        return nullptr;
    DeclaredPlaces places;
    const DeclaredPlace::Part *part = places.placeOf(node).part(browseName);
    const auto counts = [&](const UaNodeId &type) { return part->referenceTypes.contains(type); };
    const bool isHeld = part
        && (referenceTypes.isEmpty() ? part->aggregatingType() != nullptr
                                     : std::ranges::any_of(referenceTypes, counts));
    return isHeld ? part->declaration.data() : nullptr;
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

ZuVideNode *Instantiator::findInstanceDeclarationHelper(ZuVideNode *node,
                                                        QList<UaQualifiedName> path,
                                                        ZuVideNode *type)
{
    ZuVideNode *declaration = type;
    while (!path.isEmpty()) {
        ZuVideNode *next = forwardTarget(declaration, BaseNodeId::Aggregates, path.first());
        if (!next)
            next = findComponentFromSuperType(declaration, path.first());
        if (!next || next == declaration) {
            const ZuVideNode *parent = ancestor(node, path.size());
            ZuVideNode *parentType
                = parent ? ZuVideNode::findNode(parent->typeDefinitionId()) : nullptr;
            if (!parentType || parentType == type)
                return nullptr;
            next = parentType;
            type = parentType;
        } else {
            path.removeFirst();
        }
        declaration = next;
    }
    return declaration;
}
