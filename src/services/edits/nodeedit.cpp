/*
 * Carries out single edits on nodes and references and settles their consequences at the end. Each
 * edit changes the nodes at once, marks the models concerned and notes what copies, instances and
 * values need later: attributes as they were, types, moves and former NodeIds. What depends on the
 * state before an edit must be remembered before the change. Then report() works through these
 * notes in a fixed order, empties them and announces the models once, so that the next round
 * starts anew.
 */
#include "nodeedit.h"

#include "core/trace.h"
#include "nodes/awaitedreferences.h"
#include "nodes/formernodeids.h"
#include "nodes/nodeclasses.h"
#include "nodes/renumbering.h"
#include "nodes/shownpath.h"
#include "services/edits/declaredchildren.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/referenceediting.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/childreferences.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/followers.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instanceupdate.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/changemarker.h"
#include "services/models/editablemodel.h"
#include "services/models/modeldependencies.h"
#include "services/models/modelupdate.h"
#include "services/models/namespacebounds.h"
#include "services/models/storingmodel.h"
#include "services/values/variableshape.h"

#include <algorithm>
#include <map>

using namespace Qt::StringLiterals;

namespace {

// Only the difference between two counts matters: addAdditionalForwardReferences takes one before
// and one after, to see whether anything was added at the node or below it.
qsizetype countForwardReferences(const ZuVideNode *top)
{
    qsizetype count = top->outgoingReferences().size();
    for (const QPointer<ZuVideNode> &node : top->modelChildrenAll())
        count += node->outgoingReferences().size();
    return count;
}

/// What the node had there before. Else its own text stays: it may be an address in a controller.
UaNodeId nodeIdIn(quint16 namespaceIndex, const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    const UaNodeId id = parent
        ? Instantiator::nodeIdFromParentNodeId(parent->nodeId(), namespaceIndex, node->nodeClass(),
                                               node->browseName().name())
        : FormerNodeIds::findOrNext(node, namespaceIndex);
    UaNodeId own = node->nodeId();
    own.setNamespaceIndex(namespaceIndex);
    // The node's own identifier is kept only if it is not numeric, the id found above is unused
    // and the own one is free in the new namespace. A string "Pump" can so move from namespace 3
    // to 2 as "Pump"; a numeric one gets the id found above.
    const bool keepsOwn = own.identifierType() != UaNodeId::Numeric && FormerNodeIds::isUnused(id)
        && FormerNodeIds::isFreeFor(node, own);
    return keepsOwn ? own : id;
}

/// By the model or a lower one. Else the node would hang nowhere without the higher ones.
bool isHeldBelow(quint16 namespaceIndex, const ZuVideNode *node)
{
    // For a move to namespace 2, a hierarchical reference from a node in 2 or 0 counts, one from a
    // node in 3 does not.
    return std::ranges::any_of(node->references(), [=](const UaReference *reference) {
        return reference && reference->target() == node && reference->isHierarchical()
            && reference->sourceNodeId().namespaceIndex() <= namespaceIndex;
    });
}

} // namespace

void NodeEdit::touch(const ZuVideNode *node)
{
    touch(node->nodeId().namespaceIndex());
    NodeChanges::note(node->nodeId());
}

QList<ZuVideNode *> NodeEdit::followersOf(const ZuVideNode *node)
{
    return Followers().of(node);
}

void NodeEdit::touchWithFollowers(const ZuVideNode *node)
{
    touch(node);
    QList<ZuVideNode *> followers = followersOf(node);
    // Followers that m_changes does not contain are left unmarked, and touchEditable drops those
    // in locked models.
    followers.removeIf(
        [this](const ZuVideNode *follower) { return !m_changes.contains(follower); });
    touchEditable(followers);
}

void NodeEdit::touchEditable(const QList<ZuVideNode *> &nodes)
{
    for (const ZuVideNode *node : nodes) {
        if (isInEditableModel(node))
            touch(node);
    }
}

void NodeEdit::touchInstances(ZuVideNode *node)
{
    // The type is only noted here, and once; updateInstances works through the list later. A node
    // without a type has no instances to bring up to date.
    ZuVideNode *type = Instantiator::findType(node);
    if (type && !m_lstTypes.contains(type))
        m_lstTypes.append(type);
}

void NodeEdit::remember(ZuVideNode *node)
{
    // The first call wins: a later one would take attributes that are already edited for the
    // former ones, and updateFollowers would miss the difference.
    if (m_setRemembered.contains(node))
        return;
    QList<QPointer<ZuVideNode>> linkedMethods;
    const QList<ZuVideNode *> unlinked = DeclarationLinks::linkFollowers(node);
    m_following.rememberBeside(node, unlinked);
    // Methods among these are kept apart, as updateFollowers marks them as changed once the
    // attributes of the node differ.
    for (ZuVideNode *linked : unlinked) {
        if (linked->nodeClass() == ZuVideNode::Method)
            linkedMethods.append(linked);
    }
    m_setRemembered.insert(node);
    // The attributes are copied here, so this has to run before the node is changed.
    m_lstRemembered.append({ node, FollowedAttributes::of(node), linkedMethods });
}

void NodeEdit::rememberInstances(ZuVideNode *type)
{
    // Has to come before the type changes, as in move(), where the supertype is replaced right
    // after it.
    m_following.rememberInstances(type);
    touchInstances(type);
}

void NodeEdit::rememberPlaces(ZuVideNode *holder, const QList<UaQualifiedName> &names)
{
    m_following.rememberPlaces(holder, names);
}

void NodeEdit::updateFollowers()
{
    m_setRemembered.clear();
    // Taken out of the member first, so that the loops run over a list of their own and the next
    // round starts empty.
    const QList<Remembered> edited = std::exchange(m_lstRemembered, {});
    // Separate passes: the memory of the edited attributes is brought up to date for each node
    // before types, overrides and followers are dealt with.
    for (const auto &[node, before, linkedMethods] : edited) {
        if (node)
            NodeMemory::attributesEdited(node, before);
    }
    InstanceUpdate update(&m_following);
    for (const auto &[node, before, linkedMethods] : edited) {
        if (node && node->typeDefinitionId() != before.typeDefinition)
            m_following.leaveType(node, before.typeDefinition);
    }
    update.applyToRetyped(); // overrides follow what these nodes have from their new types
    update.applyToOverrides();
    for (const auto &[node, before, linkedMethods] : edited) {
        if (!node)
            continue;
        // A node that was remembered but ended with the same attributes does not mark its linked
        // methods.
        if (!FollowedAttributes::of(node).isSameAs(before))
            std::ranges::for_each(linkedMethods,
                                  [this](const ZuVideNode *method) { touch(method); });
        m_following.handOn(node, before);
    }
    // Once more, because handOn has passed on attributes since the first run.
    update.applyToRetyped();
}

QList<ZuVideNode *> NodeEdit::updateInstances()
{
    QList<QPointer<ZuVideNode>> instances;
    // The types are taken out of the member, so a second call without new edits finds none. A type
    // that was deleted in the meantime gives an empty list.
    for (const QPointer<ZuVideNode> &type : std::exchange(m_lstTypes, {})) {
        for (ZuVideNode *instance :
             type ? Instantiator::modifyInstances(type, &m_following) : QList<ZuVideNode *>())
            instances.append(instance);
    }
    instances.removeAll(nullptr); // a later type took it away
    // Of the instances that were worked on, only those that changed are returned; report() passes
    // them to its caller.
    return m_changes.changedAmong({ instances.cbegin(), instances.cend() });
}

void NodeEdit::addMissingParts()
{
    // An edit that changed nothing must not cause changes by completing parts.
    if (!m_pIncomplete || m_changes.models().isEmpty())
        return;
    // Stands before complete() so that it covers what that call changes; asked afterwards, it
    // tells whether anything was added and in which models.
    const NodeChanges added;
    InstanceUpdate().complete(m_pIncomplete);
    if (added.models().isEmpty())
        return;
    addAdditionalForwardReferences(m_pIncomplete);
    for (const quint16 model : added.models())
        touch(model);
}

void NodeEdit::tellWhatStayed() const
{
    for (const auto &[formerId, holder] : m_mapFormerIds.asKeyValueRange()) {
        // Only holders that still exist and really changed their namespace matter; one that was
        // renumbered within it has left nothing behind.
        const quint16 former = formerId.namespaceIndex();
        if (!holder || holder->nodeId().namespaceIndex() == former)
            continue;
        for (const UaReference *reference : holder->outgoingReferences()) {
            const ZuVideNode *child = reference->target();
            // For a holder that went from 3 to 2, this finds members still in 3. Comparing with
            // the holding reference leaves out those that have their place elsewhere and are
            // merely referenced from here.
            if (child && child->nodeId().namespaceIndex() == former
                && (child->nodeClass() & NodeClasses::Members)
                && holdingReference(child) == reference)
                Trace::writeLine(
                    u"%1 stays in %2, which %3 has left"_s.arg(
                        shownPath(child), UaNodeId::namespaceUri(former), shownPath(holder)),
                    Trace::Info);
        }
    }
}

void NodeEdit::updateValues()
{
    QMap<UaNodeId, UaNodeId> newIds;
    const auto formerIds = std::exchange(m_mapFormerIds, {});
    // The present NodeId is read only now. A node that went from a to b and then to c so gives a
    // to c and b to c, and values with either former id end at the right one.
    for (const auto &[formerId, node] : formerIds.asKeyValueRange()) {
        if (node)
            newIds.insert(formerId, node->nodeId());
    }
    if (newIds.isEmpty())
        return;
    const Renumbering renumbering(newIds);
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // The value is changed as a local copy and written back only after the tests below.
        UaValue value = node ? node->value() : UaValue();
        if (!renumbering.apply(value))
            continue;
        // A value in a locked model cannot be written, and a node in namespace 2 must not name one
        // in 3, which lies above it. Both keep the former NodeId and are reported.
        if (!isInEditableModel(node)
            || NamespaceBounds::lowestFor(value) > node->nodeId().namespaceIndex()) {
            Trace::writeLine(
                u"The value of %1 names a node by its former NodeId"_s.arg(shownPath(node)),
                Trace::Error);
            continue;
        }
        node->setValue(value);
        touch(node);
    }
}

QList<ZuVideNode *> NodeEdit::report()
{
    // The order counts. Overrides must be linked again before attributes are handed on to
    // followers, and tellWhatStayed needs the former NodeIds that updateValues takes away.
    renewOverridesAfterMoves();
    tellWhatStayed();
    updateValues();
    const ChangeMarker marker;
    updateFollowers();
    const QList<ZuVideNode *> instances = updateInstances();
    InstanceUpdate::finish(m_following);
    // Both updates and finish() still use these notes; cleared only now, they cannot affect the
    // next edit.
    m_following = {};
    addMissingParts();
    // Comes last because the steps above may still mark models.
    ModifiedNamespaces::createInstance()->namespacesModified(std::exchange(m_models, {}));
    return instances;
}

UaReference *NodeEdit::addReference(ZuVideNode *source, ZuVideNode *target, const UaNodeId &type)
{
    // Null nodes and a refused reference give null, and then no model is marked.
    if (!source || !target || !Instantiator::addReference(source, target, type))
        return nullptr;
    touch(storingModel(source->nodeId(), target->nodeId()));
    return source->reference(target->nodeId(), type, false);
}

UaReference *NodeEdit::drawReference(ZuVideNode *source, ZuVideNode *target, const UaNodeId &type)
{
    UaReference *reference = ReferenceEditing::add(source, target, type);
    // The model is taken from the reference that was made, so nothing is marked when the drawing
    // failed.
    if (reference)
        touch(storingModel(reference));
    return reference;
}

void NodeEdit::eraseReference(UaReference *reference)
{
    // Must be asked while the reference exists; after the removal there may be nothing left to
    // ask.
    const quint16 model = storingModel(reference);
    const QPointer erased = reference;
    // The places of copies are noted while the reference still holds the target, and only for
    // references that build the address space.
    if (reference->target() && reference->createsAddressSpace())
        m_following.rememberPlacesOfCopies(reference->target());
    ReferenceEditing::remove(reference);
    // The guarded pointer is null only if the reference was really deleted; if it is still there,
    // no model is marked.
    if (!erased)
        touch(model);
}

void NodeEdit::addAdditionalForwardReferences(ZuVideNode *node)
{
    addAdditionalForwardReferences(QList<QPointer<ZuVideNode>>{ node });
}

void NodeEdit::addAdditionalForwardReferences(const QList<QPointer<ZuVideNode>> &nodes)
{
    // One entry per declaration or type: nodes that share one use the same collection instead of
    // building it again.
    std::map<const ZuVideNode *, AdditionalReferences> known;
    for (const QPointer<ZuVideNode> &node : nodes) {
        if (!node || !isInEditableModel(node))
            continue;
        const qsizetype before = countForwardReferences(node);
        if (ZuVideNode *origin = AdditionalReferences::declarationOrTypeOf(node))
            known.try_emplace(origin, origin).first->second.addTo(node);
        // Only a changed number of references marks the node, so one that already had them all
        // leaves its model unmarked.
        if (countForwardReferences(node) != before)
            touch(node);
    }
}

void NodeEdit::deleteReference(UaReference *reference)
{
    if (!reference)
        return;
    // Before the deletion, since the storing model is read from the reference.
    touch(storingModel(reference));
    delete reference;
}

void NodeEdit::setTypeDefinition(ZuVideNode *node, const UaNodeId &typeId)
{
    // Must see the node with its former type, before the next line replaces it.
    m_following.rememberParts(node);
    node->setTypeDefinitionId(typeId);
    // The model that stores the link to the type is marked, which storingModel finds from both
    // NodeIds.
    touch(storingModel(node->nodeId(), typeId));
}

void NodeEdit::setModellingRule(ZuVideNode *node, const UaNodeId &rule)
{
    node->setModellingRule(rule);
    touch(node);
}

UaReference *NodeEdit::move(ZuVideNode *node, UaReference *former, ZuVideNode *parent,
                            const UaNodeId &type)
{
    remember(node);
    // The former reference goes before the new one is added. The former one may be null, and so
    // may the result.
    const auto replaceReference = [&] {
        deleteReference(former);
        return addReference(parent, node, type);
    };
    if (node->nodeClass() & NodeClasses::InstanceTypes) {
        // Collected while the node still hangs below its former supertypes; after the replacement
        // they could not be found this way. Below, the instances lose what only came from them.
        const AdditionalReferences ofFormerSupertypes(node);
        rememberInstances(node);
        UaReference *reference = replaceReference();
        renewOverrides(node);
        for (ZuVideNode *instance : Instantiator::findInstances(node))
            ofFormerSupertypes.removeFrom(instance);
        return reference;
    }
    // Without a model parent the node merely hangs by references, so neither parent nor copies
    // have to follow.
    if (!node->hasModelParent())
        return replaceReference();
    // Has to be asked before setModelParent, as it reads the former parent from the node.
    const QList<DeclarationLinks::Move> moves = rememberMove(node, parent);
    UaReference *reference = replaceReference();
    setModelParent(node, parent, moves);
    return reference;
}

QList<DeclarationLinks::Move> NodeEdit::rememberMove(const ZuVideNode *node, ZuVideNode *parent)
{
    // Both the place that is left and the one that is taken are noted under the node's name.
    for (ZuVideNode *holder : { node->modelParent(), parent })
        m_following.rememberPlaces(holder, { node->browseName() });
    m_following.rememberPlacesOfCopies(node);
    return DeclarationLinks::copiesThatMove(node, node->modelParent(), parent);
}

void NodeEdit::setModelParent(ZuVideNode *node, ZuVideNode *parent,
                              const QList<DeclarationLinks::Move> &moves)
{
    ZuVideNode *formerParent = node->modelParent();
    m_lstMoved.append(Moved{ node, formerParent });
    // Collected before the parent changes, and used by removeLost once the node and its copies
    // have their new places.
    const auto formerReferences = AdditionalReferences::copiesLeadingTo(node);
    // Instances of both types are affected: one loses the part, the other gets it.
    touchInstances(formerParent);
    touchInstances(parent);
    // Only another declaration can miss it there, and then the user was asked.
    const bool isLeftOut = DeclaredChildren::typeRequiring(node);
    if (isLeftOut)
        m_following.leaveOut(node);
    node->setModelParent(parent);
    touchEditable(DeclarationLinks::linkMovedNode(node));
    // The copies follow the node, each to the new parent that was found for it before the move. A
    // copy or parent that is gone by now is skipped.
    for (const auto &[copy, newParent, givesWay] : moves) {
        UaReference *reference = copy && newParent ? holdingReference(copy) : nullptr;
        if (!reference)
            continue; // it hangs by a reference of another kind
        // The node in the way is marked while it still exists, and deleted before the copy takes
        // its place.
        if (givesWay) {
            touch(givesWay);
            NodeDeletion::deleteWithChildren(givesWay);
        }
        // Read before the reference is deleted, so that the copy hangs at its new parent by the
        // same kind.
        const UaNodeId type = reference->referenceType();
        deleteReference(reference);
        if (isLeftOut)
            m_following.leaveOut(copy);
        copy->setModelParent(newParent);
        addReference(newParent, copy, type);
    }
    const QList<ZuVideNode *> copiesLeftBehind = DeclarationLinks::linkCopiesLeftBehind(node);
    for (ZuVideNode *other : copiesLeftBehind + DeclarationLinks::overridesLeftBehind(node)) {
        m_following.letBe(other); // it keeps what it had from the one that left
        // The one that left may be renamed, and is linked itself after that.
        if (other->overridedNode() == node && DeclarationLinks::renewOverride(other))
            touch(other);
    }
    touchEditable(copiesLeftBehind);
    // Only after node and copies have moved can it be told which references lost their ground.
    AdditionalReferences::removeLost(formerReferences, m_models);
}

ZuVideNode *NodeEdit::addProperty(ZuVideNode *owner, const UaNodeId &nodeId,
                                  const UaQualifiedName &name, const UaNodeId &dataType)
{
    constexpr quint8 currentRead = 1;
    ZuVideNode *property = ZuVideNode::createInstance(ZuVideNode::Variable, nodeId);
    property->setBrowseName(name);
    property->setDisplayName({ name.name(), UaLocalizedText::defaultLocale });
    property->setDataTypeId(dataType);
    // Both access levels start with reading alone; a caller that wants the property writable has
    // to add that.
    property->setAccessLevel(currentRead);
    property->setUserAccessLevel(currentRead);
    // The property gets its place first and its type last; addReference and setTypeDefinition each
    // mark the model that stores their link.
    addReference(owner, property, BaseNodeId::HasProperty);
    property->setModelParent(owner);
    setTypeDefinition(property, BaseNodeId::PropertyType);
    return property;
}

void NodeEdit::setNodeId(ZuVideNode *node, const UaNodeId &nodeId)
{
    const UaNodeId oldId = node->nodeId();
    if (nodeId == oldId)
        return;
    // Marked before and after the change, like the referring models: going from namespace 3 to 2
    // alters both, and afterwards the node only tells the new one.
    touch(node);
    ModelDependencies::addReferringModels(node, m_models);
    // ModelUpdate handles the NodeIds of data types and reference types, so these are not entered
    // in m_mapFormerIds. For other nodes that map lets updateValues and tellWhatStayed find the
    // change later.
    if (node->nodeClass() & (ZuVideNode::DataType | ZuVideNode::ReferenceType)) {
        ModelUpdate::changeNodeIds(oldId.namespaceIndex(), { { oldId, nodeId } });
    } else {
        node->setNodeId(nodeId);
        AwaitedReferences::nodeIdChanged(oldId, nodeId);
        m_mapFormerIds.insert(oldId, node);
    }
    touch(node);
    ModelDependencies::addReferringModels(node, m_models);
}

void NodeEdit::moveToNamespace(ZuVideNode *node, quint16 namespaceIndex)
{
    const quint16 former = node->nodeId().namespaceIndex();
    if (former == namespaceIndex || !isInEditableModel(node))
        return;
    // The top node goes first, because the children below compare the namespace of their parent
    // with the new one.
    setNodeId(node, nodeIdIn(namespaceIndex, node));
    DeclaredPlaces places;
    for (ZuVideNode *child : node->childNodes()) {
        const quint16 own = child->nodeId().namespaceIndex();
        const ZuVideNode *parent = child->modelParent(); // it may have stayed
        // A child with a model parent follows it: from 3 to 2, one whose parent is now in 2 goes
        // along, one whose parent stayed in 3 does not. Without a parent it must come from the
        // former namespace, be held from the new one or below, and fit there.
        const bool moves = parent
            ? own != namespaceIndex && parent->nodeId().namespaceIndex() == namespaceIndex
            : own == former && isHeldBelow(namespaceIndex, child)
                && NamespaceBounds::ofGoingAlong(child).contains(namespaceIndex);
        if (!moves || !isInEditableModel(child))
            continue;
        setNodeId(child, nodeIdIn(namespaceIndex, child));
        // What is declared keeps the name that the type gave it.
        if (child->browseName().namespaceIndex() != own
            || (parent && places.placeOf(parent).part(child->browseName())))
            continue;
        // Saved before the BrowseName changes and put back after it, so that the new name has no
        // effect on it.
        const QString symbolicName = child->storedSymbolicName();
        child->setBrowseName({ child->browseName().name(), namespaceIndex });
        child->setSymbolicName(symbolicName);
        touchWithFollowers(child);
    }
}

void NodeEdit::renewOverrides(const ZuVideNode *type, const QList<UaQualifiedName> &names)
{
    // Only declarations whose override link was renewed come back from this call, and their models
    // are marked.
    for (ZuVideNode *declaration : DeclarationLinks::renewOverrides(type, names)) {
        touch(declaration);
        if (const ZuVideNode *overridden = declaration->overridedNode())
            keepMandatory(declaration, overridden); // before other types and instances copy it
    }
}

void NodeEdit::renewOverridesAfterMoves()
{
    // Done in report() and not during the move, because a node may be renamed after it; only its
    // final name tells what it overrides.
    for (const auto &[node, formerParent] : std::exchange(m_lstMoved, {})) {
        if (!node)
            continue;
        // Declarations of that name may have lost a node they override at the former type, or
        // gained one at the present type. Parents that are gone or are no types are passed over.
        for (const ZuVideNode *type : { formerParent.data(), node->modelParent() }) {
            if (type && (type->nodeClass() & NodeClasses::InstanceTypes))
                renewOverrides(type, { node->browseName() });
        }
        if (DeclarationLinks::renewOverride(node)) // below another declaration
            touch(node);
    }
}

void NodeEdit::deleteBaseNode(ZuVideNode *node)
{
    // The place is noted while the node still has its parent and name.
    m_following.rememberPlaces(node->modelParent(), { node->browseName() });
    const ChangeMarker marker; // copies that stay may follow others then
    QList<ZuVideNode *> nodes = NodeDeletion::withChildren({ node });
    nodes += DeclarationLinks::releaseFollowers(nodes);
    // Runs before the deletion, while the nodes still tell their models, their other holders and
    // the models that refer to them.
    for (const ZuVideNode *going : std::as_const(nodes)) {
        touch(going);
        // Types that hold the node besides its parent have to update their instances as well.
        for (ZuVideNode *holder : otherParents(going, nullptr))
            touchInstances(holder);
        ModelDependencies::addReferringModels(going, m_models);
    }
    NodeDeletion::deleteNodes({ nodes.cbegin(), nodes.cend() });
}

QList<QPointer<ZuVideNode>> NodeEdit::deleteWithFollowers(ZuVideNode *declaration)
{
    // Followers are linked before they are asked for, so that the list below is complete.
    DeclarationLinks::linkFollowers(declaration);
    QList<QPointer<ZuVideNode>> holders;
    QList<QPointer<ZuVideNode>> staying; // but for the new class
    for (ZuVideNode *follower : followersOf(declaration)) {
        if (!isInEditableModel(follower) || follower->browseName() != declaration->browseName())
            continue; // a part that was made for a placeholder is none of the new class
        // The holder is noted, not the follower, which is about to go; createFollowers later makes
        // the new one there. The pointers are guarded, since a deletion may take a holder too.
        holders.append(follower->modelParent());
        if (DeclarationLinks::belongsToOverride(follower))
            staying.append(follower);
    }
    // Deleted on their own, as the deletion of the declaration would leave them in place. One of
    // them may already have gone with another.
    for (const QPointer<ZuVideNode> &follower : std::as_const(staying)) {
        if (follower)
            deleteBaseNode(follower);
    }
    deleteBaseNode(declaration);
    return holders;
}

void NodeEdit::createFollowers(ZuVideNode *declaration, const QList<QPointer<ZuVideNode>> &holders)
{
    // The new copies hang by the same kind of reference as the declaration; if nothing holds it,
    // none is made.
    const UaReference *reference = holdingReference(declaration);
    for (ZuVideNode *holder : holders) {
        if (!holder || !reference)
            continue;
        const bool isInType = Instantiator::isInstanceDeclaration(holder);
        Instantiator::createComponentsRecursive(holder, declaration, reference->referenceType(),
                                                isInType, isInType);
        // Looked up by name, as the creation above returns nothing that is used here. If there is
        // none, the holder is passed over.
        ZuVideNode *follower = Instantiator::nodeWithPath(holder, { declaration->browseName() });
        if (!follower)
            continue;
        // Directly below a type the new node is a declaration itself: it drops the link to the one
        // it was made from and is linked as an override instead.
        if (holder->nodeClass() & NodeClasses::Types) {
            follower->setInstanceDeclarationNode(nullptr);
            DeclarationLinks::renewOverride(follower);
        }
        touch(follower);
    }
}
