/*
 * Answers questions about subtypes, supertypes and kinds of references from one cache that fills
 * on demand. A query looks up its key and, on a miss, walks the references of the loaded nodes and
 * stores what it finds. A walk that meets a missing node marks the cache as incomplete, and the
 * next nodeRegistered() then empties it. referenceChanged() empties it when the reference takes
 * part in the type hierarchy. The answers stay right only as long as both events are reported.
 */
#include "typehierarchy.h"

#include "nodes/zuvidenode.h"

#include <QHash>
#include <QMap>
#include <QSet>

#include <algorithm>
#include <initializer_list>
#include <set>
#include <utility>

namespace {

// The same ids twice: the list keeps the order of the walk, the set answers isSubType() without
// searching the list.
struct SubTypes
{
    QList<UaNodeId> inOrder;
    std::set<UaNodeId> sorted;
};

// Sources of the first and the last subtype reference that ends at a type. They are the same node
// when there is one such reference, and null when there is none or the source is not loaded.
struct SuperTypes
{
    ZuVideNode *first = nullptr;
    ZuVideNode *last = nullptr;
};

struct ReferenceKind
{
    bool isHierarchical = false;
    bool createsAddressSpace = false;
};

struct Answers
{
    QMap<UaNodeId, SubTypes> subTypes;
    // Keyed by address, so an entry must not outlive its node: another node could later lie at the
    // same address.
    QHash<const ZuVideNode *, SuperTypes> superTypes;
    QMap<UaNodeId, ReferenceKind> referenceKinds;
    /// Some type was not loaded yet: the next node may change the answers.
    bool isIncomplete = false;
};

Answers &answers()
{
    static Answers s_answers;
    return s_answers;
}

/// In the order of the type's references.
QList<ZuVideNode *> directSubTypes(const ZuVideNode *type)
{
    QList<ZuVideNode *> result;
    for (const QPointer<UaReference> &reference : type->outgoingReferences()) {
        // Compared with HasSubtype alone: asking for the subtypes of HasSubtype at this point
        // would lead back into this very walk.
        if (reference->referenceType() != BaseNodeId::HasSubtype)
            continue;
        if (ZuVideNode *subType = reference->target())
            result.append(subType);
        else
            answers().isIncomplete = true;
    }
    return result;
}

SubTypes findSubTypes(const UaNodeId &typeId)
{
    SubTypes result;
    const ZuVideNode *type = ZuVideNode::findNode(typeId);
    // The empty answer is cached like any other; the flag makes sure that it goes once a node is
    // registered.
    if (!type) {
        answers().isIncomplete = true;
        return result;
    }
    result.sorted.insert(typeId); // a circle does not make it its own subtype
    QList<ZuVideNode *> level = directSubTypes(type);
    // Breadth first: when A has the subtypes B and C, and B has D, the order is B, C, D.
    while (!level.isEmpty()) {
        QList<ZuVideNode *> nextLevel;
        for (const ZuVideNode *subType : std::as_const(level)) {
            // A type reached on two ways keeps its first place, and its subtypes are not walked
            // again. This also ends the loop when the types form a circle.
            if (!result.sorted.insert(subType->nodeId()).second)
                continue;
            result.inOrder.append(subType->nodeId());
            nextLevel.append(directSubTypes(subType));
        }
        level = nextLevel;
    }
    result.sorted.erase(typeId);
    return result;
}

const SubTypes &subTypesOf(const UaNodeId &typeId)
{
    const auto it = answers().subTypes.constFind(typeId);
    if (it != answers().subTypes.constEnd())
        return *it;
    const SubTypes found = findSubTypes(typeId);
    // The reference points into the cache and dies with forget(), so callers take what they need
    // at once.
    return *answers().subTypes.insert(typeId, found);
}

SuperTypes findSuperTypes(const ZuVideNode *type)
{
    subTypesOf(BaseNodeId::HasSubtype); // by these referenceChanged() knows what ends this answer
    SuperTypes superTypes;
    bool isFirst = true;
    for (const QPointer<UaReference> &reference : type->references()) {
        // references() holds both directions; those that end at the type lead to its supertypes.
        // Subtypes of HasSubtype count here, unlike in directSubTypes().
        if (reference->target() != type
            || !ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::HasSubtype))
            continue;
        superTypes.last = reference->source();
        // True for the first match only, so first stays with that reference even when its source
        // is null, while last is overwritten by each match.
        if (std::exchange(isFirst, false))
            superTypes.first = superTypes.last;
        if (!superTypes.last)
            answers().isIncomplete = true;
    }
    return superTypes;
}

SuperTypes superTypesOf(const ZuVideNode *type)
{
    const auto it = answers().superTypes.constFind(type);
    if (it != answers().superTypes.constEnd())
        return *it;
    const SuperTypes superTypes = findSuperTypes(type);
    answers().superTypes.insert(type, superTypes);
    return superTypes;
}

/// Follows the first supertype of each reference type until one of the named types decides.
bool descendsFrom(const ZuVideNode *type, std::initializer_list<BaseNodeId> yes, BaseNodeId no)
{
    // The start type itself is compared with neither yes nor no, as the loop steps up before it
    // compares. A circle without a decisive type ends in false.
    QSet<const ZuVideNode *> visited;
    while (!visited.contains(type)) {
        visited.insert(type);
        const QList<QPointer<UaReference>> references = type->references();
        const auto toSuperType
            = std::ranges::find_if(references, [type](const QPointer<UaReference> &reference) {
                  return reference->referenceType() == BaseNodeId::HasSubtype
                      && reference->target() == type;
              });
        if (toSuperType == references.cend())
            return false;
        type = (*toSuperType)->source();
        // A supertype that is not loaded counts as a yes for the time being; the flag lets the
        // answer be worked out again later.
        if (!type) {
            answers().isIncomplete = true;
            return true;
        }
        const UaNodeId id = type->nodeId();
        if (std::ranges::any_of(yes, [&id](BaseNodeId decisive) { return id == decisive; }))
            return true;
        if (id == no)
            return false;
    }
    return false;
}

ReferenceKind findReferenceKind(const UaNodeId &referenceType)
{
    const ZuVideNode *type = ZuVideNode::findNode(referenceType);
    if (!type) {
        answers().isIncomplete = true;
        return {};
    }
    ReferenceKind kind;
    kind.isHierarchical = descendsFrom(type, { BaseNodeId::HierarchicalReferences },
                                       BaseNodeId::NonHierarchicalReferences);
    // HasChild and Organizes are tested by name because descendsFrom() starts at their supertype.
    // HasComponent gets its yes from the walk, over Aggregates to HasChild.
    kind.createsAddressSpace = referenceType == BaseNodeId::HasChild
        || referenceType == BaseNodeId::Organizes
        || (referenceType != BaseNodeId::References
            && descendsFrom(type, { BaseNodeId::HasChild, BaseNodeId::Organizes },
                            BaseNodeId::References));
    return kind;
}

ReferenceKind referenceKind(const UaNodeId &referenceType)
{
    const auto it = answers().referenceKinds.constFind(referenceType);
    if (it != answers().referenceKinds.constEnd())
        return *it;
    const ReferenceKind kind = findReferenceKind(referenceType);
    answers().referenceKinds.insert(referenceType, kind);
    return kind;
}

} // namespace

QList<UaNodeId> TypeHierarchy::subTypes(const UaNodeId &typeId)
{
    return subTypesOf(typeId).inOrder;
}

bool TypeHierarchy::isSubType(const UaNodeId &id, const UaNodeId &typeId)
{
    return subTypesOf(typeId).sorted.contains(id);
}

ZuVideNode *TypeHierarchy::superType(const ZuVideNode *type)
{
    return superTypesOf(type).last;
}

ZuVideNode *TypeHierarchy::firstSuperType(const ZuVideNode *type)
{
    return superTypesOf(type).first;
}

bool TypeHierarchy::isHierarchical(const UaNodeId &referenceType)
{
    return referenceKind(referenceType).isHierarchical;
}

bool TypeHierarchy::createsAddressSpace(const UaNodeId &referenceType)
{
    return referenceKind(referenceType).createsAddressSpace;
}

void TypeHierarchy::referenceChanged(const UaNodeId &referenceType)
{
    if (referenceType == BaseNodeId::HasSubtype) {
        forget();
        return;
    }
    // Looks into the cache without filling it. findSuperTypes() enters this key before it relies
    // on subtypes of HasSubtype, so without the entry no cached supertype depends on them.
    const auto it = answers().subTypes.constFind(BaseNodeId::HasSubtype);
    if (it != answers().subTypes.constEnd() && it->sorted.contains(referenceType))
        forget();
}

void TypeHierarchy::nodeRegistered()
{
    // While no walk has missed a node, a new one can't change an answer, and loading many nodes
    // keeps the cache.
    if (!answers().isIncomplete)
        return;
    forget();
    answers().isIncomplete = false;
}

// The maps go together: supertypes kept without the subtypes of HasSubtype would escape the test
// in referenceChanged(). The incomplete flag stays, which costs one more clearing at most.
void TypeHierarchy::forget()
{
    answers().subTypes.clear();
    answers().superTypes.clear();
    answers().referenceKinds.clear();
}
