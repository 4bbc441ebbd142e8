/*
 * Answers questions about how nodes, types and declarations hang together, and ends with a few
 * functions that write to nodes or values. One group climbs or descends along model parents, as
 * topInstance() and nodeWithPath() do in opposite directions. Another follows references, to find
 * instances, children and loops, and remembers the visited nodes where the graph could lead back
 * to them. Whether a node counts as optional or mandatory goes through findType(): inside a type
 * its own modelling rule decides, elsewhere that of its declaration.
 */
#include "instantiator.h"

#include "core/uaextensionobject.h"
#include "nodes/complexdatautils.h"
#include "nodes/forwardreferences.h"
#include "nodes/supertypes.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/declaredplaces.h"
#include "services/models/modifiednamespaces.h"

#include <QSet>

#include <algorithm>
#include <functional>

namespace {

bool hasSubtypeInNamespace(const ZuVideNode *type, quint16 namespaceIndex)
{
    // The callers pass on what findNode() gave them, which is null if the base type is not loaded.
    if (!type)
        return false;
    const QList<UaNodeId> types = ZuVideNode::allSubTypesOf(type->nodeId(), true);
    return std::ranges::any_of(types, [namespaceIndex](const UaNodeId &id) {
        return id.namespaceIndex() == namespaceIndex;
    });
}

bool hasOptionalChildren(ZuVideNode *type, QSet<ZuVideNode *> &visited)
{
    // The set is shared by all holders of one search. False means that this node adds nothing new:
    // had it led to an optional child, the search would have ended there.
    if (visited.contains(type))
        return false;
    visited.insert(type);
    for (ZuVideNode *child : forwardTargets(type, BaseNodeId::Aggregates)) {
        // Only children that belong to this holder count. One that is merely referenced here has
        // its model parent elsewhere.
        if (child->modelParent() == type
            && (Instantiator::isOptional(child) || hasOptionalChildren(child, visited)))
            return true;
    }
    return false;
}

} // namespace

ZuVideNode *Instantiator::findType(ZuVideNode *node)
{
    // Data types have no instances, but they can hold properties, and those stand inside a type as
    // well.
    constexpr int types = NodeClasses::InstanceTypes | ZuVideNode::DataType;
    while (node && !(node->nodeClass() & types))
        node = node->modelParent();
    return node;
}

bool Instantiator::isInstanceDeclaration(ZuVideNode *node)
{
    // Also true for a type itself, as findType() starts with the node and not with its parent.
    return findType(node) != nullptr;
}

bool Instantiator::checkModellingRule(ZuVideNode *node, const UaNodeId &rule)
{
    // Without a declaration the result is false for every rule, so a node of the user's own is
    // neither optional nor mandatory.
    const ZuVideNode *declaration
        = isInstanceDeclaration(node) ? node : findInstanceDeclaration(node);
    return declaration && declaration->modellingRule() == rule;
}

bool Instantiator::isOptional(ZuVideNode *node)
{
    return checkModellingRule(node, BaseNodeId::Optional);
}

bool Instantiator::isMandatory(ZuVideNode *node)
{
    return checkModellingRule(node, BaseNodeId::Mandatory);
}

ZuVideNode *Instantiator::findInstanceDeclaration(ZuVideNode *node)
{
    return node->instanceDeclarationNode();
}

bool Instantiator::isChild(ZuVideNode *node)
{
    return node->hasModelParent();
}

ZuVideNode *Instantiator::topInstance(ZuVideNode *node)
{
    QList<UaQualifiedName> path;
    return topInstance(node, path);
}

ZuVideNode *Instantiator::topInstance(ZuVideNode *node, QList<UaQualifiedName> &path)
{
    // The name of the top node is not part of the path: from C in A/B/C the path becomes B, C and
    // the result is A.
    while (ZuVideNode *parent = node->modelParent()) {
        path.prepend(node->browseName());
        node = parent;
    }
    return node;
}

QList<UaQualifiedName> Instantiator::browsePathToRoot(ZuVideNode *node)
{
    QList<UaQualifiedName> path;
    topInstance(node, path);
    return path;
}

ZuVideNode *Instantiator::nodeWithPath(ZuVideNode *start, const QList<UaQualifiedName> &path)
{
    // An empty path leads to the start itself. Together with topInstance() this finds the
    // counterpart of a node below another top node.
    ZuVideNode *node = start;
    for (const UaQualifiedName &name : path) {
        const QList<QPointer<ZuVideNode>> children = node->modelChildren();
        const auto child = std::ranges::find(children, name, &ZuVideNode::browseName);
        if (child == children.end())
            return nullptr;
        node = *child;
    }
    return node;
}

void Instantiator::adjustBrowsePath(ZuVideNode *node, QList<UaQualifiedName> &path)
{
    // Makes the path relative to the node: for B, the path A, B, C becomes C. If the name does not
    // occur, indexOf() gives -1, so 0 entries are removed.
    if (!(node->nodeClass() & NodeClasses::InstanceTypes))
        path.remove(0, path.indexOf(node->browseName()) + 1);
}

bool Instantiator::isSuperType(ZuVideNode *node, ZuVideNode *candidate)
{
    QSet<ZuVideNode *> visited;
    // Moves up before it compares, so a type is not its own supertype. The set ends the climb if
    // supertypes form a circle.
    while (node && !visited.contains(node)) {
        visited.insert(node);
        node = node->superType();
        if (node == candidate)
            return true;
    }
    return false;
}

ZuVideNode *Instantiator::typeDefinition(ZuVideNode *node)
{
    // Null has two meanings here: no such reference, or one without a target node.
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference->referenceType() == BaseNodeId::HasTypeDefinition)
            return reference->target();
    }
    return nullptr;
}

bool Instantiator::isHistoricalDataConfiguration(ZuVideNode *node, const UaNodeId &referenceTypeId)
{
    return node->nodeClass() == ZuVideNode::Object
        && ZuVideNode::isTypeOrSubtype(referenceTypeId, BaseNodeId::HasHistoricalConfiguration)
        && ZuVideNode::isTypeOrSubtype(node->typeDefinitionId(),
                                       BaseNodeId::HistoricalDataConfigurationType);
}

bool Instantiator::hasEnumsOrStructures(quint16 namespaceIndex)
{
    return hasSubtypeInNamespace(ZuVideNode::findNode(BaseNodeId::Structure), namespaceIndex)
        || hasSubtypeInNamespace(ZuVideNode::findNode(BaseNodeId::Enumeration), namespaceIndex);
}

QList<ZuVideNode *> Instantiator::partHolders(ZuVideNode *typeOrDeclaration)
{
    if (!typeOrDeclaration)
        return {};
    // The result runs from the node and its supertypes over the declarations of its place to its
    // type and the supertypes of that. A node may occur more than once, which the set in
    // hasOptionalChildren() absorbs.
    DeclaredPlaces places;
    return withSuperTypes(typeOrDeclaration) + places.placeOf(typeOrDeclaration).declarations()
        + withSuperTypes(ZuVideNode::findNode(typeOrDeclaration->typeDefinitionId()));
}

bool Instantiator::hasOptionalChildren(ZuVideNode *typeOrDeclaration)
{
    QSet<ZuVideNode *> visited;
    return std::ranges::any_of(partHolders(typeOrDeclaration), [&visited](ZuVideNode *holder) {
        return ::hasOptionalChildren(holder, visited);
    });
}

QList<ZuVideNode *> Instantiator::findInstances(ZuVideNode *type)
{
    QList<ZuVideNode *> instances;
    if (!(type->nodeClass() & NodeClasses::InstanceTypes))
        return instances;
    // Past the check above only object types and variable types are left, so two cases are enough.
    const ZuVideNode::NodeClass wanted
        = type->nodeClass() == ZuVideNode::ObjectType ? ZuVideNode::Object : ZuVideNode::Variable;

    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(type->nodeId(), true)) {
        const ZuVideNode *subtype = ZuVideNode::findNode(id);
        if (!subtype)
            continue;
        for (const QPointer<UaReference> &reference : subtype->references()) {
            ZuVideNode *instance = reference->source();
            // The list holds references in both directions. Comparing the type of the source with
            // the id makes sure that the source is an instance of this very subtype, and thus
            // found under one subtype only.
            if (reference->referenceType() == BaseNodeId::HasTypeDefinition && instance
                && instance->nodeClass() == wanted && instance->typeDefinitionId() == id)
                instances.append(instance);
        }
    }
    // Makes the order independent of that of the subtypes and references.
    std::ranges::sort(instances, std::less(), &ZuVideNode::nodeId);
    return instances;
}

QList<ZuVideNode *> Instantiator::findInstancesAndOverrides(ZuVideNode *type)
{
    QList<ZuVideNode *> found = findInstances(type);
    QList<QPointer<ZuVideNode>> declarations = type->modelChildren();
    // Goes by index because the list grows during the walk, which would invalidate iterators. If D
    // is overridden by D1 and D1 by D2, it grows from D to D, D1 and then D, D1, D2.
    for (qsizetype i = 0; i < declarations.size(); ++i) {
        for (const QPointer<ZuVideNode> &overriding : declarations.at(i)->overridesNodes()) {
            declarations.append(overriding); // what overrides that, too
            if (overriding->nodeClass() & NodeClasses::Instances)
                found.append(overriding);
        }
    }
    return found;
}

QList<ZuVideNode *> Instantiator::findInstancesForDunmarrow()
{
    QList<ZuVideNode *> instances;
    // Nodes inside types are included, as only the NodeClass and the namespace are tested.
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // All types derive from one of the base model.
        if ((node->nodeClass() & NodeClasses::Instances) && node->nodeId().namespaceIndex() > 0)
            instances.append(node);
    }
    return instances;
}

QList<QPointer<ZuVideNode>> Instantiator::componentsOfInstance(ZuVideNode *node)
{
    const QList<ZuVideNode *> components = forwardTargets(node, BaseNodeId::Aggregates);
    return { components.begin(), components.end() };
}

QList<ZuVideNode *> Instantiator::childNodes(ZuVideNode *node)
{
    // Targets are entered when they are put on the stack, not when they are taken off, so a node
    // held by two others appears once and a circle ends.
    QSet<ZuVideNode *> found{ node };
    QList<ZuVideNode *> result;
    for (QList<ZuVideNode *> open{ node }; !open.isEmpty();) {
        result.append(open.takeLast());
        const QList<QPointer<UaReference>> references = result.last()->outgoingReferences();
        // Goes backwards because the last one added is taken first. If the node holds A and B, and
        // A holds C, the result is A, C, B: each child is followed by what is below it, in the
        // order of the references.
        for (auto it = references.crbegin(); it != references.crend(); ++it) {
            if (NodeDeletion::goesWithHolder(*it) && !found.contains((*it)->target())) {
                found.insert((*it)->target());
                open.append((*it)->target());
            }
        }
    }
    // The first entry is the node itself, which is not its own child.
    return result.sliced(1);
}

bool Instantiator::createsLoop(ZuVideNode *source, ZuVideNode *target,
                               const UaNodeId &referenceTypeId)
{
    // References that are not hierarchical cannot close a loop. The two kinds are searched one
    // after the other, each along its own references.
    return ZuVideNode::isTypeOrSubtype(referenceTypeId, BaseNodeId::HierarchicalReferences)
        && (isReachable(source, target, BaseNodeId::HasSubtype)
            || isReachable(source, target, BaseNodeId::Aggregates));
}

bool Instantiator::isHierarchicallyReferencedByRoot(ZuVideNode *node)
{
    if (!node)
        return false;
    QSet<const ZuVideNode *> visited{ node };
    QList<const ZuVideNode *> open{ node };
    while (!open.isEmpty()) {
        const ZuVideNode *child = open.takeLast();
        for (const QPointer<UaReference> &reference : child->references()) {
            // Only incoming references lead up, and only those that build the address space.
            if (reference->target() != child || !reference->createsAddressSpace())
                continue;
            // Compares the id and not the node, so the root folder need not be loaded.
            if (reference->sourceNodeId() == BaseNodeId::RootFolder)
                return true;
            const ZuVideNode *parent = reference->source();
            if (parent && !visited.contains(parent)) {
                visited.insert(parent);
                open.append(parent);
            }
        }
    }
    return false;
}

void Instantiator::applyNodeAccessInfoToChildren(ZuVideNode *node)
{
    // Goes by model parents, unlike the next function, which goes by references and can thus reach
    // nodes that belong to another parent.
    for (const QPointer<ZuVideNode> &child : node->modelChildrenAll())
        child->setNodeAccessInfo(node->nodeAccessInfo());
}

void Instantiator::applyNodeAccessInfoToHierarchicalReferencedNodes(ZuVideNode *node)
{
    for (ZuVideNode *child : node->hierarchicalReferencedNodes())
        child->setNodeAccessInfo(node->nodeAccessInfo());
}

void markModified(const QList<ZuVideNode *> &nodes)
{
    ModifiedNamespaces *tracker = ModifiedNamespaces::getInstance();
    if (!tracker)
        return;
    // Collected first, so that the tracker is told once for all nodes and not once for each.
    ModifiedNamespaceList namespaces;
    for (const ZuVideNode *node : nodes)
        namespaces.addNamespace(node->nodeId().namespaceIndex());
    tracker->namespacesModified(namespaces);
}

void updateIdentifier(UaExtensionObject &value, ZuVideNode *dataType)
{
    // A decoded value is named by its data type, an encoded one by the encoding of that type,
    // which has a NodeId of its own. The data type must not be null.
    if (value.encoding() == UaExtensionObject::Decoded)
        value.setIdentifier(dataType->nodeId());
    else
        updateIdentifierById(value, dataType->nodeId());
}

void updateIdentifierById(UaExtensionObject &value, const UaNodeId &dataTypeId)
{
    const ZuVideNode *dataType = ZuVideNode::findNode(dataTypeId);
    // The value keeps its identifier if the type is not loaded, and also if its encoding is
    // neither XML nor binary.
    if (!dataType)
        return;
    if (value.encoding() == UaExtensionObject::XmlEncoding)
        value.setIdentifier(ComplexDataUtils::getXmlIdentifier(dataType));
    else if (value.encoding() == UaExtensionObject::BinaryEncoding)
        value.setIdentifier(ComplexDataUtils::getBinaryIdentifier(dataType));
}
