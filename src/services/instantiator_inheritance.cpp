#include "services/forwardreferences.h"
#include "services/instantiator.h"

#include <algorithm>

namespace {

constexpr int s_iInstances = ZuVideNode::Object | ZuVideNode::Variable;

/// The type and its supertypes, nearest first.
QList<ZuVideNode *> withSuperTypes(ZuVideNode *type)
{
    QList<ZuVideNode *> types;
    for (; type && !types.contains(type); type = Instantiator::superType(type))
        types.append(type);
    return types;
}

/// Whether a placeholder in the type of the node's parent asks for nodes like this one.
bool fitsPlaceholderOfParent(const ZuVideNode *node, const UaNodeId &rule)
{
    const ZuVideNode *parent = node->modelParent();
    if (!parent || !(parent->nodeClass() & s_iInstances))
        return false;
    ZuVideNode *parentType = ZuVideNode::findNode(parent->typeDefinitionId());
    if (!parentType)
        return false;
    const UaNodeId typeId = node->typeDefinitionId();
    const Instantiator::TypeComponents components = Instantiator::findTypeComponents(parentType);
    return std::ranges::any_of(components, [&](const ZuVideNode *component) {
        return (component->nodeClass() & s_iInstances) && component->modellingRule() == rule
            && ZuVideNode::isTypeOrSubtype(typeId, component->typeDefinitionId());
    });
}

} // namespace

bool Instantiator::checkPlaceHolder(ZuVideNode *node, const UaNodeId &rule)
{
    if (!(node->nodeClass() & (s_iInstances | ZuVideNode::Method)))
        return false;
    if (isInstanceDeclaration(node) || node->hasInstanceDeclarationNode())
        return checkModellingRule(node, rule);
    return (node->nodeClass() & s_iInstances) && fitsPlaceholderOfParent(node, rule);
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
    for (const ZuVideNode *type : withSuperTypes(node)) {
        for (ZuVideNode *child : forwardTargets(type, BaseNodeId::Aggregates)) {
            if (child->nodeClass() != ZuVideNode::Method
                && (isOptionalPlaceHolder(child) || isMandatoryPlaceHolder(child)))
                return true;
        }
    }
    return false;
}

Instantiator::TypeComponents Instantiator::findTypeComponents(ZuVideNode *type)
{
    TypeComponents components;
    for (const ZuVideNode *declaringType : withSuperTypes(type)) {
        for (ZuVideNode *component : forwardTargets(declaringType, BaseNodeId::Aggregates)) {
            if (!components.contains(component->browseName()))
                components.insert(component->browseName(), component);
        }
    }
    return components;
}
