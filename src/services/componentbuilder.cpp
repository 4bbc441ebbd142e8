/*
 * Builds the nodes below a node from declarations or from an existing original. Creation from a
 * type runs through createDeclaredParts, createParts and createComponentsRecursive, which call
 * each other until a declaration has no more mandatory parts or would come round again. m_lstPath
 * carries the declarations under way and is empty again when the outermost call returns. Copying
 * an original takes two passes: copyChildren makes the nodes and fills a map from original to
 * copy, then copyComponentsRecursive uses the finished map to redirect the references.
 */
#include "componentbuilder.h"

#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/childreferences.h"
#include "services/editablemodel.h"
#include "services/holdingreference.h"
#include "services/instantiator.h"

namespace {

bool isMandatoryPlaceholder(const ZuVideNode *declaration)
{
    return declaration->modellingRule() == BaseNodeId::MandatoryPlaceholder;
}

ZuVideNode *createCopy(const ZuVideNode *source, const ZuVideNode *parent, quint16 namespaceIndex,
                       const QString &name)
{
    const ZuVideNode::NodeClass nodeClass = source->nodeClass();
    // The id is built from the parent's id, so the parent must have its final one before its parts
    // are created.
    ZuVideNode *node = ZuVideNode::createInstance(
        nodeClass,
        Instantiator::nodeIdFromParentNodeId(parent->nodeId(), namespaceIndex, nodeClass, name));
    ZuVideNode::copy(source, node);
    return node;
}

UaNodeId holdingType(const ZuVideNode *declaration)
{
    const UaReference *reference = holdingReference(declaration);
    return reference ? reference->referenceType() : BaseNodeId::HasComponent;
}

/// Refers to what stands in the node's top instance where the declaration stands in its type.
bool referToCounterpart(ZuVideNode *node, ZuVideNode *declaration, const UaNodeId &referenceType)
{
    // Without a model parent there is no path from a type down to the declaration, hence no
    // counterpart to look for. The result is also false when the top instance has nothing at that
    // path; no node is created in its place.
    if (!declaration->hasModelParent())
        return false;
    ZuVideNode *counterpart = Instantiator::nodeWithPath(
        Instantiator::topInstance(node), Instantiator::browsePathToRoot(declaration));
    return counterpart && Instantiator::addReference(node, counterpart, referenceType);
}

} // namespace

void ComponentBuilder::createComponents(ZuVideNode *node, const UaNodeId &typeId)
{
    if (!node)
        return;
    for (const ZuVideNode *type : withSuperTypes(ZuVideNode::findNode(typeId)))
        createDeclaredParts(node, type);
}

bool ComponentBuilder::createOptionalComponent(ZuVideNode *parent, ZuVideNode *declaration,
                                               quint16 namespaceIndex)
{
    if (!Instantiator::canBrowseNameBeAdded(parent, declaration->browseName()))
        return false;
    const ZuVideNode *declaredParent = declaration->modelParent();
    if (!declaredParent || declaredParent->browseName() != parent->browseName())
        return referToCounterpart(parent, declaration, holdingType(declaration));
    createComponentsRecursive(parent, declaration, holdingType(declaration), namespaceIndex);
    return true;
}

void ComponentBuilder::createDeclaredParts(ZuVideNode *node, const ZuVideNode *holder)
{
    // The holder's own parts come first. The declarations it overrides are read afterwards, and a
    // name that is already taken is passed over in createComponentsRecursive, so the overriding
    // part wins.
    createParts(node, holder, true);
    if (!(holder->nodeClass() & NodeClasses::Types)) {
        for (const ZuVideNode *overridden : m_places.of(holder).declarations())
            createParts(node, overridden, false);
    }

    // A declaration does not repeat the placeholders of its type.
    ZuVideNode *type = ZuVideNode::findNode(holder->typeDefinitionId());
    // In type mode the placeholders stay with the type. For an instance they are fetched from the
    // type here, and those that the holder has already supplied under the same part name are
    // dropped by the name check.
    if (m_bTypeMode || !type)
        return;
    for (ZuVideNode *part : Instantiator::findTypeComponents(type)) {
        if (isMandatoryPlaceholder(part))
            createComponentsRecursive(node, part, holdingType(part),
                                      node->nodeId().namespaceIndex());
    }
}

void ComponentBuilder::createParts(ZuVideNode *node, const ZuVideNode *holder,
                                   bool withPlaceholders)
{
    const quint16 namespaceIndex = node->nodeId().namespaceIndex();
    for (const auto &reference : forwardReferences(holder, BaseNodeId::Aggregates)) {
        ZuVideNode *part = reference->target();
        // Optional parts are left out here; they come one at a time through
        // createOptionalComponent. Placeholders count only for the holder itself, not for the
        // declarations it overrides.
        if (part->modellingRule() != BaseNodeId::Mandatory
            && !(withPlaceholders && isMandatoryPlaceholder(part)))
            continue;
        // A part that the holder merely refers to has its place elsewhere in the type. Copying it
        // here would give the instance two nodes for one declaration, so the node gets a reference
        // to the counterpart, provided that one exists by now.
        if (part->modelParent() == holder)
            createComponentsRecursive(node, part, reference->referenceType(), namespaceIndex);
        else
            referToCounterpart(node, part, reference->referenceType());
    }
}

void ComponentBuilder::createComponentsRecursive(ZuVideNode *parent, ZuVideNode *declaration,
                                                 const UaNodeId &referenceType,
                                                 quint16 namespaceIndex)
{
    // Instance declarations keep the browse name of the placeholder, while a real instance needs a
    // name of its own. The check below and the node id both use this name.
    const UaQualifiedName name
        = m_bTypeMode ? declaration->browseName() : Placeholders::partName(declaration);
    // Types may contain themselves, so each of these conditions ends a recursion. If A has a
    // mandatory part B and B leads to A again, the path is A, B when A comes up the second time,
    // and no further node is made. The parent checks cover a declaration that is the parent itself
    // or stands above it, which would otherwise be copied into itself.
    const bool hasNoEnd = m_lstPath.contains(declaration) || declaration == parent
        || declaration->isParentOf(parent)
        || (isMandatoryPlaceholder(declaration)
            && Instantiator::wouldRepeatType(parent, declaration));
    if (hasNoEnd || !Instantiator::canBrowseNameBeAdded(parent, name))
        return;

    // Without a model to write to, the part is dropped together with everything below it.
    // Otherwise the claimed namespace is the one that counts: the copy gets it, and createParts
    // reads it from the copy for the parts further down.
    const std::optional<quint16> model = claimModelForCopy(declaration, namespaceIndex);
    if (!model)
        return;
    ZuVideNode *node = createCopy(declaration, parent, *model, name.name());
    if (!m_bTypeMode)
        Placeholders::setPartName(node, declaration);
    // The copy must be tied to its parent before its own parts follow, because referToCounterpart
    // starts from the top instance above the node it is given.
    node->setInstanceDeclarationNode(declaration);
    node->setModelParent(parent);
    Instantiator::addReference(parent, node, referenceType);
    copyTypeAndRule(node, declaration);

    // Append and removeLast must stay paired around the call. The path then holds just the
    // ancestors, and the same declaration can still be used in a sibling branch.
    m_lstPath.append(declaration);
    createDeclaredParts(node, declaration);
    m_lstPath.removeLast();
}

void ComponentBuilder::copyTypeAndRule(ZuVideNode *copy, const ZuVideNode *source) const
{
    if (ZuVideNode *type = ZuVideNode::findNode(source->typeDefinitionId()))
        Instantiator::addReference(copy, type, BaseNodeId::HasTypeDefinition);
    AwaitedReferences::copyType(source, copy);
    // Modelling rules belong to declarations, so a copy made outside type mode gets none, even if
    // its source has one.
    ZuVideNode *rule = ZuVideNode::findNode(source->modellingRule());
    if (rule && m_bTypeMode)
        Instantiator::addReference(copy, rule, BaseNodeId::HasModellingRule);
}

/// The file of the copy's model could hold neither its name nor its type.
static bool liesInHigherModel(const ZuVideNode *node, const ZuVideNode *copy)
{
    // A copy in namespace 2 can't use a node in namespace 3, but can use one in 2 or 0.
    return node->nodeId().namespaceIndex() > copy->nodeId().namespaceIndex();
}

void ComponentBuilder::copyComponentsRecursive(ZuVideNode *copy, ZuVideNode *source)
{
    // The source is entered with its copy from the start, so references from below back to the
    // source end at the copy.
    QHash<ZuVideNode *, ZuVideNode *> copies{ { source, copy } };
    QList<ZuVideNode *> sources{ source };
    copyChildren(source, copies, sources);

    // Only now does each child have its copy, and no original a second holder.
    for (ZuVideNode *original : std::as_const(sources)) {
        // If A and B are both copied, a reference from A to B becomes one between their copies. A
        // target outside the copied nodes is kept as it is, but only for references that create
        // the address space and when the copy's model may refer to it.
        for (const QPointer<UaReference> &reference : original->outgoingReferences()) {
            ZuVideNode *target = reference->target();
            if (target
                && (copies.contains(target)
                    || (reference->createsAddressSpace() && !liesInHigherModel(target, copy)))) {
                Instantiator::addReference(copies.value(original), copies.value(target, target),
                                           reference->referenceType());
            }
        }
    }
}

/// Its children, and what says how its history is kept.
static QList<QPointer<UaReference>> referencesToCopy(const ZuVideNode *node)
{
    QList<QPointer<UaReference>> references = referencesInView(node, ReferenceView::Children);
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        if (reference->target()
            && Instantiator::isHistoricalDataConfiguration(reference->target(),
                                                           reference->referenceType()))
            references.append(reference);
    }
    return references;
}

/// The one that the type of a node above the copy has for it. What a type declares only around the
/// original does not hold for the copy.
static ZuVideNode *declarationForCopy(const ZuVideNode *copy, const ZuVideNode *original)
{
    // Climbs from the copy's parent and takes the first declaration whose type fits one of the
    // holders. A pump declared by a boiler type thus loses its declaration when it is copied below
    // a tank of an unrelated type, and the result is null.
    for (ZuVideNode *declaration : leadersOf(original)) {
        const ZuVideNode *type = Instantiator::findType(declaration);
        for (const ZuVideNode *holder = copy->modelParent(); type && holder;
             holder = holder->modelParent()) {
            if (ZuVideNode::isTypeOrSubtype(holder->typeDefinitionId(), type->nodeId()))
                return declaration;
        }
    }
    return nullptr;
}

void ComponentBuilder::copyChildren(ZuVideNode *source, QHash<ZuVideNode *, ZuVideNode *> &copies,
                                    QList<ZuVideNode *> &sources) const
{
    ZuVideNode *parent = copies.value(source);
    for (const QPointer<UaReference> &reference : referencesToCopy(source)) {
        ZuVideNode *child = reference->target();
        // A child that is reachable in two ways, or listed twice by referencesToCopy, is copied
        // once; the second pass adds the remaining references. The check also ends cycles.
        if (copies.contains(child) || liesInHigherModel(child, parent))
            continue;
        ZuVideNode *copy = createCopy(child, parent, parent->nodeId().namespaceIndex(),
                                      child->browseName().name());
        Instantiator::addReference(parent, copy, reference->referenceType());
        // This has to precede the search for the declaration, which starts at the copy's model
        // parent and finds nothing without one.
        if (child->hasModelParent())
            copy->setModelParent(parent);
        copy->setInstanceDeclarationNode(declarationForCopy(copy, child));
        copy->setSymbolicName(child->storedSymbolicName());
        copy->setNodeAccessInfo(child->nodeAccessInfo());
        // The type must be in place before the children follow, since declarationForCopy compares
        // the types of the nodes above them.
        copyTypeAndRule(copy, child);
        // Entered before the recursion, so that a reference from further down back to this child
        // does not copy it again.
        copies.insert(child, copy);
        sources.append(child);
        copyChildren(child, copies, sources);
    }
}
