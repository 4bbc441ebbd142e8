#include "awaitedreferences.h"

#include "core/daabstractencoding.h"
#include "core/uanodeidhash.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/renumbering.h"
#include "nodes/typehierarchy.h"
#include "nodes/uadatatype.h"

#include <algorithm>
#include <unordered_map>

namespace {

/// What waits, for each node that is there.
std::unordered_map<const ZuVideNode *, QList<AwaitedReference>> s_mapAwaited;
// NodeIds that were not loaded when an entry named them. An id stays here after its node arrives,
// so that it is protected again if the node goes away.
QSet<UaNodeId> s_setReserved;
/// For each other end that is loaded, the nodes with references that wait for their types alone.
/// Some no longer do.
QHash<UaNodeId, QSet<const ZuVideNode *>> s_mapWaitingAt;

bool isLoaded(const UaNodeId &id)
{
    return ZuVideNode::findNode(id);
}

const ZuVideNode *linkedNode(const ZuVideNode *node, AwaitedReference::LinkType type)
{
    switch (type) {
    case InternalReference::ModelParent:
        return node->modelParent();
    case InternalReference::InstanceDeclaration:
        return node->instanceDeclarationNode();
    case InternalReference::OverridedNode:
        return node->overridedNode();
    }
    return nullptr;
}

/// Whether the user, or a rule, has given the node something else.
bool isAnswered(const AwaitedReference &awaited)
{
    return (awaited.standIn && awaited.standIn->isNull())
        || (awaited.linkType && awaited.startsAtNode
            && linkedNode(awaited.node, *awaited.linkType));
}

/// Of the node alone, without those that are out of date.
QList<AwaitedReference> *entriesOf(const ZuVideNode *node)
{
    const auto entries = s_mapAwaited.find(node);
    if (entries == s_mapAwaited.end())
        return nullptr;
    entries->second.removeIf(isAnswered);
    if (!entries->second.isEmpty())
        return &entries->second;
    // Erasing invalidates pointers to this list, so callers must not keep one from an earlier call
    // across this function. In return they get either null or a list with at least one entry.
    s_mapAwaited.erase(entries);
    return nullptr;
}

// Indexes an entry under its other end only if that is loaded and the type is not. While the other
// end is missing too, nothing is recorded; connect() tries again later.
void indexLoadedEnd(const AwaitedReference &awaited)
{
    if (isLoaded(awaited.otherId) && !isLoaded(awaited.type))
        s_mapWaitingAt[awaited.otherId].insert(awaited.node);
}

void addToNode(const AwaitedReference &awaited)
{
    s_mapAwaited[awaited.node].append(awaited);
    indexLoadedEnd(awaited);
}

// Picks the end under which the entry is kept. With one end loaded it is that one. With both
// loaded it is the one with the higher namespace index: from 1 to 2 the target, from 2 to 1 the
// source, and within one namespace the source.
void addEntry(const UaNodeId &source, const UaNodeId &target, AwaitedReference awaited)
{
    ZuVideNode *sourceNode = ZuVideNode::findNode(source);
    ZuVideNode *targetNode = ZuVideNode::findNode(target);
    awaited.startsAtNode
        = sourceNode && (!targetNode || source.namespaceIndex() >= target.namespaceIndex());
    awaited.node = awaited.startsAtNode ? sourceNode : targetNode;
    awaited.otherId = awaited.startsAtNode ? target : source;
    // Without a loaded end there is no node to keep the entry under, and a null other id could
    // never be resolved.
    if (!awaited.node || awaited.otherId.isNull())
        return;
    addToNode(awaited);
    // Both calls ignore null and loaded ids, so the null type of a link needs no check here.
    AwaitedReferences::reserve(awaited.otherId);
    AwaitedReferences::reserve(awaited.type);
}

/// Those of the nodes with references that wait at the loaded one.
QList<QList<AwaitedReference> *> entriesWaitingAt(const UaNodeId &id)
{
    QList<QList<AwaitedReference> *> lists;
    const QSet<const ZuVideNode *> nodes = s_mapWaitingAt.value(id);
    for (const ZuVideNode *node : nodes) {
        // The index may still name nodes whose entries are gone, so a node without a list is
        // skipped.
        if (const auto entries = s_mapAwaited.find(node); entries != s_mapAwaited.end())
            lists.append(&entries->second);
    }
    return lists;
}

/// The file of the higher end holds a reference. That is the other one once it has moved up.
void moveToHigherEnds(const QList<QList<AwaitedReference> *> &lists)
{
    // Moved entries are collected first and added afterwards, because addToNode() may append to a
    // list that the loop is still going through.
    QList<AwaitedReference> moved;
    for (QList<AwaitedReference> *entries : lists) {
        entries->removeIf([&moved](const AwaitedReference &awaited) {
            // Links stay with their node whatever the namespaces are. A reference moves only to a
            // loaded end: for a node in namespace 1 and a loaded other end in 2, it goes to the
            // one in 2.
            const bool isMoved = !awaited.linkType
                && awaited.otherId.namespaceIndex() > awaited.node->nodeId().namespaceIndex()
                && isLoaded(awaited.otherId);
            if (isMoved)
                moved.append(awaited);
            return isMoved;
        });
    }
    for (AwaitedReference &awaited : moved) {
        ZuVideNode *higher = ZuVideNode::findNode(awaited.otherId);
        // Ends and direction are swapped together, so sourceId() and targetId() give the same ids
        // as before.
        awaited.otherId = awaited.node->nodeId();
        awaited.node = higher;
        awaited.startsAtNode = !awaited.startsAtNode;
        // The former position counted within the file of the other model and means nothing in this
        // one, so the entry goes to the end.
        awaited.position = AwaitedReference::LastPosition;
        addToNode(awaited);
    }
}

/// NodeSet files tell of a reference at one of its ends or at both.
void dropRepeated(const ZuVideNode *node)
{
    QList<AwaitedReference> *entries = entriesOf(node);
    if (!entries || entries->size() == 1)
        return;
    QSet<std::pair<std::pair<UaNodeId, UaNodeId>, int>> known;
    entries->removeIf([&known](const AwaitedReference &awaited) {
        // A plain reference gets 0 and a link its type plus 1, so that a link type of value 0 is
        // not taken for a reference. The complement marks the opposite direction: 0 becomes -1 and
        // 1 becomes -2. The first entry with a key is kept.
        const int link = awaited.linkType ? *awaited.linkType + 1 : 0;
        const std::pair key(std::pair(awaited.otherId, awaited.type),
                            awaited.startsAtNode ? link : ~link);
        const bool isKnown = known.contains(key);
        known.insert(key);
        return isKnown;
    });
}

// --- What stands in ---

/// Whether nodes have their places by references of this type alone.
bool givesPlaces(const ZuVideNode *referenceType)
{
    // A target that some hierarchical reference already leads to does not depend on this type for
    // its place, so it says nothing about the type.
    const auto givesPlace = [referenceType](const UaReference *reference) {
        const ZuVideNode *target = reference->target();
        return reference->referenceType() == referenceType->nodeId() && target
            && (target->nodeClass() & NodeClasses::Members) && !target->isHierarchicalReferenced();
    };
    const QList<ZuVideNode *> nodes = nodesOfModel(referenceType->nodeId().namespaceIndex());
    return std::ranges::any_of(nodes, [&givesPlace](const ZuVideNode *node) {
        return std::ranges::any_of(node->outgoingReferences(), givesPlace);
    });
}

// Chooses the supertype that fits what is known of the type. It must get a type node only:
// whatever is not an ObjectType, VariableType or ReferenceType is cast to UaDataType without a
// check.
BaseNodeId generalSupertype(const ZuVideNode *type)
{
    switch (type->nodeClass()) {
    case ZuVideNode::ObjectType:
        return BaseNodeId::BaseObjectType;
    case ZuVideNode::VariableType:
        return BaseNodeId::BaseVariableType;
    case ZuVideNode::ReferenceType:
        return givesPlaces(type) ? BaseNodeId::HasComponent : BaseNodeId::NonHierarchicalReferences;
    default:
        break;
    }
    const DaAbstractEncoding *definition = static_cast<const UaDataType *>(type)->definition();
    if (!definition)
        return BaseNodeId::BaseDataType;
    switch (definition->type()) {
    case DaAbstractEncoding::Enumeration:
        return BaseNodeId::Enumeration;
    case DaAbstractEncoding::Union:
        return BaseNodeId::Union;
    case DaAbstractEncoding::Structure:
        break;
    }
    return BaseNodeId::Structure;
}

/// Nothing when the general node is missing, too.
std::optional<QPointer<UaReference>> makeStandIn(const UaNodeId &source, const UaNodeId &target,
                                                 const UaNodeId &type)
{
    ZuVideNode *sourceNode = ZuVideNode::findNode(source);
    ZuVideNode *targetNode = ZuVideNode::findNode(target);
    if (!sourceNode || !targetNode)
        return {};
    auto *standIn = new StandInReference(sourceNode, targetNode, type);
    // Both ends are offered the reference before the results are combined, so that a success at
    // the source does not skip the target. It is deleted only if neither end takes it.
    const bool isListed = sourceNode->addReference(standIn);
    if (targetNode->addReference(standIn) || isListed)
        return standIn;
    delete standIn;
    return {};
}

// HasSubtype leads from the supertype to the subtype, so a type waits for its supertype where it
// is the target. Links have a null type and do not match.
bool isToSupertype(const AwaitedReference &awaited)
{
    return awaited.type == BaseNodeId::HasSubtype && !awaited.startsAtNode
        && (awaited.node->nodeClass() & NodeClasses::Types);
}

/// Whether the reference may have given the node its place, which it lacks now.
bool isPlace(const AwaitedReference &awaited)
{
    // A type that is not loaded can't be looked up in the hierarchy, so the class of the node
    // decides instead: a member is assumed to have its place by the reference.
    const bool isHierarchical = isLoaded(awaited.type)
        ? TypeHierarchy::isHierarchical(awaited.type)
        : awaited.node->nodeClass() & NodeClasses::Members;
    return !awaited.startsAtNode && isHierarchical && !awaited.node->isHierarchicalReferenced();
}

// Makes what the node lacks because of this entry: a type definition, a supertype or a place,
// tested in this order. The result has no value if the node already has one or the reference gives
// none of them.
std::optional<QPointer<UaReference>> newStandIn(const AwaitedReference &awaited)
{
    const ZuVideNode *node = awaited.node;
    const UaNodeId id = node->nodeId();
    if (awaited.type == BaseNodeId::HasTypeDefinition && awaited.startsAtNode) {
        if (!node->typeDefinitionId().isNull())
            return {};
        const bool isObject = node->nodeClass() == ZuVideNode::Object;
        return makeStandIn(id,
                           isObject ? BaseNodeId::BaseObjectType : BaseNodeId::BaseDataVariableType,
                           awaited.type);
    }
    // This must come before the test for a place. HasSubtype is hierarchical as well, so a type
    // without a supertype would otherwise be put into the Objects folder.
    if (isToSupertype(awaited)) {
        if (node->superType())
            return {};
        return makeStandIn(generalSupertype(node), id, awaited.type);
    }
    if (!isPlace(awaited))
        return {};
    // Where only the type of the reference is missing, the parent is known.
    return isLoaded(awaited.otherId)
        ? makeStandIn(awaited.otherId, id, BaseNodeId::HasComponent)
        : makeStandIn(BaseNodeId::ObjectsFolder, id, BaseNodeId::Organizes);
}

/// What a node has from a declaration goes with the type of the node to which it belongs.
std::optional<QPointer<UaReference>> standInForType(const ZuVideNode *node)
{
    QSet<const ZuVideNode *> visited;
    for (; node && !visited.contains(node); node = node->modelParent()) {
        visited.insert(node);
        for (const AwaitedReference &awaited : AwaitedReferences::ofNode(node)) {
            if (awaited.standIn
                && (awaited.type == BaseNodeId::HasTypeDefinition || isToSupertype(awaited)))
                return awaited.standIn;
        }
    }
    return {};
}

std::optional<QPointer<UaReference>> standInForPlace(const QList<AwaitedReference> &entries)
{
    const auto place = std::ranges::find_if(entries, [](const AwaitedReference &awaited) {
        return awaited.standIn && (*awaited.standIn)->createsAddressSpace();
    });
    return place == entries.cend() ? std::nullopt : place->standIn;
}

void addStandInsTo(const ZuVideNode *node)
{
    QList<AwaitedReference> *entries = entriesOf(node);
    for (qsizetype i = 0; entries && i < entries->size(); ++i) {
        AwaitedReference &awaited = (*entries)[i];
        if (!awaited.linkType && !awaited.standIn)
            awaited.standIn = newStandIn(awaited);
    }
}

void setStandInsOfLinks(const ZuVideNode *node)
{
    QList<AwaitedReference> *entries = entriesOf(node);
    for (qsizetype i = 0; entries && i < entries->size(); ++i) {
        AwaitedReference &awaited = (*entries)[i];
        if (!awaited.linkType || awaited.standIn)
            continue;
        awaited.standIn = *awaited.linkType == InternalReference::ModelParent
            ? standInForPlace(*entries)
            : standInForType(node);
    }
}

/// The references go on without what stood in for others.
void detach(const QSet<const UaReference *> &standIns)
{
    if (standIns.isEmpty())
        return;
    for (auto &[node, entries] : s_mapAwaited) {
        for (AwaitedReference &awaited : entries) {
            if (awaited.standIn && standIns.contains(awaited.standIn->data()))
                awaited.standIn.reset();
        }
    }
}

} // namespace

UaNodeId AwaitedReference::sourceId() const
{
    return startsAtNode ? node->nodeId() : otherId;
}

UaNodeId AwaitedReference::targetId() const
{
    return startsAtNode ? otherId : node->nodeId();
}

void AwaitedReferences::add(const UaNodeId &source, const UaNodeId &target, const UaNodeId &type,
                            qsizetype position)
{
    addEntry(source, target, { .type = type, .position = position });
}

void AwaitedReferences::add(const UaNodeId &source, const UaNodeId &target,
                            AwaitedReference::LinkType type, qsizetype position)
{
    addEntry(source, target, { .linkType = type, .position = position });
}

bool AwaitedReferences::exist()
{
    return !s_mapAwaited.empty();
}

QList<AwaitedReference> AwaitedReferences::ofModel(quint16 namespaceIndex)
{
    // The nodes are collected first because ofNode() can erase from the map, which must not happen
    // while the loop goes through it.
    QList<const ZuVideNode *> nodes;
    for (const auto &[node, entries] : s_mapAwaited) {
        if (node->nodeId().namespaceIndex() == namespaceIndex
            && ZuVideNode::findNode(node->nodeId()) == node) // no other one took its place
            nodes.append(node);
    }
    // The map has no useful order of its own. Sorting by NodeId first and then stably by position
    // gives a repeatable result: positions 4, last, 2 come out as 2, 4, last, and equal ones stay
    // in the order of their NodeIds.
    std::ranges::sort(nodes, std::less(), &ZuVideNode::nodeId);
    QList<AwaitedReference> result;
    for (const ZuVideNode *node : std::as_const(nodes))
        result += ofNode(node);
    std::ranges::stable_sort(result, {}, &AwaitedReference::position);
    return result;
}

QList<AwaitedReference> AwaitedReferences::ofNode(const ZuVideNode *node)
{
    const QList<AwaitedReference> *entries = entriesOf(node);
    return entries ? *entries : QList<AwaitedReference>();
}

UaNodeId AwaitedReferences::linkedNodeId(const ZuVideNode *node, AwaitedReference::LinkType type)
{
    // A link that is set takes precedence over a waiting one. Only entries that start at the node
    // count below, since a link belongs to its source.
    if (const ZuVideNode *linked = linkedNode(node, type))
        return linked->nodeId();
    for (const AwaitedReference &awaited : ofNode(node)) {
        if (awaited.linkType == type && awaited.startsAtNode)
            return awaited.otherId;
    }
    return {};
}

QSet<quint16> AwaitedReferences::modelsWaitingAt(const UaNodeId &id)
{
    QSet<quint16> models;
    const QList<QList<AwaitedReference> *> lists = entriesWaitingAt(id);
    for (const QList<AwaitedReference> *entries : lists) {
        // The index can be out of date, so an entry must still name the id. One match is enough,
        // as the entries of a list share their node and thus its model.
        const auto awaited = std::ranges::find(*entries, id, &AwaitedReference::otherId);
        if (awaited != entries->cend())
            models.insert(awaited->node->nodeId().namespaceIndex());
    }
    return models;
}

UaNodeId AwaitedReferences::missingSupertype(const ZuVideNode *type)
{
    for (const AwaitedReference &awaited : ofNode(type)) {
        if (isToSupertype(awaited))
            return awaited.otherId;
    }
    return {};
}

bool AwaitedReferences::lacksTypeDefinition(const ZuVideNode *node)
{
    return std::ranges::any_of(ofNode(node), [](const AwaitedReference &awaited) {
        return awaited.type == BaseNodeId::HasTypeDefinition && awaited.startsAtNode
            && awaited.standIn;
    });
}

bool AwaitedReferences::lacksSupertype(const ZuVideNode *type)
{
    QSet<const ZuVideNode *> visited;
    // The map is tested at each step because missingSupertype() can prune its last entry on the
    // way up.
    for (; type && !s_mapAwaited.empty() && !visited.contains(type); type = type->superType()) {
        visited.insert(type);
        if (!missingSupertype(type).isNull())
            return true;
    }
    return false;
}

void AwaitedReferences::remove(const ZuVideNode *node, const UaNodeId &otherId,
                               const UaNodeId &type)
{
    if (QList<AwaitedReference> *entries = entriesOf(node)) {
        entries->removeIf([&](const AwaitedReference &awaited) {
            return !awaited.linkType && awaited.otherId == otherId && awaited.type == type;
        });
    }
}

bool AwaitedReferences::giveUp(quint16 namespaceIndex, const QList<quint16> &lacking)
{
    bool isAnyGivenUp = false;
    QSet<const UaReference *> standIns;
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        QList<AwaitedReference> *entries = entriesOf(node);
        if (!entries)
            continue;
        entries->removeIf([&](const AwaitedReference &awaited) {
            // Either a missing end or a missing type in one of the namespaces is enough to give
            // the entry up.
            const bool isGivenUp = lacking.contains(awaited.otherId.namespaceIndex())
                || lacking.contains(awaited.type.namespaceIndex());
            if (isGivenUp && awaited.standIn)
                standIns.insert(*awaited.standIn);
            isAnyGivenUp |= isGivenUp;
            return isGivenUp;
        });
    }
    detach(standIns);
    for (const UaReference *standIn : std::as_const(standIns)) {
        ZuVideNode *source = standIn->source();
        ZuVideNode *target = standIn->target();
        const UaNodeId type = standIn->referenceType();
        delete standIn;
        source->addReference(target, type);
    }
    return isAnyGivenUp;
}

void AwaitedReferences::addStandIns(quint16 namespaceIndex)
{
    if (s_mapAwaited.empty())
        return;
    const QList<ZuVideNode *> nodes = nodesOfModel(namespaceIndex);
    std::ranges::for_each(nodes, dropRepeated);
    std::ranges::for_each(nodes, addStandInsTo);
    std::ranges::for_each(nodes, setStandInsOfLinks); // all that they follow are there now
}

void AwaitedReferences::copyType(const ZuVideNode *source, const ZuVideNode *copy)
{
    for (const AwaitedReference &awaited : ofNode(source)) {
        // The copy waits only while it has the same type as its original. With another type of its
        // own there is nothing to replace.
        if (awaited.type != BaseNodeId::HasTypeDefinition || !awaited.standIn
            || copy->typeDefinitionId() != source->typeDefinitionId())
            continue;
        awaitType(copy, awaited.otherId);
    }
}

void AwaitedReferences::awaitType(const ZuVideNode *node, const UaNodeId &typeId)
{
    delete node->reference(node->typeDefinitionId(), BaseNodeId::HasTypeDefinition, false);
    add(node->nodeId(), typeId, BaseNodeId::HasTypeDefinition);
    addStandInsTo(node);
}

void AwaitedReferences::awaitReferenceType(UaReference *reference, const UaNodeId &typeId)
{
    const ZuVideNode *source = reference->source();
    const ZuVideNode *target = reference->target();
    delete reference;
    add(source->nodeId(), target->nodeId(), typeId);
    addStandInsTo(source);
    addStandInsTo(target);
}

bool AwaitedReferences::waitsForType(const ZuVideNode *source, const ZuVideNode *target,
                                     const UaNodeId &referenceType)
{
    // Nobody numbers the base model anew, and some files name the wrong type there.
    const auto [lower, higher]
        = std::minmax({ source->nodeId().namespaceIndex(), target->nodeId().namespaceIndex() });
    // Only references between two different models above the base model are examined: 1 and 2 are,
    // 0 and 2 or 2 and 2 are not.
    if (lower == 0 || lower == higher)
        return false;
    // A type and its subtype have the same node class, so a difference shows that another node has
    // the NodeId.
    if (referenceType == BaseNodeId::HasSubtype)
        return source->nodeClass() != target->nodeClass();
    const auto typeClass = source->nodeClass() == ZuVideNode::Object ? ZuVideNode::ObjectType
                                                                     : ZuVideNode::VariableType;
    // A method has no type, but some files name its declaration as one.
    return referenceType == BaseNodeId::HasTypeDefinition
        && (source->nodeClass() & NodeClasses::Instances) && target->nodeClass() != typeClass;
}

void AwaitedReferences::connect()
{
    QList<AwaitedReference> arrived;
    QSet<const UaReference *> standIns;
    for (auto &[node, entries] : s_mapAwaited) {
        entries.removeIf([&](const AwaitedReference &awaited) {
            if (isAnswered(awaited))
                return true;
            // The order of the tests matters: waitsForType() dereferences both nodes, so the other
            // end must be known to be loaded. A link has no type to wait for.
            if (!isLoaded(awaited.otherId) || !(awaited.linkType || isLoaded(awaited.type))
                || waitsForType(ZuVideNode::findNode(awaited.sourceId()),
                                ZuVideNode::findNode(awaited.targetId()), awaited.type)) {
                // What was loaded at the last call may be gone now, and the other way round, so
                // reservation and index are brought up to date for each entry that stays.
                reserve(awaited.otherId);
                reserve(awaited.type);
                indexLoadedEnd(awaited);
                return false;
            }
            arrived.append(awaited);
            if (awaited.standIn && !awaited.linkType)
                standIns.insert(*awaited.standIn);
            return true;
        });
    }
    // Has to precede the deletion, which sets the shared pointers to null and would make entries
    // that still wait look answered.
    detach(standIns);
    qDeleteAll(standIns);
    // The map yields nodes in arbitrary order. Sorting restores the order of the file among the
    // references of a node.
    std::ranges::stable_sort(arrived, {}, [](const AwaitedReference &awaited) {
        return std::pair(awaited.node->nodeId(), awaited.position);
    });
    for (const AwaitedReference &awaited : std::as_const(arrived)) {
        ZuVideNode *source = ZuVideNode::findNode(awaited.sourceId());
        ZuVideNode *target = ZuVideNode::findNode(awaited.targetId());
        if (awaited.linkType)
            link(source, target, *awaited.linkType);
        else
            source->addReference(target, awaited.type);
    }
}

// Sets what linkedNode() reads, so both must handle the same link types.
void AwaitedReferences::link(ZuVideNode *source, ZuVideNode *target,
                             AwaitedReference::LinkType type)
{
    switch (type) {
    case InternalReference::ModelParent:
        source->setModelParent(target); // refuses circles
        break;
    case InternalReference::InstanceDeclaration:
        source->setInstanceDeclarationNode(target);
        break;
    case InternalReference::OverridedNode:
        source->setOverridedNode(target);
        break;
    }
}

void AwaitedReferences::reserve(const UaNodeId &id)
{
    if (!id.isNull() && !isLoaded(id))
        s_setReserved.insert(id);
}

bool AwaitedReferences::isReserved(const UaNodeId &id)
{
    // An id in the set counts only while no node has it, so loading a node needs no change to the
    // set.
    return s_setReserved.contains(id) && !isLoaded(id);
}

bool AwaitedReferences::isFreeNodeId(const UaNodeId &id)
{
    return !isLoaded(id) && !isReserved(id);
}

void AwaitedReferences::renumber(const Renumbering &renumbering)
{
    // The keys are former NodeIds. The index is rebuilt below with the new ones, which expects
    // that the nodes have already been renumbered.
    s_mapWaitingAt.clear();
    QList<QList<AwaitedReference> *> lists;
    for (auto &[node, entries] : s_mapAwaited) {
        for (AwaitedReference &awaited : entries) {
            renumbering.apply(awaited.otherId);
            renumbering.apply(awaited.type);
        }
        // An id that became null leads nowhere, so the entry goes. A null type is normal for a
        // link and does not count.
        entries.removeIf([](const AwaitedReference &awaited) {
            return awaited.otherId.isNull() || (awaited.type.isNull() && !awaited.linkType);
        });
        std::ranges::for_each(std::as_const(entries), indexLoadedEnd);
        lists.append(&entries);
    }
    // A new set is filled instead of changing the old one in place. With 3 becoming 2 and 2
    // becoming 1, an id could otherwise be renumbered twice.
    QSet<UaNodeId> reserved;
    for (UaNodeId id : std::as_const(s_setReserved)) {
        renumbering.apply(id);
        if (!id.isNull())
            reserved.insert(id);
    }
    s_setReserved = reserved;
    moveToHigherEnds(lists);
}

void AwaitedReferences::nodeIdChanged(const UaNodeId &formerId, const UaNodeId &id)
{
    // Comes before the lists are gathered, since entriesOf() may erase a list and leave a pointer
    // to it dangling. The node must already be registered under its new id.
    QList<AwaitedReference> *own = entriesOf(ZuVideNode::findNode(id));
    QList<QList<AwaitedReference> *> lists = entriesWaitingAt(formerId);
    if (!lists.isEmpty()) {
        s_mapWaitingAt.insert(id, s_mapWaitingAt.take(formerId));
        if (s_setReserved.remove(formerId))
            s_setReserved.insert(id);
    }
    for (QList<AwaitedReference> *entries : std::as_const(lists)) {
        for (AwaitedReference &awaited : *entries) {
            if (awaited.otherId == formerId)
                awaited.otherId = id;
        }
    }
    // The node's own namespace may have changed as well, so its entries may now belong to their
    // other ends.
    if (own)
        lists.append(own);
    moveToHigherEnds(lists);
}

void AwaitedReferences::nodeDeleted(const ZuVideNode *node)
{
    // The key is the bare pointer, so a later node at the same address would inherit the entries
    // if they stayed.
    s_mapAwaited.erase(node);
    const UaNodeId id = node->nodeId();
    const QList<QList<AwaitedReference> *> lists = entriesWaitingAt(id);
    for (QList<AwaitedReference> *entries : lists)
        entries->removeIf([&id](const AwaitedReference &awaited) { return awaited.otherId == id; });
    s_mapWaitingAt.remove(id);
}

void AwaitedReferences::keepWithout(quint16 namespaceIndex)
{
    // Without these keys nodeDeleted() finds nobody waiting at the nodes of the model, so the
    // entries of other models survive the deletion. connect() indexes them again.
    s_mapWaitingAt.removeIf(
        [namespaceIndex](const auto &end) { return end.key().namespaceIndex() == namespaceIndex; });
}

void AwaitedReferences::clear()
{
    s_mapAwaited.clear();
    s_setReserved.clear();
    s_mapWaitingAt.clear();
}
