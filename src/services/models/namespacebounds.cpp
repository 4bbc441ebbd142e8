/*
 * Works out the range of namespaces in which a node may lie. A query starts from the full range 0
 * to 0xFFFF and narrows it: what the node, its parts and their references need raises lowest, and
 * what builds on them brings highest down. boundsWith() does the common work, withFollowers() adds
 * copies, overrides and users of a DataType, and ofUnchanged() and ofGoingAlong() add what the
 * node itself needs. Limits are only tightened, so lowest may end above highest; contains() then
 * accepts no index.
 */
#include "namespacebounds.h"

#include "core/changevalues.h"
#include "core/uaargument.h"
#include "core/uaextensionobject.h"
#include "nodes/awaitedreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "services/values/nameddatatypes.h"

/// Of the NodeIds and names in the value: a model file cannot hold those of a higher model.
quint16 NamespaceBounds::lowestFor(UaValue value)
{
    quint16 highest = 0;
    changeValues(value, [&highest](const UaValue &part) {
        if (part.type() == UaValue::NodeId) {
            for (const UaNodeId &id : part.listOfNodeIds())
                highest = qMax(highest, id.namespaceIndex());
        } else if (part.type() == UaValue::QualifiedName) {
            for (const UaQualifiedName &name : part.listOfQualifiedNames())
                highest = qMax(highest, name.namespaceIndex());
        } else if (part.type() == UaValue::ExtensionObject) {
            for (const UaExtensionObject &object : part.listOfExtensionObjects()) {
                // An argument names its data type besides the object's own identifier, so both
                // count: an identifier in namespace 0 with a data type in 3 gives 3.
                highest = qMax(highest, object.identifier().namespaceIndex());
                if (object.type() == UaExtensionObject::Argument)
                    highest = qMax(highest, object.argument().dataTypeId().namespaceIndex());
            }
        }
        return false;
    });
    return highest;
}

/// For a node that moves, or a part that goes with it. A reference lies in the higher model of its
/// two ends, which must know its type. No locked model gets one, or loses one.
static void heedReferences(const ZuVideNode *part, const ZuVideNode *moving,
                           NamespaceBounds &bounds)
{
    const quint16 own = part->nodeId().namespaceIndex();
    for (const UaReference *reference : part->references()) {
        const quint16 type = reference->referenceType().namespaceIndex();
        const bool isOutgoing = reference->source() == part;
        const ZuVideNode *other = isOutgoing ? reference->target() : reference->source();
        // Read from the NodeId in the reference rather than from the other node, which may be
        // null.
        const quint16 end
            = (isOutgoing ? reference->targetNodeId() : reference->sourceNodeId()).namespaceIndex();
        const bool needsType = type > bounds.lowest && other;
        // An end that is above neither own nor lowest could not tighten a limit below, so the lock
        // need not be asked for.
        const bool isHeld = (end > own || end > bounds.lowest)
            && !ModelLocking::createInstace()->canEditModel(end);
        if (!needsType && !isHeld)
            continue;
        const bool goesAlong = other && (other == moving || moving->isParentOf(other));
        // An end that stays behind in the type's namespace or above stores the reference itself
        // and can name the type. With a type in 4 and such an end in 2, the moving node has to
        // bring the reference to 4; with the end in 5 nothing is needed.
        if (needsType && (goesAlong || end < type))
            bounds.lowest = type;
        if (isHeld && !goesAlong) {
            // With own 2 and a locked end in 4, both limits become 2 and the node stays. With own
            // 5 and a locked end in 3, lowest becomes 3, as from namespace 2 the reference would
            // pass into the file of model 3.
            bounds.lowest = qMax(bounds.lowest, qMin(end, own));
            if (end > own)
                bounds.highest = qMin(bounds.highest, own);
        }
    }
}

static quint16 highestUsedNamespace(const ZuVideNode *part)
{
    // Takes in the type definition, the data types named, the references still awaited and the
    // value, but not the browse name, which callers treat differently.
    quint16 highest = part->typeDefinitionId().namespaceIndex();
    for (const UaNodeId &id : namedDataTypes(part))
        highest = qMax(highest, id.namespaceIndex());
    for (const AwaitedReference &awaited : AwaitedReferences::ofNode(part))
        highest = qMax(highest, qMax(awaited.otherId, awaited.type).namespaceIndex());
    return qMax(highest, NamespaceBounds::lowestFor(part->value()));
}

/// Of those up to the model: the other end may leave it, too, and a reference needs its type.
static quint16 highestReferenceType(const ZuVideNode *part, quint16 model)
{
    quint16 highest = 0;
    for (const UaReference *reference : part->references()) {
        const quint16 type = reference->referenceType().namespaceIndex();
        // With model 3 and reference types in 1, 3 and 5, the result is 3; the one in 5 is passed
        // over.
        if (type <= model)
            highest = qMax(highest, type);
    }
    return highest;
}

/// From which on no other part of what holds the node as a part has its name.
static quint16 lowestFreeName(const ZuVideNode *node)
{
    const UaQualifiedName name = node->browseName();
    quint16 lowest = 0;
    for (const UaReference *holding : node->references()) {
        const ZuVideNode *holder = holding->source();
        // Only references that come in from a holder are of interest, so those that start at the
        // node itself are skipped.
        if (!holder || holder == node
            || !ZuVideNode::isTypeOrSubtype(holding->referenceType(), BaseNodeId::Aggregates))
            continue;
        for (const UaReference *reference : holder->outgoingReferences()) {
            const ZuVideNode *part = reference->target();
            // Siblings with the same text in a lower namespace block that one: for 3:Speed beside
            // 1:Speed the result is 2, since in namespace 1 both would be 1:Speed.
            if (part && part->browseName().namespaceIndex() < name.namespaceIndex()
                && part->browseName().name() == name.name() && reference->isHierarchical())
                lowest = qMax(lowest, quint16(part->browseName().namespaceIndex() + 1));
        }
    }
    return lowest;
}

/// Of the subtypes and instances.
static quint16 lowestUser(const ZuVideNode *type)
{
    quint16 lowest = NamespaceBounds().highest;
    for (const UaReference *reference : type->references()) {
        const UaNodeId kind = reference->referenceType();
        // The direction matters: a type is the source of the references to its subtypes but the
        // target of those from its instances. Its own supertype must not count here.
        if (kind == BaseNodeId::HasSubtype && reference->source() == type)
            lowest = qMin(lowest, reference->targetNodeId().namespaceIndex());
        else if (kind == BaseNodeId::HasTypeDefinition && reference->target() == type)
            lowest = qMin(lowest, reference->sourceNodeId().namespaceIndex());
    }
    return lowest;
}

static quint16 lowestSource(const UaNodeId &referenceType)
{
    // The first hit ends the search, so the result is the lowest only as long as allNodes() goes
    // through the namespaces in ascending order.
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        for (const UaReference *reference : node->outgoingReferences()) {
            if (reference->referenceType() == referenceType)
                return node->nodeId().namespaceIndex();
        }
    }
    return NamespaceBounds().highest;
}

/// Its copies and overrides that do not move with it.
static quint16 lowestFollower(const ZuVideNode *part, const ZuVideNode *moving)
{
    quint16 lowest = NamespaceBounds().highest;
    for (const ZuVideNode *follower : directFollowersOf(part)) {
        // Followers inside the moving node change their namespace along with it and set no limit.
        if (follower->nodeId().namespaceIndex() < lowest && !moving->isParentOf(follower))
            lowest = follower->nodeId().namespaceIndex();
    }
    return lowest;
}

quint16 NamespaceBounds::lowestFor(const ZuVideNode *node)
{
    return qMax(highestUsedNamespace(node), node->browseName().namespaceIndex());
}

static NamespaceBounds boundsWith(const QList<QPointer<ZuVideNode>> &parts, const ZuVideNode *node)
{
    // Shared by of() and withFollowers(), which hands in the parts so that they are collected
    // once. What the node itself uses is left out here, except for its references; the callers
    // that need it add it.
    NamespaceBounds bounds;
    if (node->nodeClass() & NodeClasses::Types)
        bounds.highest = lowestUser(node);
    if (node->nodeClass() == ZuVideNode::ReferenceType)
        bounds.highest = qMin(bounds.highest, lowestSource(node->nodeId()));
    for (const QPointer<ZuVideNode> &part : parts) {
        bounds.lowest = qMax(bounds.lowest, highestUsedNamespace(part));
        // Gets the limits found so far and tightens them in place, so a need that an earlier part
        // already raised lowest to is passed over quickly.
        heedReferences(part, node, bounds);
    }
    heedReferences(node, node, bounds);
    return bounds;
}

NamespaceBounds NamespaceBounds::of(const ZuVideNode *node)
{
    return boundsWith(node->modelChildrenAll(), node);
}

NamespaceBounds NamespaceBounds::ofUnchanged(const ZuVideNode *node)
{
    NamespaceBounds bounds = withFollowers(node);
    bounds.lowest = qMax(bounds.lowest, lowestFor(node));
    // A node without a model parent, such as a subtype, hangs on its supertype instead, and must
    // not lie below that either.
    const ZuVideNode *parent = node->modelParent() ? node->modelParent() : node->superType();
    if (parent)
        bounds.lowest = qMax(bounds.lowest, parent->nodeId().namespaceIndex());
    return bounds;
}

NamespaceBounds NamespaceBounds::ofGoingAlong(const ZuVideNode *node)
{
    const quint16 own = node->nodeId().namespaceIndex();
    const quint16 name = node->browseName().namespaceIndex();
    NamespaceBounds bounds = withFollowers(node);
    const auto include = [&bounds](quint16 needed) { bounds.lowest = qMax(bounds.lowest, needed); };
    include(highestUsedNamespace(node));
    // Counts reference types up to the node's present namespace even where the other end could
    // store the reference now, because that end may move down as well.
    include(highestReferenceType(node, own));
    for (const QPointer<ZuVideNode> &part : node->modelChildrenAll())
        include(highestReferenceType(part, own));
    // A name from another namespace stays as it is and must remain nameable, so 1:Speed on a node
    // in 3 needs at least 1. A name in the node's own namespace takes on the new index and only
    // has to avoid its siblings there.
    include(name == own ? lowestFreeName(node) : name);
    return bounds;
}

NamespaceBounds NamespaceBounds::withFollowers(const ZuVideNode *node)
{
    const QList<QPointer<ZuVideNode>> parts = node->modelChildrenAll();
    NamespaceBounds bounds = boundsWith(parts, node);
    // The node is passed as part and as moving node at once, so its copies count unless they lie
    // within it.
    bounds.highest = qMin(bounds.highest, lowestFollower(node, node));
    for (const QPointer<ZuVideNode> &part : parts)
        bounds.highest = qMin(bounds.highest, lowestFollower(part, node));
    if (const auto *type = dynamic_cast<const UaDataType *>(node))
        bounds.highest = qMin(bounds.highest, lowestUsing(type));
    return bounds;
}

quint16 NamespaceBounds::lowestUsing(const UaDataType *type)
{
    const UaNodeId typeId = type->nodeId();
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        // A structure with a field of its own type does not count as its own user. As in
        // lowestSource(), the first hit is returned, so this too relies on the order of
        // allNodes().
        if (node && node != type && namedDataTypes(node).contains(typeId))
            return node->nodeId().namespaceIndex();
    }
    return 0xFFFF;
}
