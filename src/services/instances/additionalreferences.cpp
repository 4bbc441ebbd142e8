/*
 * Carries references from types and declarations over to the nodes made from them, and removes
 * them once nothing gives them any more. All of it rests on targetFor(), which translates a
 * giver's reference into the target as seen from another node. giversOf() leads from a node to
 * those that give to it, counterpartsOf() from a giver to those that get. Whether a reference is
 * given is worked out anew from the present state, so removals come after the giver has lost its
 * own; the origin User exempts a reference from them.
 */
#include "additionalreferences.h"

#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "nodes/typehierarchy.h"
#include "project/modellocking.h"
#include "services/instances/counterpart.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/changemarker.h"
#include "services/models/editablemodel.h"
#include "services/models/modifiednamespaces.h"
#include "services/models/storingmodel.h"

#include <algorithm>
#include <set>
#include <tuple>

namespace {

/// Whether the node leads elsewhere by a reference of which it has one alone: that from or to the
/// state of a transition.
bool leadsElsewhere(const ZuVideNode *node, const UaNodeId &referenceType)
{
    constexpr BaseNodeId fromState{ 51 };
    constexpr BaseNodeId toState{ 52 };
    return (ZuVideNode::isTypeOrSubtype(referenceType, fromState)
            || ZuVideNode::isTypeOrSubtype(referenceType, toState))
        && std::ranges::any_of(node->outgoingReferences(), [&](const UaReference *reference) {
               // The types are compared exactly, so a reference of another subtype does not stand
               // in the way.
               return reference->referenceType() == referenceType;
           });
}

/// Those references that no instance has from its type.
bool isOfNodeItself(const UaNodeId &referenceType)
{
    // Handed on, HasSubtype would make an instance the supertype of its type's subtypes.
    return referenceType == BaseNodeId::HasSubtype || referenceType == BaseNodeId::HasTypeDefinition
        || referenceType == BaseNodeId::HasModellingRule;
}

bool isDeclaration(ZuVideNode *node)
{
    return !(node->nodeClass() & NodeClasses::Types) && Instantiator::isInstanceDeclaration(node);
}

QList<const ZuVideNode *> modelParents(const ZuVideNode *node)
{
    QList<const ZuVideNode *> parents;
    // The nearest parent comes first. The test against those already found ends the walk if the
    // parents form a circle.
    for (node = node->modelParent(); node && !parents.contains(node); node = node->modelParent())
        parents.append(node);
    return parents;
}

/// The type of a node that says more than the node's declaration: it fills a placeholder, or has a
/// narrower type. Null for others.
ZuVideNode *typeBeyondDeclaration(const ZuVideNode *node)
{
    const ZuVideNode *declaration = node->instanceDeclarationNode();
    if (!declaration)
        declaration = node->overridedNode();
    if (!declaration)
        return nullptr;
    const UaNodeId typeId = node->typeDefinitionId();
    const bool fillsPlaceholder = Placeholders::isRule(declaration->modellingRule())
        && !Placeholders::isRule(node->modellingRule());
    // A filled placeholder counts even when its type equals the declared one, since the
    // declaration stands for any number of nodes and not for this one.
    return fillsPlaceholder || typeId != declaration->typeDefinitionId()
        ? ZuVideNode::findNode(typeId)
        : nullptr;
}

/// What the types of the nodes around it declare at its place, where they say more than those
/// nodes' declarations, and its own declaration does not follow it.
QList<ZuVideNode *> declarationsBeside(ZuVideNode *part)
{
    QList<ZuVideNode *> declarations;
    // The walk starts at the parent, so the part's own type is not asked here; giversOf() adds
    // that one. Declarations of nearer holders come first.
    for (const ZuVideNode *holder = part->modelParent(); holder; holder = holder->modelParent()) {
        ZuVideNode *type = typeBeyondDeclaration(holder);
        ZuVideNode *declaration
            = type ? counterpart(type, holder, part, BelowPlaceholders::Nothing) : nullptr;
        // A declaration among the part's leaders gives its references along that line already.
        if (declaration && !leadersOf(part).contains(declaration))
            declarations.append(declaration);
    }
    return declarations;
}

/// The type, the supertypes included, that is among the nodes. Null when there is none.
const ZuVideNode *typeAmong(const QList<const ZuVideNode *> &nodes, const ZuVideNode *type)
{
    const QList<const ZuVideNode *> types
        = nodes.isEmpty() ? QList<const ZuVideNode *>() : withSuperTypes(type);
    // For a part inherited from a supertype, the holder found is that supertype, which
    // counterpart() then takes as the origin of the search.
    const auto found = std::ranges::find_if(
        types, [&nodes](const ZuVideNode *each) { return nodes.contains(each); });
    return found == types.end() ? nullptr : *found;
}

/// Whether it is a component or property of the node that belongs to it.
bool isOwnPart(const ZuVideNode *node, const ZuVideNode *part)
{
    // The parent alone does not say how the part is held, so an aggregating reference from the
    // node is asked for as well.
    return part->modelParent() == node
        && std::ranges::any_of(part->references(), [node](const UaReference *reference) {
               return reference->source() == node
                   && ZuVideNode::isTypeOrSubtype(reference->referenceType(),
                                                  BaseNodeId::Aggregates);
           });
}

bool hasOtherChildOfThatName(const ZuVideNode *node, const ZuVideNode *child)
{
    return std::ranges::any_of(node->outgoingReferences(), [child](const UaReference *reference) {
        const ZuVideNode *target = reference->target();
        // Only references that make the target a child count; a mere link to a node of the same
        // name does no harm.
        return target && target != child && target->browseName() == child->browseName()
            && reference->createsAddressSpace();
    });
}

/// The nodes that get the references of a type or declaration.
QList<QPointer<ZuVideNode>> instancesOf(ZuVideNode *node)
{
    // For a declaration, only its direct followers come back. withCopies() gets to those further
    // down by going on from each copy.
    if (!(node->nodeClass() & NodeClasses::InstanceTypes))
        return directFollowersOf(node);
    const QList<ZuVideNode *> instances = Instantiator::findInstances(node);
    return { instances.cbegin(), instances.cend() };
}

} // namespace

// Takes the references, those of the supertypes included, as a list of its own, which addTo() and
// removeFrom() work from. For a removal the object must therefore be made while the type or
// declaration still has them.
AdditionalReferences::AdditionalReferences(ZuVideNode *typeOrDeclaration)
{
    for (ZuVideNode *root : withSuperTypes(typeOrDeclaration)) {
        for (const Reference &reference : referencesOf(root)) {
            if (!isOfNodeItself(reference.type))
                m_lstRootReferences.append(reference);
        }
        for (const AwaitedReference &awaited : AwaitedReferences::ofNode(root)) {
            if (awaited.startsAtNode && !awaited.linkType && !isOfNodeItself(awaited.type))
                m_lstAwaited.append(awaited);
        }
    }
}

ZuVideNode *AdditionalReferences::declarationOrTypeOf(ZuVideNode *node)
{
    if (!(node->nodeClass() & NodeClasses::Instances))
        return nullptr;
    ZuVideNode *declaration = node->instanceDeclarationNode();
    return declaration ? declaration : Instantiator::typeDefinition(node);
}

// Parts get the references of their own declarations, the instance those that the constructor
// took. Declarations beside them, and a type that says more than the declaration, add theirs
// afterwards. add() skips what is there already, so a second call adds nothing twice.
void AdditionalReferences::addTo(ZuVideNode *instance) const
{
    for (const QPointer<ZuVideNode> &part : instance->modelChildrenAll()) {
        ZuVideNode *declaration = part->instanceDeclarationNode();
        // In another version of a lower model, a type may have the declaration's NodeId.
        if (!declaration || (declaration->nodeClass() & NodeClasses::Types))
            continue;
        const QList<ZuVideNode *> others = declarationsBeside(part);
        for (const Reference &reference : referencesOf(declaration)) {
            // Without this test, the declaration would bring back targets that a narrower type
            // around the part has exchanged for others.
            if (!isReplaced(declaration, others, reference.type))
                add(part, reference);
        }
        addGivenBy(others + withSuperTypes(typeBeyondDeclaration(part)), part);
    }
    for (const Reference &reference : m_lstRootReferences)
        add(instance, reference);
    addGivenBy(declarationsBeside(instance) + withSuperTypes(typeBeyondDeclaration(instance)),
               instance);
}

// A type of reference is replaced when the declaration merely repeats what a common leader has,
// while another declaration differs from that leader. If the leader refers to A, the declaration
// to its counterpart of A and the other one to B, then B counts and A is not handed on.
bool AdditionalReferences::isReplaced(ZuVideNode *declaration, const QList<ZuVideNode *> &others,
                                      const UaNodeId &referenceType)
{
    return std::ranges::any_of(others, [&](ZuVideNode *other) {
        const QList<ZuVideNode *> leaders = leadersOf(declaration);
        for (ZuVideNode *common : leadersOf(other)) {
            // The first common leader decides. Without one the two cannot be compared, and nothing
            // counts as replaced.
            if (leaders.contains(common))
                return hasSame(declaration, common, referenceType, nullptr)
                    && !hasSame(other, common, referenceType, nullptr);
        }
        return false;
    });
}

void AdditionalReferences::addGivenBy(const QList<ZuVideNode *> &givers, ZuVideNode *node)
{
    for (ZuVideNode *giver : givers) {
        for (const Reference &reference : referencesOf(giver)) {
            if (!isOfNodeItself(reference.type))
                add(node, reference);
        }
    }
}

// The overridden node must be set before. The overriding one first gets its references, then those
// inside the overriding type that led to the overridden node are turned to the new one.
void AdditionalReferences::completeOverride(ZuVideNode *overriding)
{
    ZuVideNode *overridden = overriding->overridedNode();
    AdditionalReferences(overridden).addTo(overriding);
    leadToOther(overridden, overriding, Instantiator::findType(overriding));
}

void AdditionalReferences::releaseOverride(ZuVideNode *overriding)
{
    // Undoes the turn of completeOverride(), and so has to run while the link to the overridden
    // node still stands.
    if (ZuVideNode *overridden = overriding->overridedNode())
        leadToOther(overriding, overridden, Instantiator::findType(overriding));
}

void AdditionalReferences::leadToOther(const ZuVideNode *former, ZuVideNode *now,
                                       const ZuVideNode *type)
{
    const ChangeMarker marker;
    for (const QPointer<UaReference> &reference : former->references()) {
        ZuVideNode *source = reference->source();
        // Untouched are references between or from the two nodes, the one by which the parent
        // holds the former, those stored in models that cannot be edited, and those whose source
        // stands neither in the type nor in a subtype.
        if (!source || source == former || source == now || source == former->modelParent()
            || !ModelLocking::createInstace()->canEditModel(storingModel(reference))
            || !withSuperTypes<const ZuVideNode>(Instantiator::findType(source)).contains(type))
            continue;
        // Source and type are read from the old reference, so it may go only after the new one is
        // made.
        Instantiator::addReference(source, now, reference->referenceType());
        delete reference;
    }
}

// Compares as sets what the overridden node's targets become at the overriding one with what that
// one really has. The target passed as "but" is not expected, which lets handOnToOverrides() ask
// whether the two agreed before it came.
bool AdditionalReferences::hasSame(ZuVideNode *overriding, ZuVideNode *overridden,
                                   const UaNodeId &referenceType, const ZuVideNode *but)
{
    QSet<const ZuVideNode *> expected;
    for (const Reference &reference : referencesOf(overridden)) {
        if (reference.type == referenceType && reference.target != but)
            expected.insert(targetFor(overriding, reference));
    }
    QSet<const ZuVideNode *> own;
    for (const Reference &reference : referencesOf(overriding)) {
        if (reference.type == referenceType)
            own.insert(reference.target);
    }
    // Targets that have no counterpart at the overriding node came in as null, and cannot be asked
    // of it.
    expected.remove(nullptr);
    return own == expected;
}

void AdditionalReferences::handOnToOverrides(ZuVideNode *declaration, ZuVideNode *target,
                                             const UaNodeId &referenceType)
{
    const ChangeMarker marker;
    for (const QPointer<ZuVideNode> &overriding : declaration->overridesNodes()) {
        // An override whose targets of this type differ has its own say and gets nothing. This
        // must be asked before add(), which changes what is compared.
        if (!isInEditableModel(overriding)
            || !hasSame(overriding, declaration, referenceType, target))
            continue;
        add(overriding, { declaration, target, referenceType });
        // The next level is compared with this override, so it needs the target as seen from here
        // and not the original one.
        if (ZuVideNode *there = targetFor(overriding, { declaration, target, referenceType }))
            handOnToOverrides(overriding, there, referenceType);
    }
}

QList<AdditionalReferences::Reference> AdditionalReferences::referencesOf(ZuVideNode *node)
{
    QList<Reference> references;
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        const UaNodeId type = reference->referenceType();
        // HasSubtype passes, so code that hands on a type's references has to sort it out, as
        // addGivenBy() does.
        if (reference->target() && type != BaseNodeId::HasTypeDefinition
            && type != BaseNodeId::HasModellingRule)
            references.append({ node, reference->target(), type });
    }
    return references;
}

void AdditionalReferences::add(ZuVideNode *node, const Reference &reference)
{
    ZuVideNode *target = reference.target ? targetFor(node, reference) : nullptr;
    // A reference that exists makes the call do nothing, so several givers may offer the same one.
    if (!target || node->reference(target->nodeId(), reference.type, false))
        return;
    // A transition that has its state keeps it, and what the node's memory holds as removed does
    // not come back with the next update.
    if (leadsElsewhere(node, reference.type) || NodeMemory::isRemoved(node, target, reference.type))
        return;
    // A type's reference to its own child does not hold for the child that overrides it.
    if (reference.target->modelParent() == reference.source
        && !Instantiator::isMadeFrom(target, reference.target))
        return;
    // A part hangs by one reference, also where its type holds it by another one.
    if (ZuVideNode::isTypeOrSubtype(reference.type, BaseNodeId::Aggregates)
        && isOwnPart(node, target))
        return;
    const bool makesChild = TypeHierarchy::createsAddressSpace(reference.type);
    // An untranslated target is the giver's very own. An aggregating reference would give it a
    // second owner, and a plain link from a node outside any type would lead into the middle of
    // one.
    const bool belongsToType = target == reference.target
        && (ZuVideNode::isTypeOrSubtype(reference.type, BaseNodeId::Aggregates)
            || (!makesChild && isDeclaration(target) && !Instantiator::findType(node)));
    // Children are told apart by their browse names, so one that the node already has under this
    // name keeps its place.
    if (!belongsToType && !(makesChild && hasOtherChildOfThatName(node, target)))
        Instantiator::addReference(node, target, reference.type);
}

// Climbs from the reference's source and from the node in step, until the target stands below the
// place reached. If T/A/D refers to T/B and the node is I/A/D, two steps lead to T and I, and the
// result is I/B. Null means that the target has a place there, but the node has no counterpart of
// it.
ZuVideNode *AdditionalReferences::targetFor(ZuVideNode *node, const Reference &reference)
{
    ZuVideNode *target = reference.target;
    const QList<const ZuVideNode *> holders = modelParents(target);
    // The node and its declaration go up side by side, to where the target stands below both.
    for (const ZuVideNode *place = reference.source; place; place = place->modelParent()) {
        const ZuVideNode *holder = holders.contains(place) ? place : nullptr;
        if (place->nodeClass() & NodeClasses::Types) {
            // A reference to the type itself, or to a supertype, becomes one to the node that
            // stands in for the type.
            if (withSuperTypes(place).contains(target))
                return node;
            // The target may be inherited: it then hangs below a supertype and not below the type
            // that was reached.
            if (!holder)
                holder = typeAmong(holders, place->superType());
            if (!holder && node) // whose type may be narrower
                holder = typeAmong(holders, ZuVideNode::findNode(node->typeDefinitionId()));
        } else if (place == target) {
            return node;
        } else if (!holder) {
            // The target may also stand in the type of this place instead of below the place
            // itself.
            holder = typeAmong(holders, ZuVideNode::findNode(place->typeDefinitionId()));
        }
        if (holder)
            return node ? counterpart(node, holder, target, BelowPlaceholders::Nothing) : nullptr;
        // The node may run out of parents first. A holder found after that gives null, while a
        // target without any common holder is still returned as it is.
        if (node)
            node = node->modelParent();
    }
    return target; // it stands elsewhere
}

QList<AdditionalReferences::Counterpart>
AdditionalReferences::counterpartsOf(const Reference &original)
{
    QList<Counterpart> counterparts;
    QList<ZuVideNode *> sources{ original.source };
    // The list grows on the way, so it is run through by index, and a node already in it is not
    // added again, which ends circles.
    for (qsizetype next = 0; next < sources.size(); ++next) {
        for (const QPointer<ZuVideNode> &instance : instancesOf(sources.at(next))) {
            if (ZuVideNode *target = targetFor(instance, original))
                counterparts.append({ instance, target });
            else if (standsInType(instance) && !sources.contains(instance))
                sources.append(instance);
        }
    }
    return counterparts;
}

// The result starts with the given references in their order, and the copies follow, which is why
// callers cut off the head. Each copy is searched for copies in turn.
QList<AdditionalReferences::Reference> AdditionalReferences::withCopies(QList<Reference> references)
{
    std::set<std::tuple<const ZuVideNode *, const ZuVideNode *, UaNodeId>> known;
    for (qsizetype i = 0; i < references.size(); ++i) {
        const Reference original = references.at(i);
        for (const auto &[instance, target] : counterpartsOf(original)) {
            // Only references that exist count. One from a node to its own child is that child's
            // place and no copy, and the set keeps two paths to the same copy from listing it
            // twice.
            if (target->modelParent() != instance
                && instance->reference(target->nodeId(), original.type, false)
                && known.insert({ instance, target, original.type }).second)
                references.append({ instance, target, original.type });
        }
    }
    return references;
}

QList<AdditionalReferences::Reference> AdditionalReferences::copiesOf(ZuVideNode *typeOrDeclaration)
{
    QList<Reference> references = referencesOf(typeOrDeclaration);
    // References to own children are left out, since instances get those with the children
    // themselves.
    references.removeIf([typeOrDeclaration](const Reference &reference) {
        return reference.type == BaseNodeId::HasSubtype
            || reference.target->modelParent() == typeOrDeclaration;
    });
    const qsizetype own = references.size();
    return withCopies(references).sliced(own);
}

// Works from the target's side: it gathers what refers to the declaration or anything below it,
// without the references that hold children, and then follows those to their copies.
QList<AdditionalReferences::Reference>
AdditionalReferences::copiesLeadingTo(ZuVideNode *declaration)
{
    QList<QPointer<ZuVideNode>> parts = declaration->modelChildrenAll();
    parts.append(declaration);
    QList<Reference> references;
    for (const QPointer<ZuVideNode> &part : std::as_const(parts)) {
        for (const UaReference *reference : part->references()) {
            const UaNodeId type = reference->referenceType();
            if (reference->target() == part && reference->source()
                && type != BaseNodeId::HasTypeDefinition && !reference->createsAddressSpace())
                references.append({ reference->source(), part, type });
        }
    }
    const qsizetype own = references.size();
    return withCopies(references).sliced(own);
}

// Asks one giver alone, whatever others may give the same. A null giver yields an empty list, so
// followOther() need not test for a missing declaration.
QList<AdditionalReferences::Reference> AdditionalReferences::givenBy(ZuVideNode *giver,
                                                                     ZuVideNode *node)
{
    QList<Reference> references;
    for (const Reference &given : giver ? referencesOf(giver) : QList<Reference>()) {
        ZuVideNode *target = targetFor(node, given);
        if (target && target->modelParent() != node
            && node->reference(target->nodeId(), given.type, false))
            references.append({ node, target, given.type });
    }
    return references;
}

// Starts from what the node has and not from a giver, so it finds given references whichever giver
// they come from.
QList<AdditionalReferences::Reference> AdditionalReferences::givenTo(ZuVideNode *node)
{
    QList<Reference> references = referencesOf(node);
    references.removeIf([node](const Reference &reference) {
        return reference.target->modelParent() == node || reference.type == BaseNodeId::HasSubtype
            || !isGiven(node, reference.target, reference.type);
    });
    return references;
}

void AdditionalReferences::followOther(ZuVideNode *follower, ZuVideNode *declaration)
{
    ZuVideNode *overridden = follower->overridedNode();
    // This must be gathered while the follower still has its former link, since the former giver
    // cannot be reached from it afterwards.
    const QList<Reference> given
        = givenBy(overridden ? overridden : follower->instanceDeclarationNode(), follower);
    // The link in use is the one that is switched, so an override stays an override.
    if (overridden)
        follower->setOverridedNode(declaration);
    else
        follower->setInstanceDeclarationNode(declaration);
    if (!declaration)
        return; // it stands on its own, with all that it has
    const ChangeMarker marker;
    ModifiedNamespaceList models;
    // The list holds the follower's references and the copies made from them. What the new
    // declaration gives too stays; for the rest, the present givers are asked what takes its
    // place.
    for (const Reference &removed : removeLost(withCopies(given), models))
        restoreOfType(removed.source, removed.type);
}

// Turns the copies of a reference into the instances' own, so that removeLost() passes them by.
// The original has to be gone already, or isGiven() would still find it and leave the origin as it
// was.
void AdditionalReferences::keepInInstances(ZuVideNode *source, ZuVideNode *target,
                                           const UaNodeId &referenceType)
{
    QList<Reference> given{ { source, target, referenceType } };
    QSet<const ZuVideNode *> known;
    for (qsizetype i = 0; i < given.size(); ++i) {
        const Reference origin = given.at(i);
        for (const auto &[instance, there] : counterpartsOf(origin)) {
            if (known.contains(instance))
                continue;
            known.insert(instance);
            if (UaReference *equal = instance->reference(there->nodeId(), referenceType, false)) {
                if (!isGiven(instance, there, referenceType))
                    equal->setOrigin(UaReference::Origin::User);
            } else {
                // An instance without the reference is searched through as if it had one. Where a
                // copy exists the search ends, because that copy goes on giving to whatever was
                // made from its node.
                given.append({ instance, there, referenceType });
            }
        }
    }
}

// The instance must have let go of the type or declaration before, since whatever isGiven() still
// finds with a giver stays.
void AdditionalReferences::removeFrom(ZuVideNode *instance) const
{
    QList<Reference> copies;
    for (const Reference &given : m_lstRootReferences) {
        // The list dates from the constructor, so a target may be gone by now.
        ZuVideNode *target = given.target ? targetFor(instance, given) : nullptr;
        if (target && target->modelParent() != instance)
            copies.append({ instance, target, given.type });
    }
    removeLostAndMark(copies);
    for (const AwaitedReference &awaited : m_lstAwaited)
        removeAwaited(instance, awaited);
}

void AdditionalReferences::removeFromInstances(ZuVideNode *source, ZuVideNode *target,
                                               const UaNodeId &referenceType)
{
    // The reference only starts the search and need not exist any more. While it does, its copies
    // count as given and stay.
    removeLostAndMark(withCopies({ { source, target, referenceType } }).sliced(1));
}

void AdditionalReferences::removeAwaitedFromInstances(ZuVideNode *source,
                                                      const AwaitedReference &awaited)
{
    for (const QPointer<ZuVideNode> &instance : instancesOf(source))
        removeAwaited(instance, awaited);
}

void AdditionalReferences::removeAwaited(ZuVideNode *instance, const AwaitedReference &awaited)
{
    const auto waits = [&awaited](const ZuVideNode *node) {
        return std::ranges::any_of(
            AwaitedReferences::ofNode(node), [&awaited](const AwaitedReference &other) {
                return !other.linkType && other.otherId == awaited.otherId
                    && other.type == awaited.type && other.startsAtNode == awaited.startsAtNode;
            });
    };
    // The awaited reference stays as long as one of the givers waits for the same, so the giver
    // has to lose its own first.
    if (!waits(instance) || !isInEditableModel(instance)
        || std::ranges::any_of(giversOf(instance), waits))
        return;
    AwaitedReferences::remove(instance, awaited.otherId, awaited.type);
    markModified({ instance });
    // This comes after the removal above, because those made from the instance would otherwise
    // still find it waiting and keep theirs.
    removeAwaitedFromInstances(instance, awaited); // and those that were made from it
}

QList<AdditionalReferences::Reference>
AdditionalReferences::removeLost(QList<Reference> copies, ModifiedNamespaceList &changed)
{
    QList<Reference> removed;
    const auto remove = [&](const Reference &copy) {
        UaReference *reference = copy.source->reference(copy.target->nodeId(), copy.type, false);
        // Besides given references, those of origin User and those stored in models that cannot be
        // edited stay.
        if (!reference || reference->origin() == UaReference::Origin::User
            || !ModelLocking::createInstace()->canEditModel(storingModel(reference))
            || isGiven(copy.source, copy.target, copy.type))
            return false;
        // The model is read from the reference, so it is noted before that is deleted.
        changed.addNamespace(storingModel(reference));
        delete reference;
        removed.append(copy);
        return true;
    };
    // Whatever goes may have given another one its reference.
    while (copies.removeIf(remove) > 0) {}
    return removed;
}

void AdditionalReferences::removeLostAndMark(const QList<Reference> &copies)
{
    const ChangeMarker marker;
    ModifiedNamespaceList models;
    removeLost(copies, models);
}

bool AdditionalReferences::hasOwn(const ZuVideNode *part)
{
    if (!part->hasInstanceDeclarationNode())
        return false;
    // References that lead to the part count as well as those that start at it, each tested at its
    // own source. The one by which a parent holds its child is left out.
    return std::ranges::any_of(part->references(), [](const UaReference *reference) {
        ZuVideNode *source = reference->source();
        const ZuVideNode *target = reference->target();
        const UaNodeId type = reference->referenceType();
        return source && target && target->modelParent() != source
            && type != BaseNodeId::HasTypeDefinition && type != BaseNodeId::HasModellingRule
            && !isGiven(source, target, type);
    });
}

bool AdditionalReferences::isGiven(ZuVideNode *node, const ZuVideNode *target,
                                   const UaNodeId &referenceType)
{
    const auto leadsThere = [&](const Reference &given) {
        return given.type == referenceType && targetFor(node, given) == target;
    };
    // A giver of the same type is not enough: its target, as seen from this node, must be the very
    // one asked for.
    if (std::ranges::any_of(offeredTo(node, referenceType), leadsThere))
        return true;
    // A declaration that lacks the target cannot repeat what those say that it follows.
    ZuVideNode *declaration = node->instanceDeclarationNode();
    // Leaders further up count only where the declaration has no counterpart of the target. Where
    // it could have the reference but does not, it has dropped it, and so it is not given here
    // either.
    return std::ranges::any_of(leadersOf(declaration), [&](ZuVideNode *leader) {
        return std::ranges::any_of(referencesOf(leader), [&](const Reference &given) {
            return leadsThere(given) && !targetFor(declaration, given);
        });
    });
}

bool AdditionalReferences::isGiven(const UaReference *reference)
{
    return isGiven(reference->source(), reference->target(), reference->referenceType());
}

// Lists what the givers have and the node lacks without the rules of add(), so an entry may be one
// that add() would refuse, such as a removed one.
QList<AdditionalReferences::Reference> AdditionalReferences::missingIn(ZuVideNode *node)
{
    QList<Reference> missing;
    for (ZuVideNode *giver : giversOf(node)) {
        for (const Reference &given : referencesOf(giver)) {
            ZuVideNode *target = targetFor(node, given);
            if (target && !node->reference(target->nodeId(), given.type, false))
                missing.append({ node, target, given.type });
        }
    }
    return missing;
}

bool AdditionalReferences::mayBeGiven(const UaReference *reference)
{
    ZuVideNode *source = reference->source();
    ZuVideNode *target = reference->target();
    const UaNodeId type = reference->referenceType();
    if (!target || target->modelParent() == source || type == BaseNodeId::HasTypeDefinition
        || type == BaseNodeId::HasModellingRule || reference->createsAddressSpace())
        return false;
    // A quick test that does not ask the givers. A target made from a declaration must share its
    // topmost instance with the source; any other must come from a model with a lower index, such
    // as 1 for a source in 3.
    return target->hasInstanceDeclarationNode()
        ? Instantiator::topInstance(target) == Instantiator::topInstance(source)
        : target->nodeId().namespaceIndex() < source->nodeId().namespaceIndex();
}

void AdditionalReferences::restoreOfType(ZuVideNode *node, const UaNodeId &referenceType)
{
    // What another declaration has replaced is not offered, and add() applies its own rules to the
    // rest.
    for (const Reference &given : offeredTo(node, referenceType))
        add(node, given);
}

QList<ZuVideNode *> AdditionalReferences::giversOf(ZuVideNode *node)
{
    QList<ZuVideNode *> givers
        = declarationsBeside(node) + withSuperTypes(ZuVideNode::findNode(node->typeDefinitionId()));
    // Prepending one after the other puts the overridden node first, then the declaration, and
    // both before the declarations beside the node and its types.
    for (ZuVideNode *leader : { node->instanceDeclarationNode(), node->overridedNode() }) {
        if (leader)
            givers.prepend(leader);
    }
    return givers;
}

QList<AdditionalReferences::Reference>
AdditionalReferences::offeredTo(ZuVideNode *node, const UaNodeId &referenceType)
{
    const QList<ZuVideNode *> others = declarationsBeside(node);
    QList<Reference> references;
    for (ZuVideNode *giver : giversOf(node)) {
        // With no declarations beside the node nothing can be replaced, which spares the
        // comparison of whole sets for each giver.
        if (others.isEmpty() || !isReplaced(giver, others, referenceType))
            references.append(referencesOf(giver));
    }
    references.removeIf(
        [&](const Reference &reference) { return reference.type != referenceType; });
    return references;
}
