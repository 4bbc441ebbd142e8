/*
 * Carries changes of types over to the instances and overrides in editable models. The functions
 * that modify instances collect the affected nodes, reduce them to NodeIds and apply
 * InstanceUpdate, to nodes inside types first and to the others afterwards. The lists they return
 * are looked up again from those NodeIds, so they hold just the nodes that still exist. For lower
 * models that were changed elsewhere, checkTypesForDunmarrow() renames overrides and moves parts
 * before it applies the types, while the find functions only report what no longer matches.
 */
#include "core/trace.h"
#include "nodes/awaitedreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/placeholders.h"
#include "nodes/shownpath.h"
#include "nodes/supertypes.h"
#include "services/edits/enteredwork.h"
#include "services/edits/partsthatgo.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/attributefollowing.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/followedattributes.h"
#include "services/instances/instanceupdate.h"
#include "services/instances/instantiator.h"
#include "services/instances/moveddeclarations.h"
#include "services/instances/nodememory.h"
#include "services/instances/renamingreport.h"
#include "services/models/changemarker.h"
#include "services/models/editablemodel.h"

#include <functional>
#include <map>
#include <set>

using namespace Qt::StringLiterals;

// Instances follow types that change. Nodes come and go on the way, so they are looked up by NodeId
// at each step.

namespace {

QList<UaNodeId> nodeIds(const QList<ZuVideNode *> &nodes)
{
    QList<UaNodeId> ids;
    for (const ZuVideNode *node : nodes)
        ids.append(node->nodeId());
    return ids;
}

QList<ZuVideNode *> existingNodes(const QList<UaNodeId> &ids)
{
    // An id whose node has gone is skipped, so the result can be shorter than the list of ids. The
    // order stays.
    QList<ZuVideNode *> nodes;
    for (const UaNodeId &id : ids) {
        if (ZuVideNode *node = ZuVideNode::findNode(id))
            nodes.append(node);
    }
    return nodes;
}

QList<ZuVideNode *> inUnlockedModels(QList<ZuVideNode *> nodes)
{
    nodes.removeIf(std::not_fn(isInEditableModel));
    return nodes;
}

/// The nodes inside types, by the number of those that they follow.
std::multimap<qsizetype, UaNodeId> declarationsAmong(const QList<UaNodeId> &ids)
{
    // The multimap sorts by its key: a declaration with no leader comes before one with two, so
    // what is followed is updated before its followers. Ids with equal counts keep their order.
    std::multimap<qsizetype, UaNodeId> found;
    for (const UaNodeId &id : ids) {
        ZuVideNode *node = ZuVideNode::findNode(id);
        if (node && Instantiator::isInstanceDeclaration(node))
            found.emplace(leadersOf(node).size(), id);
    }
    return found;
}

/// Applies their types to the instances: first inside other types, where instances look for their
/// declarations.
void updateInstances(const QList<UaNodeId> &ids, InstanceUpdate update)
{
    // The order was fixed before the first update, which may delete a declaration that comes
    // later.
    for (const auto &[leaders, id] : declarationsAmong(ids)) {
        if (ZuVideNode *node = ZuVideNode::findNode(id))
            update.apply(node);
    }

    // A part of an instance follows the type of the whole.
    std::set<UaNodeId> done;
    // A top instance with five listed parts comes here five times, but is updated at the first
    // only. The model is checked again because topInstance() may lead to a node that was not in
    // the filtered list.
    const auto updateOnce = [&](ZuVideNode *node) {
        if (!isInEditableModel(node) || !done.insert(node->nodeId()).second)
            return;
        update.apply(node);
    };
    for (const UaNodeId &id : ids) {
        ZuVideNode *node = ZuVideNode::findNode(id);
        if (node && !Instantiator::isInstanceDeclaration(node))
            updateOnce(Instantiator::topInstance(node));
    }
    // Parts under names of their own, which the type of the whole does not know.
    for (const UaNodeId &id : ids) {
        // A node updated above is in done already, so it is not applied a second time even if
        // isUpToDate() still denies it.
        ZuVideNode *node = ZuVideNode::findNode(id);
        if (node && !Instantiator::isInstanceDeclaration(node) && !update.isUpToDate(node))
            updateOnce(node);
    }
}

} // namespace

QList<ZuVideNode *> Instantiator::modifyInstances(ZuVideNode *type, AttributeFollowing *following)
{
    // Instances and overrides are collected before anything changes, and only those in editable
    // models.
    const QList<UaNodeId> ids = nodeIds(inUnlockedModels(findInstancesAndOverrides(type)));
    // A named local, so that it lives until the function returns and spans the whole update.
    const ChangeMarker marker;
    updateInstances(ids, InstanceUpdate(following));
    return existingNodes(ids);
}

QList<ZuVideNode *>
Instantiator::modifyInstancesAfterModifyingInstance(ZuVideNode *node, AttributeFollowing *following)
{
    // The update goes by way of the type found for the node: its instances are treated as if the
    // type itself had changed. Without such a type nothing is updated and the list is empty.
    ZuVideNode *type = findType(node);
    return type ? modifyInstances(type, following) : QList<ZuVideNode *>();
}

QList<ZuVideNode *>
Instantiator::modifyInstancesAfterDeletingInstance(ZuVideNode *node, AttributeFollowing *following)
{
    node->deleteReferences();
    // Has to be found before applyToOverrides(), after which the node may no longer exist. From
    // there on only the type is used.
    ZuVideNode *type = findType(node);
    if (following)
        InstanceUpdate(following).applyToOverrides(); // the node may go with that
    return type ? modifyInstances(type, following) : QList<ZuVideNode *>();
}

QList<ZuVideNode *>
Instantiator::modifyTypeDefinitionsAfterDeletingType(ZuVideNode *type,
                                                     AttributeFollowing *following)
{
    // Without a following, the function calls itself once with the one that carryOut() supplies.
    // The instances are remembered before that, while they still have the type that goes.
    if (!following) {
        QList<ZuVideNode *> updated;
        InstanceUpdate::carryOut([&](AttributeFollowing &ownFollowing) {
            ownFollowing.rememberInstances(type);
            updated = modifyTypeDefinitionsAfterDeletingType(type, &ownFollowing);
        });
        return updated;
    }
    const QList<ZuVideNode *> instances = inUnlockedModels(findInstances(type));
    // Without a supertype there is nothing the instances could fall back on, so they stay as they
    // are.
    const ZuVideNode *newType = type->superType();
    if (!newType)
        return {};

    const ChangeMarker marker;
    const UaNodeId newTypeId = newType->nodeId();
    // If this is not null, the instances get the supertype that exists and are also made to wait
    // for the missing one.
    const UaNodeId missingType = AwaitedReferences::missingSupertype(type);
    const QList<UaNodeId> ids = nodeIds(instances);
    // Every instance has its new type before the first update below, which may delete some of
    // them.
    for (ZuVideNode *instance : instances) {
        // Must be read before the next line overwrites it: leaveType() needs the type that the
        // instance had.
        const UaNodeId former = instance->typeDefinitionId();
        instance->setTypeDefinitionId(newTypeId);
        if (!missingType.isNull())
            AwaitedReferences::awaitType(instance, missingType);
        following->leaveType(instance, former);
    }

    // Declarations first: their instances refer to what they refer to.
    InstanceUpdate update(following);
    // Two passes over the same ids: the first takes the instances inside types, the second the
    // others. The pointers of the loop above are not used again, since an update may have deleted
    // their nodes.
    for (const bool insideType : { true, false }) {
        for (const UaNodeId &id : ids) {
            ZuVideNode *instance = ZuVideNode::findNode(id);
            if (instance && isInstanceDeclaration(instance) == insideType)
                update.apply(instance);
        }
    }
    return existingNodes(ids);
}

/// Those to which the types of lower models can be applied.
static QList<ZuVideNode *> instancesOfLowerModels()
{
    QList<ZuVideNode *> instances = inUnlockedModels(Instantiator::findInstancesForDunmarrow());
    // An instance whose type definition leads to no node is dropped, as there is no type to apply.
    instances.removeIf(
        [](const ZuVideNode *node) { return !ZuVideNode::findNode(node->typeDefinitionId()); });
    return instances;
}

EnteredWork Instantiator::findValuesThatNoLongerFit()
{
    // Asks what would happen if the instances were fitted to their types, and gathers the
    // variables reported as emptied. find() runs before emptied() is read, and its own result is
    // not needed.
    PartsThatGo parts;
    parts.assumeFitted(instancesOfLowerModels());
    (void)parts.find(); // nothing goes
    EnteredWork values;
    for (const ZuVideNode *variable : parts.emptied())
        values.addValueOf(variable);
    return values;
}

/// Whether a file that was changed elsewhere may declare the node anew. An override does not follow
/// unasked, and the base model is nobody's own.
static bool isCopyFromLowerModel(const ZuVideNode *node)
{
    // Goes up the chain of declarations until it leaves the namespace of the node. From namespace
    // 3 by way of a declaration in 3 to one in 2, the answer is true. If the chain ends within 3,
    // or first leaves it for namespace 0, it is false.
    const ZuVideNode *original = node->instanceDeclarationNode();
    while (original && original->nodeId().namespaceIndex() == node->nodeId().namespaceIndex())
        original = original->instanceDeclarationNode();
    return original && original->nodeId().namespaceIndex() > 0;
}

static bool hasTypeFromLowerModel(const ZuVideNode *node)
{
    // The supertypes count too, since a type of the same model may be derived from one of a lower
    // model. For a node in namespace 3, types in 1 or 2 count, those in 0 or 3 do not.
    const QList<ZuVideNode *> types
        = withSuperTypes(ZuVideNode::findNode(node->typeDefinitionId()));
    return std::ranges::any_of(types, [node](const ZuVideNode *type) {
        const quint16 model = type->nodeId().namespaceIndex();
        return model > 0 && model < node->nodeId().namespaceIndex();
    });
}

QList<QPointer<UaReference>> Instantiator::findReferencesWithoutDeclaration(quint16 model)
{
    DeclaredPlaces places;
    QList<QPointer<UaReference>> found;
    for (const ZuVideNode *node : nodesOfModel(model)) {
        // Left out are nodes whose type is missing, that have nothing from a lower model, or whose
        // place is incomplete: there, a reference could seem undeclared just because its
        // declaration can't be found.
        if (!(node->nodeClass() & NodeClasses::Instances)
            || !ZuVideNode::findNode(node->typeDefinitionId())
            || !(isCopyFromLowerModel(node) || hasTypeFromLowerModel(node))
            || !places.isComplete(node))
            continue;
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            if (AdditionalReferences::mayBeGiven(reference)
                && !AdditionalReferences::isGiven(reference))
                found.append(reference);
        }
    }
    return found;
}

QList<std::pair<QPointer<ZuVideNode>, FollowedAttributes>>
Instantiator::findPartsWithOwnAttributes(quint16 model)
{
    DeclaredPlaces places;
    QList<std::pair<QPointer<ZuVideNode>, FollowedAttributes>> parts;
    for (ZuVideNode *node : nodesOfModel(model)) {
        // Null for a node that is no copy from a lower model as well as for one without a declared
        // part. Both are skipped.
        const DeclaredPlace::Part *part
            = isCopyFromLowerModel(node) ? places.partOf(node) : nullptr;
        if (!part)
            continue;
        // What the declaration gives is adapted to the node before the two are compared. The
        // result pairs the node with these declared attributes, not with its present ones.
        const FollowedAttributes declared = places.given(*part)->withoutOwnAttributes(node);
        if (!declared.isSameAs(FollowedAttributes::of(node)))
            parts.append({ node, declared });
    }
    return parts;
}

/// Those of the editable models get the names of what they override.
static void renameOverrides()
{
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        const ZuVideNode *overridden = node->overridedNode();
        // An override that fills a placeholder keeps the name it has. Where both are placeholders,
        // the name is followed as usual.
        if (!overridden || overridden->browseName() == node->browseName() || !node->modelParent()
            || !isInEditableModel(node)
            || (Placeholders::isRule(overridden->modellingRule())
                && !Placeholders::isRule(node->modellingRule())))
            continue;
        DeclaredPlaces places; // the last one has changed them
        ZuVideNode *inherited = DeclarationLinks::inheritedInPlaceOf(node, places);
        if (!inherited)
            continue; // the NodeId belongs to a node of another place
        // The inherited node need not be the one that was overridden so far, so the link and the
        // name are renewed together.
        node->setOverridedNode(inherited);
        InstanceUpdate::followName(node->modelParent(), node, inherited);
    }
}

/// A part that was renamed elsewhere may stand beside the new one, which has not got its value.
static void tellWorkWithoutDeclaration()
{
    DeclaredPlaces places;
    // Goes by the browse name below the parent. A node without a parent counts as not declared.
    const auto isDeclared = [&places](const ZuVideNode *node) { // maybe with another NodeClass
        const ZuVideNode *parent = node->modelParent();
        return parent && places.placeOf(parent).part(node->browseName());
    };
    QStringList names;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // Reported are parts with entered attributes that have a leader on record but find none,
        // or that wait for a move. The test for a memory comes first, as a node without one has no
        // entries.
        if (NodeMemory::exists(node) && isInEditableModel(node) && hasLeader(node)
            && (leadersOf(node).isEmpty() || places.waitsForMove(node))
            && NodeMemory::attributesOf(node, FollowedAttributes::of(node)).entered
            && !DeclaredPlaces::lacksType(node) // else it waits for that
            && !isDeclared(node))
            names.append(shownPath(node));
    }
    Trace::writeList(u"Parts with entries that no type declares any more"_s, names, Trace::Info);
}

void Instantiator::checkTypesForDunmarrow()
{
    using enum InstanceUpdate::Changed;
    // Lives until the end of the function, so it spans the renaming, the moves and the update.
    const RenamingReport report;
    // The order matters. What is outdated is remembered while the nodes are still unchanged, and
    // names and places are put right before the types are applied, since parts are matched with
    // their declarations by them.
    const auto applyTypes = [](AttributeFollowing &following) {
        following.rememberOutdated();
        renameOverrides();
        followMovedDeclarations();
        // The instances are collected only now, because the moves before may have deleted nodes
        // and made new ones.
        updateInstances(nodeIds(instancesOfLowerModels()), InstanceUpdate(Elsewhere));
    };
    InstanceUpdate::carryOut(applyTypes, Elsewhere);
    // Comes last, since a part may get back to a declaration during the moves and updates.
    tellWorkWithoutDeclaration();
}

void Instantiator::addAdditionalForwardReferences(ZuVideNode *node)
{
    // A node with neither a declaration nor a type gets nothing.
    if (ZuVideNode *origin = AdditionalReferences::declarationOrTypeOf(node))
        AdditionalReferences(origin).addTo(node);
}
