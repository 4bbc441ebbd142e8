/*
 * Makes the parts that a type or declaration gives a node, fits existing parts to their
 * declarations, and copies nodes with what is below them. createParts() and makePart() call each
 * other down the tree; m_lstPath holds the declarations they are in, which ends recursion and
 * tells the top level from those below. Shared parts are only noted in m_lstShared on the way, and
 * referToSharedParts() links them once the parts are made, so each entry point that makes or
 * narrows parts ends with it. copyComponentsRecursive() works without declared places: it goes by
 * the references of the originals and a map from each to its copy.
 */
#include "componentbuilder.h"

#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "services/instances/childreferences.h"
#include "services/instances/counterpart.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instantiator.h"
#include "services/models/editablemodel.h"
#include "services/values/variableshape.h"

#include <QScopedValueRollback>

namespace {

// The id is derived from that of the parent, so copies have to be made from the top down. The new
// node has no parent and no references from here; the callers add them.
ZuVideNode *createCopy(const ZuVideNode *source, const ZuVideNode *parent, quint16 namespaceIndex,
                       const QString &name)
{
    const ZuVideNode::NodeClass nodeClass = source->nodeClass();
    ZuVideNode *node = ZuVideNode::createInstance(
        nodeClass,
        Instantiator::nodeIdFromParentNodeId(parent->nodeId(), namespaceIndex, nodeClass, name));
    ZuVideNode::copy(source, node);
    if (const QString symbolicName = source->storedSymbolicName(); !symbolicName.isEmpty())
        node->setSymbolicName(symbolicName);
    return node;
}

UaNodeId holdingType(const ZuVideNode *declaration)
{
    const UaReference *reference = holdingReference(declaration);
    return reference ? reference->referenceType() : BaseNodeId::HasComponent;
}

bool isOfType(const ZuVideNode *node, const ZuVideNode *type)
{
    return ZuVideNode::isTypeOrSubtype(node->typeDefinitionId(), type->nodeId());
}

/// The nearest one of the type, the node included. Else the topmost.
ZuVideNode *instanceAround(ZuVideNode *node, const ZuVideNode *type)
{
    // Where no node around is of the type, this ends at the topmost one, so a caller that needs an
    // instance of the type has to check the result with isOfType().
    while (node->modelParent() && !isOfType(node, type))
        node = node->modelParent();
    return node;
}

/// What stands to the node as the part to its holder, which need not be the part's own.
ZuVideNode *counterpartBeside(const ZuVideNode *part, const ZuVideNode *holder, ZuVideNode *node)
{
    // Both climb in step until the holder is a parent of the part. With a part T/P that T/A
    // shares, and a node X/A, one step leads to T and X, and the counterpart of T/P is then sought
    // below X. Null when either runs out of parents first.
    for (; holder && node && !holder->isParentOf(part); holder = holder->modelParent())
        node = node->modelParent();
    return holder && node ? counterpart(node, holder, part, BelowPlaceholders::ByName) : nullptr;
}

} // namespace

void ComponentBuilder::createComponents(ZuVideNode *node, const UaNodeId &typeId)
{
    ZuVideNode *typeOrDeclaration = ZuVideNode::findNode(typeId);
    if (!node || !typeOrDeclaration)
        return;
    createParts(node, typeOrDeclaration);
    referToSharedParts();
}

void ComponentBuilder::narrowParts(ZuVideNode *node)
{
    narrowBelow(node);
    referToSharedParts();
}

// Children for which the place has no part are left alone, with all below them.
void ComponentBuilder::narrowBelow(const ZuVideNode *node)
{
    const DeclaredPlace &place = m_places.placeOf(node);
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        if (const DeclaredPlace::Part *part = place.partFor(child))
            narrow(child, *part);
    }
}

void ComponentBuilder::narrow(ZuVideNode *node, const DeclaredPlace::Part &part)
{
    if (m_lstPath.contains(part.declaration))
        return; // types that hold each other would have no end
    // Taken before writeTo(), which may give the node another type; the comparison below needs the
    // old one.
    const UaNodeId former = node->typeDefinitionId();
    m_places.given(part)->writeTo(node);
    for (const ZuVideNode *bound : part.bounds())
        fitToDeclaration(node, bound);
    if (m_bTypeMode && part.rule == BaseNodeId::Mandatory)
        node->setModellingRule(part.rule); // the nearest declaration may say less than others
    if (part.declaration->isParentOf(node))
        return; // what is made below it would be declared by what is made there
    m_lstPath.append(part.declaration);
    // Another type can declare parts that the node does not have yet. They are made before
    // narrowBelow(), which then goes over the new children together with the old ones.
    if (node->typeDefinitionId() != former) {
        const QScopedValueRollback withoutOptional(m_bWithOptional, false); // nobody chose them
        createParts(node, ZuVideNode::findNode(node->typeDefinitionId()));
    }
    narrowBelow(node);
    m_lstPath.removeLast();
}

bool ComponentBuilder::createOptionalComponent(ZuVideNode *parent, ZuVideNode *declaration,
                                               quint16 namespaceIndex)
{
    // Also refuses when the part would only be referred to, since the parent cannot have two of
    // that name either way.
    if (!Instantiator::canBrowseNameBeAdded(parent, declaration->browseName()))
        return false;
    const UaNodeId referenceType = holdingType(declaration);
    const ZuVideNode *declaredParent = declaration->modelParent();
    // A declaration that stands below a node of the same name as the parent is made right there.
    // Any other belongs elsewhere in the instance and is shared: for T/A/P and the parent X/B, the
    // names A and B differ, so X/A/P is found or made, and X/B gets a reference to it.
    if (declaredParent && declaredParent->browseName() == parent->browseName()) {
        createComponent(parent, declaration, referenceType, namespaceIndex);
        return true;
    }

    const ZuVideNode *type = Instantiator::findType(declaration);
    if (!type)
        return false;
    ZuVideNode *instance = instanceAround(parent, type);
    const auto counterpartOf = [instance, type](const ZuVideNode *declared) {
        return counterpart(instance, type, declared, BelowPlaceholders::ByName);
    };
    const UaQualifiedName name = declaration->browseName();
    ZuVideNode *part = counterpartOf(declaration);
    if (!part && isOfType(instance, type)) { // else its type refers to a part of another one
        // The part is made below its own holder, not below the parent. If the holder is missing as
        // well, nothing is made and the result is false.
        if (ZuVideNode *holder = counterpartOf(declaredParent)) {
            const DeclaredPlace::Part *own = m_places.placeOf(holder).part(name);
            ZuVideNode *nearest = own ? own->declaration.data() : nullptr; // a subtype's
            createComponent(holder, nearest ? nearest : declaration, referenceType, namespaceIndex);
        }
        // createComponent() does not tell what it made, if anything, so the part is looked up
        // again.
        part = counterpartOf(declaration);
    }
    // How the place of the parent itself refers to the part goes before the reference type by
    // which the declaration hangs at its own holder.
    const DeclaredPlace::Part *shared = m_places.placeOf(parent).part(name);
    const UaNodeId *sharingType = shared ? shared->aggregatingType() : nullptr;
    return part
        && Instantiator::addReference(parent, part, sharingType ? *sharingType : referenceType);
}

QList<DeclaredPlace::Part> ComponentBuilder::partsAlong(ZuVideNode *typeOrDeclaration)
{
    QList<DeclaredPlace::Part> parts = m_places.placeOfCopy(typeOrDeclaration).components();
    parts.removeIf([this, typeOrDeclaration](const DeclaredPlace::Part &part) {
        return !comesAlong(part, typeOrDeclaration);
    });
    return parts;
}

bool ComponentBuilder::comesAlong(const DeclaredPlace::Part &part, ZuVideNode *typeOrDeclaration)
{
    using enum DeclaredPlace::Source;
    // Types need not repeat what has no rule: instances get it from where it is declared.
    const bool mayCome = !m_bTypeMode || part.declaration->hasModellingRule();
    // The second condition lets all parts of the nearest source come, whatever their rule, but
    // only for the node at the top: makePart() has put a declaration on the path before it asks
    // for parts further down. It does not depend on mayCome, either.
    if ((mayCome && part.comesWithNode(m_bWithOptional))
        || (m_bWithOptional && part.source == Nearest && m_lstPath.isEmpty()))
        return true;
    // For an instance, the placeholder brings a part only as long as nothing fills it; otherwise
    // there would be one more than the rule demands.
    if (part.rule == BaseNodeId::MandatoryPlaceholder) {
        if (m_bTypeMode)
            return part.source == Nearest; // a declaration repeats none of its type
        return (part.source == Nearest || part.source == DeclaredType)
            && !m_places.placeOfCopy(typeOrDeclaration).isFilled(part);
    }
    if (m_bTypeMode)
        return false;
    // No declaration has to repeat what its type declares.
    if (!Placeholders::isRule(typeOrDeclaration->modellingRule()))
        return part.source == DeclaredType && part.rule == BaseNodeId::Mandatory;
    // Below a placeholder, only the rule that its type definition has for a part of this name
    // counts. A part that is Mandatory there comes along; one that the type does not know stays
    // out.
    const DeclaredPlace::Part *own = m_places.placeOfInstance(typeOrDeclaration->typeDefinitionId())
                                         .part(part.declaration->browseName());
    return own && own->rule == BaseNodeId::Mandatory;
}

// Each result is the path of declarations from the outermost down to the abstract part. The search
// goes on below a part that was found, so one branch can give several paths, each longer than the
// one before.
QList<QList<const ZuVideNode *>> ComponentBuilder::abstractParts(ZuVideNode *typeOrDeclaration)
{
    const auto isAbstract = [](const UaNodeId &typeId) {
        const ZuVideNode *type = ZuVideNode::findNode(typeId);
        return type && type->isAbstract();
    };
    QList<QList<const ZuVideNode *>> found;
    for (const DeclaredPlace::Part &part : partsAlong(typeOrDeclaration)) {
        // Shared parts are no nodes of their own here. A declaration that is already on the path
        // would lead into itself again and never end.
        if (part.isShared || m_lstPath.contains(part.declaration))
            continue;
        m_lstPath.append(part.declaration);
        if (isAbstract(part.declaration->typeDefinitionId())
            && isAbstract(m_places.given(part)->typeDefinition)) // else it gets the narrower one
            found.append(m_lstPath);
        found += abstractParts(part.declaration);
        m_lstPath.removeLast();
    }
    return found;
}

void ComponentBuilder::createParts(ZuVideNode *node, ZuVideNode *typeOrDeclaration)
{
    // No copied list: the place keeps what its parts are given.
    for (const DeclaredPlace::Part &part : m_places.placeOfCopy(typeOrDeclaration).parts()) {
        if (!part.declaration || !part.aggregatingType() || !comesAlong(part, typeOrDeclaration))
            continue;
        // A shared part may not exist yet at this point, so only the wish is noted. A made part is
        // narrowed only if its declaration overrides others, as it is already a copy of the
        // nearest. makePart() has taken the declaration off the path by then; narrow() would
        // otherwise return at once.
        if (part.isShared)
            m_lstShared.append(
                { node, typeOrDeclaration, part.declaration, *part.aggregatingType() });
        else if (ZuVideNode *made = makePart(node, part.declaration, *part.aggregatingType(),
                                             node->nodeId().namespaceIndex());
                 made && !part.overridden.isEmpty())
            narrow(made, part);
    }
}

void ComponentBuilder::referToSharedParts()
{
    // The list is emptied before the loop, so a later call does not repeat these entries. An entry
    // without a counterpart, or whose name the node cannot take, is dropped.
    for (const auto &[node, holder, declaration, referenceType] : std::exchange(m_lstShared, {})) {
        ZuVideNode *part = counterpartBeside(declaration, holder, node);
        if (part && Instantiator::canBrowseNameBeAdded(node, part->browseName()))
            Instantiator::addReference(node, part, referenceType);
    }
}

void ComponentBuilder::createComponent(ZuVideNode *parent, ZuVideNode *declaration,
                                       const UaNodeId &referenceType, quint16 namespaceIndex)
{
    ZuVideNode *made = makePart(parent, declaration, referenceType, namespaceIndex);
    // The place is asked for the made node, so this can only follow makePart(). Nothing is
    // narrowed when no node was made.
    const DeclaredPlace::Part *part = made ? m_places.placeOf(parent).partFor(made) : nullptr;
    if (part && !part->overridden.isEmpty())
        narrow(made, *part);
    referToSharedParts();
}

/// A lower model may have renamed what the declaration overrides, and that does not follow yet.
static bool isThereUnderNewName(const ZuVideNode *parent, const ZuVideNode *declaration)
{
    // If the declaration is still called Speed but the one it overrides is now Velocity, a child
    // Velocity that follows the latter is the same part, and a Speed beside it would be a second
    // one. The name alone is not enough: the child must have the renamed one among its leaders.
    // Placeholders are left out, as their name is not that of their parts.
    const ZuVideNode *renamed = leaderOfOtherName(declaration);
    const ZuVideNode *present = renamed && !Placeholders::isRule(renamed->modellingRule())
        ? forwardTarget(parent, BaseNodeId::Aggregates, renamed->browseName())
        : nullptr;
    return present && leadersOf(present).contains(renamed);
}

ZuVideNode *ComponentBuilder::makePart(ZuVideNode *parent, ZuVideNode *declaration,
                                       const UaNodeId &referenceType, quint16 namespaceIndex)
{
    const UaQualifiedName name
        = m_bTypeMode ? declaration->browseName() : Placeholders::partName(declaration);
    // Four ways to build without end: the declaration is being built already, is the parent
    // itself, has the parent below it, or would repeat a type around the parent.
    const bool hasNoEnd = m_lstPath.contains(declaration) || declaration == parent
        || declaration->isParentOf(parent)
        || Instantiator::wouldRepeatType(parent, declaration, m_places);
    if (hasNoEnd || !Instantiator::canBrowseNameBeAdded(parent, name)
        || isThereUnderNewName(parent, declaration))
        return nullptr;

    // The model may differ from the one asked for, so the copy takes its namespace from the
    // answer. Without a model no node is made, and callers get null as for a name that is taken.
    const std::optional<quint16> model = claimModelForCopy(declaration, namespaceIndex);
    if (!model)
        return nullptr;
    ZuVideNode *node = createCopy(declaration, parent, *model, name.name());
    if (!m_bTypeMode)
        Placeholders::setPartName(node, declaration);
    node->setInstanceDeclarationNode(declaration);
    node->setModelParent(parent);
    Instantiator::addReference(parent, node, referenceType);
    copyTypeAndRule(node, declaration);

    // On the path only while its own parts are made. Siblings made later may use the same
    // declaration again.
    m_lstPath.append(declaration);
    createParts(node, declaration);
    m_lstPath.removeLast();
    return node;
}

void ComponentBuilder::copyTypeAndRule(ZuVideNode *copy, const ZuVideNode *source) const
{
    if (ZuVideNode *type = ZuVideNode::findNode(source->typeDefinitionId()))
        Instantiator::addReference(copy, type, BaseNodeId::HasTypeDefinition);
    AwaitedReferences::copyType(source, copy);
    ZuVideNode *rule = ZuVideNode::findNode(source->modellingRule());
    // Only copies inside a type get the rule of their source; an instance gets its type definition
    // alone.
    if (rule && m_bTypeMode)
        Instantiator::addReference(copy, rule, BaseNodeId::HasModellingRule);
}

/// The file of the copy's model could hold neither its name nor its type.
static bool liesInHigherModel(const ZuVideNode *node, const ZuVideNode *copy)
{
    return node->nodeId().namespaceIndex() > copy->nodeId().namespaceIndex();
}

void ComponentBuilder::copyComponentsRecursive(ZuVideNode *copy, ZuVideNode *source)
{
    // Starts with the root pair, so that references from below back to the source end at the copy.
    // Map and list grow together in copyChildren(), so each source has an entry in the second
    // pass.
    QHash<ZuVideNode *, ZuVideNode *> copies{ { source, copy } };
    QList<ZuVideNode *> sources{ source };
    copyChildren(source, copies, sources);

    // Only now does each child have its copy, and no original a second holder.
    for (ZuVideNode *original : std::as_const(sources)) {
        for (const QPointer<UaReference> &reference : original->outgoingReferences()) {
            ZuVideNode *target = reference->target();
            // A target that was copied is replaced by its copy. One outside is referred to itself,
            // but only by a reference that creates the address space and if it is in no higher
            // model: from a copy in namespace 2, a target in 3 is left out.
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
    // selectView() puts a history configuration under References, never under Children, so the
    // loop below adds none twice.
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
    // The first leader that fits wins. An original below an instance of T keeps its declaration
    // from T if the copy also ends up below a T or a subtype; elsewhere the result is null and the
    // copy follows nothing.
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
        // A child that is held in two ways is copied once. One in a higher model is skipped with
        // all below it.
        if (copies.contains(child) || liesInHigherModel(child, parent))
            continue;
        ZuVideNode *copy = createCopy(child, parent, parent->nodeId().namespaceIndex(),
                                      child->browseName().name());
        Instantiator::addReference(parent, copy, reference->referenceType());
        // Has to come before declarationForCopy(), which climbs from the model parent of the copy.
        // A copy without one finds no declaration.
        if (child->hasModelParent())
            copy->setModelParent(parent);
        copy->setInstanceDeclarationNode(declarationForCopy(copy, child));
        copy->setSymbolicName(child->storedSymbolicName());
        copy->setNodeAccessInfo(child->nodeAccessInfo());
        copyTypeAndRule(copy, child);
        // Entered before going down, so that a child that leads back to this one finds it copied
        // and the recursion ends.
        copies.insert(child, copy);
        sources.append(child);
        copyChildren(child, copies, sources);
    }
}
