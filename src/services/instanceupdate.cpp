#include "instanceupdate.h"

#include "nodes/forwardreferences.h"
#include "nodes/nodeclasses.h"
#include "nodes/supertypes.h"
#include "services/historyconfiguration.h"
#include "services/nodedeletion.h"
#include "services/valuefit.h"

#include <QDebug>

#include <algorithm>
#include <utility>

namespace {

void reportMissingParts(const ZuVideNode *node)
{
    for (const QPointer<UaReference> &reference : node->references()) {
        if (!reference->target()
            && ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Aggregates))
            qDebug("Istantiator::setTypeDefinition: Instances not available");
    }
}

/// The first aggregating reference to a child of that name, and of that class if one is given.
UaReference *referenceToChild(const ZuVideNode *node, const UaQualifiedName &name,
                              int nodeClasses = ~0)
{
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        const ZuVideNode *child = reference->target();
        if (child && (child->nodeClass() & nodeClasses) && child->browseName() == name
            && ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Aggregates))
            return reference;
    }
    return nullptr;
}

bool hasFittingType(const ZuVideNode *child, const ZuVideNode *declaration)
{
    const UaNodeId declared = declaration->typeDefinitionId();
    return declared.isNull() || ZuVideNode::isTypeOrSubtype(child->typeDefinitionId(), declared);
}

/// What was entered at an instance stays; all else is as the declaration says. Inside a type a
/// value stays only where the declaration has none: the number of a state, for one.
void copyAttributes(const ZuVideNode *declaration, ZuVideNode *node, bool insideType)
{
    const UaValue value = node->value();
    const UaNodeId formerDataType = node->dataTypeId();
    const quint8 history = node->accessLevel() & HistoryConfiguration::historyRead;
    const quint8 userHistory = node->userAccessLevel() & HistoryConfiguration::historyRead;
    ZuVideNode::copy(declaration, node);
    if (history && HistoryConfiguration::isConfigured(node)) { // the bit came with that
        node->setAccessLevel(node->accessLevel() | history);
        node->setUserAccessLevel(node->userAccessLevel() | userHistory);
    }
    if ((node->nodeClass() & NodeClasses::Values) && !value.isNull()
        && (!insideType || declaration->value().isNull()))
        carryValue(node, value, formerDataType, declaration->value());
}

QList<Instantiator::Component> aggregatedBy(const ZuVideNode *node)
{
    QList<Instantiator::Component> components;
    for (const auto &reference : forwardReferences(node, BaseNodeId::Aggregates))
        components.append({ reference->target(), { reference->referenceType() } });
    return components;
}

const Instantiator::Component *componentNamed(const QList<Instantiator::Component> &components,
                                              const UaQualifiedName &name)
{
    for (const Instantiator::Component &component : components) {
        if (component.declaration->browseName() == name)
            return &component;
    }
    return nullptr;
}

/// What a node follows: the parts of its declaration, and what its type declares beyond the type of
/// that one.
QList<Instantiator::Component> declaredParts(const ZuVideNode *node, const ZuVideNode *declaration)
{
    QList<Instantiator::Component> parts = aggregatedBy(declaration);
    const UaNodeId declaredType = declaration->typeDefinitionId();
    const UaNodeId typeId = node->typeDefinitionId();
    if (declaredType.isNull() || typeId == declaredType)
        return parts;

    for (const ZuVideNode *type : withSuperTypes(ZuVideNode::findNode(typeId))) {
        if (type->nodeId() == declaredType)
            break;
        for (const Instantiator::Component &component : aggregatedBy(type)) {
            if (!componentNamed(parts, component.declaration->browseName()))
                parts.append(component);
        }
    }
    return parts;
}

} // namespace

void InstanceUpdate::setTypeDefinition(ZuVideNode *node, const UaNodeId &typeId,
                                       bool includeOptional)
{
    if (!ZuVideNode::findNode(typeId))
        return;
    reportMissingParts(node);
    followComponents(node, typeId, { Instantiator::isInstanceDeclaration(node), includeOptional });
    removeUndeclaredChildren(node, typeId);
    forgetTypeAround(node);
    addAdditionalReferences(node);
}

void InstanceUpdate::modifyInstanceDeclaration(ZuVideNode *node)
{
    const UaNodeId typeId = node->typeDefinitionId();
    if (!ZuVideNode::findNode(typeId))
        return;
    followComponents(node, typeId, { true, true });
    forgetTypeAround(node);
    addAdditionalReferences(node);
}

const InstanceUpdate::TypeContent &InstanceUpdate::contentOf(const UaNodeId &typeId)
{
    auto content = m_mapTypes.constFind(typeId);
    if (content == m_mapTypes.cend()) {
        ZuVideNode *type = ZuVideNode::findNode(typeId);
        content = m_mapTypes.insert(typeId,
                                    { Instantiator::components(typeId),
                                      Instantiator::findTypeComponents(type),
                                      AdditionalReferences(type) });
    }
    return *content;
}

void InstanceUpdate::forgetTypeAround(ZuVideNode *node)
{
    const ZuVideNode *type = Instantiator::findType(node);
    if (!type)
        return;
    if (std::exchange(m_bOtherTypesChanged, false))
        m_mapTypes.clear();
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(type->nodeId(), true))
        m_mapTypes.remove(id);
    m_mapDeclarations.clear();
    m_setFollowing.clear();
}

void InstanceUpdate::followComponents(ZuVideNode *node, const UaNodeId &typeId, Creation creation)
{
    for (const Instantiator::Component &component : contentOf(typeId).components)
        followComponent(node, component, creation);
}

void InstanceUpdate::followComponent(ZuVideNode *node, const Instantiator::Component &component,
                                     Creation creation)
{
    const ZuVideNode *declaration = component.declaration;
    const UaNodeId rule = declaration->modellingRule();
    const bool isMandatory = rule == BaseNodeId::Mandatory;
    if (!isMandatory && rule != BaseNodeId::Optional)
        return;

    UaReference *toChild
        = referenceToChild(node, declaration->browseName(), declaration->nodeClass());
    if (toChild) {
        followOrReplace(node, toChild, component, creation);
        return;
    }
    const auto isAggregating = [](const UaNodeId &type) {
        return ZuVideNode::isTypeOrSubtype(type, BaseNodeId::Aggregates);
    };
    const auto type = std::ranges::find_if(component.referenceTypes, isAggregating);
    if (isMandatory && type != component.referenceTypes.end())
        create(node, component, *type, creation);
}

void InstanceUpdate::followOrReplace(ZuVideNode *node, UaReference *toChild,
                                     const Instantiator::Component &component, Creation creation)
{
    if (!NodeDeletion::goesWithHolder(toChild))
        return; // a method of the type itself, for one
    ZuVideNode *child = toChild->target();
    ZuVideNode *declaration = component.declaration;
    const UaNodeId declaredType = component.referenceTypes.first();
    if (!component.referenceTypes.contains(toChild->referenceType())) {
        delete toChild;
        Instantiator::addReference(node, child, declaredType);
    }
    if (child->nodeClass() == declaration->nodeClass() && hasFittingType(child, declaration)) {
        checkComponentsRecursive(child, declaration, creation);
        return;
    }
    deleteWithChildren(child);
    create(node, component, declaredType, creation);
}

void InstanceUpdate::removeUndeclaredChildren(ZuVideNode *node, const UaNodeId &typeId)
{
    const TypeContent &content = contentOf(typeId);
    const ZuVideNode *own = node->instanceDeclarationNode();
    const auto isDeclared = [&](const UaQualifiedName &name) {
        return content.aggregated.contains(name) || componentNamed(content.components, name)
            || (own && referenceToChild(own, name));
    };
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        if (!child)
            continue;
        const ZuVideNode *declaration = child->instanceDeclarationNode();
        // What a user or a file added stays unless the type had a child of that name.
        const bool isGone = declaration ? !isDeclared(declaration->browseName())
                                        : m_lstRemovedNames.contains(child->browseName());
        if (isGone)
            deleteWithChildren(child);
    }
}

void InstanceUpdate::addAdditionalReferences(ZuVideNode *node)
{
    if (ZuVideNode *declaration = node->instanceDeclarationNode()) {
        auto references = m_mapDeclarations.constFind(declaration);
        if (references == m_mapDeclarations.cend())
            references = m_mapDeclarations.insert(declaration, AdditionalReferences(declaration));
        references->addTo(node);
    } else {
        contentOf(node->typeDefinitionId()).references.addTo(node);
    }
}

void InstanceUpdate::checkComponentsRecursive(ZuVideNode *node, ZuVideNode *declaration,
                                              Creation creation)
{
    if (m_setFollowing.contains(node))
        return;
    m_setFollowing.insert(node);
    copyAttributes(declaration, node, creation.insideType);
    if (!Instantiator::isMadeFrom(node, declaration))
        node->setInstanceDeclarationNode(declaration);
    if (!(declaration->nodeClass() & NodeClasses::Members))
        return;

    const QList<Instantiator::Component> parts = declaredParts(node, declaration);
    removeGoneParts(node, parts);
    if (creation.insideType)
        node->setModellingRule(declaration->modellingRule());
    for (const Instantiator::Component &part : parts)
        followPart(node, part, creation);
}

void InstanceUpdate::removeGoneParts(const ZuVideNode *node,
                                     const QList<Instantiator::Component> &parts)
{
    for (const UaQualifiedName &name : m_lstRemovedNames) {
        const UaReference *toChild = referenceToChild(node, name);
        if (!toChild || !NodeDeletion::goesWithHolder(toChild))
            continue;
        const Instantiator::Component *part = componentNamed(parts, name);
        if (!part || part->declaration->nodeClass() != toChild->target()->nodeClass())
            deleteWithChildren(toChild->target());
    }
}

void InstanceUpdate::followPart(ZuVideNode *node, const Instantiator::Component &part,
                                Creation creation)
{
    const ZuVideNode *declaration = part.declaration;
    if (UaReference *toChild = referenceToChild(node, declaration->browseName()))
        followOrReplace(node, toChild, part, creation);
    else if (creation.insideType || declaration->modellingRule() == BaseNodeId::Mandatory)
        create(node, part, part.referenceTypes.first(), creation);
}

void InstanceUpdate::create(ZuVideNode *node, const Instantiator::Component &component,
                            const UaNodeId &referenceType, Creation creation)
{
    Instantiator::createComponentsRecursive(node, component.declaration, referenceType,
                                            creation.insideType, creation.includeOptional);
}

void InstanceUpdate::deleteWithChildren(ZuVideNode *node)
{
    QList<QPointer<ZuVideNode>> nodes{ node };
    for (ZuVideNode *child : Instantiator::childNodes(node))
        nodes.append(child);
    // A declaration takes its copies out of other types, too.
    for (const QPointer<ZuVideNode> &doomed : nodes + node->modelChildrenAll()) {
        m_bOtherTypesChanged
            |= std::ranges::any_of(doomed->similarNodes(), Instantiator::isInstanceDeclaration);
    }
    NodeDeletion::deleteWithChildren(node);
}
