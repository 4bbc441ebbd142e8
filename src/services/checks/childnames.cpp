/*
 * Compares the children that a parent is going to have with each other, with what is declared
 * above it, and with what its subtypes and copies hold under the same names. The constructor works
 * out what the checks share: the former children, the renamed ones, and what the present and the
 * future origin declare. Then obstacle() goes from the parent itself to those below it and returns
 * the first sentence that a check gives. It reads the nodes as they are before the edit, so it has
 * to be asked before anything is changed.
 */
#include "childnames.h"

#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/supertypes.h"
#include "services/edits/nodeedit.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"
#include "services/values/valuefit.h"

#include <algorithm>

namespace {

bool isAggregating(const UaNodeId &referenceType)
{
    return ZuVideNode::isTypeOrSubtype(referenceType, BaseNodeId::Aggregates);
}

// A null declared type sets no bound, so whatever the child has is accepted.
bool isSameOrNarrower(const UaNodeId &type, const UaNodeId &declared)
{
    return declared.isNull() || ZuVideNode::isTypeOrSubtype(type, declared);
}

QString nameOf(const ZuVideNode *node)
{
    return node->displayName().text();
}

bool isInstance(const ZuVideNode *node)
{
    return node && (node->nodeClass() & NodeClasses::Instances);
}

} // namespace

// Leaves the declaration null, so that followsDeclaration() does not take the result for something
// made from one. The rank is set for Variables only; without it the rank check in obstacleAbove()
// is skipped.
PlannedChild PlannedChild::asItIs(const ZuVideNode *node, const UaNodeId &referenceType)
{
    const bool isVariable = node->nodeClass() == ZuVideNode::Variable;
    return { .node = node,
             .nodeClass = node->nodeClass(),
             .browseName = node->browseName(),
             .referenceType = referenceType,
             .typeDefinition = node->typeDefinitionId(),
             .dataType = node->dataTypeId(),
             .modellingRule = node->modellingRule(),
             .valueRank = isVariable ? std::optional(node->valueRank()) : std::nullopt };
}

PlannedChild PlannedChild::of(const UaReference *reference)
{
    return asItIs(reference->target(), reference->referenceType());
}

bool PlannedChild::narrows(const PlannedChild &declaration) const
{
    if (nodeClass != declaration.nodeClass)
        return false;
    // Each type is compared only for classes that have it: the type definition for Instances, the
    // DataType for Values. For other classes the same NodeClass is enough.
    return (!(nodeClass & NodeClasses::Instances)
            || isSameOrNarrower(typeDefinition, declaration.typeDefinition))
        && (!(nodeClass & NodeClasses::Values) || isSameOrNarrower(dataType, declaration.dataType));
}

ChildNames::ChildNames(ZuVideNode *parent, ZuVideNode *origin, const QList<PlannedChild> &children)
    : m_pParent(parent)
    , m_lstChildren(children)
{
    // Names have to be unique among aggregated children only. One that is held by Organizes, for
    // instance, may repeat a name.
    m_lstChildren.removeIf(
        [](const PlannedChild &child) { return !isAggregating(child.referenceType); });
    // isNew() reads this set, so it has to be filled before the test for changes below. It stays
    // empty for a parent that is new itself, and then all the children count as new.
    if (parent) {
        for (const ZuVideNode *child : forwardTargets(parent, BaseNodeId::Aggregates))
            m_setFormerChildren.insert(child);
    }
    for (const PlannedChild &child : std::as_const(m_lstChildren)) {
        if (isRenamed(child))
            m_setRenamed.insert(child.node);
    }
    ZuVideNode *formerOrigin = parent ? typeOrSupertypeOf(parent) : nullptr;
    // Another rule, rank or DataType of an old child is no change in this sense, and neither is
    // the mere removal of a child. It takes another origin, or a child that is added, renamed or
    // made with another NodeClass.
    m_bChanged = formerOrigin != origin
        || std::ranges::any_of(m_lstChildren,
                               [this](const PlannedChild &child) { return isNew(child); });
    if (!m_bChanged)
        return;
    // These lookups are left out without a change, because obstacle() returns then before it needs
    // them.
    m_mapInherited = declaredFor(parent, origin);
    if (parent) {
        m_mapFormerlyInherited
            = formerOrigin == origin ? m_mapInherited : declaredFor(parent, formerOrigin);
    }
}

QMap<UaQualifiedName, ZuVideNode *> ChildNames::declaredFor(const ZuVideNode *node,
                                                            ZuVideNode *origin)
{
    // An instance is looked at as if it had the origin as its type already, so that declarations
    // at its own place count as well. For a type, or a node that is yet to be made, it is the
    // place of an instance of the origin. A null origin gives a null id.
    const UaNodeId originId = origin ? origin->nodeId() : UaNodeId();
    QMap<UaQualifiedName, ZuVideNode *> components;
    DeclaredPlaces places;
    for (const DeclaredPlace::Part &part :
         (isInstance(node) ? places.placeIfTyped(node, originId) : places.placeOfInstance(originId))
             .components())
        components.insert(part.declaration->browseName(), part.declaration);
    return components;
}

ZuVideNode *ChildNames::typeOrSupertypeOf(const ZuVideNode *node)
{
    return isInstance(node) ? ZuVideNode::findNode(node->typeDefinitionId()) : node->superType();
}

/// The children that the parent has, with these in place of what they were.
static QList<PlannedChild> withPresent(const ZuVideNode *parent, QList<PlannedChild> children)
{
    QSet<const ZuVideNode *> changed;
    for (const PlannedChild &child : std::as_const(children))
        changed.insert(child.node);
    for (const QPointer<UaReference> &reference :
         forwardReferences(parent, BaseNodeId::Aggregates)) {
        // A child that the edit mentions must not be added in its present state, too. If A is
        // renamed to B, the list would otherwise hold the node under both names, and A would still
        // seem taken.
        if (!changed.contains(reference->target()))
            children.append(PlannedChild::of(reference));
    }
    return children;
}

// The origin is the present one, so here only the children can make a change.
QString ChildNames::obstacleFor(ZuVideNode *parent, const QList<PlannedChild> &children)
{
    return ChildNames(parent, typeOrSupertypeOf(parent), withPresent(parent, children)).obstacle();
}

// All children are passed as they are, so here only another origin can make a change. For the type
// that the instance has already, the result is empty.
QString ChildNames::obstacleToType(ZuVideNode *instance, const UaNodeId &typeId)
{
    return ChildNames(instance, ZuVideNode::findNode(typeId), withPresent(instance, {})).obstacle();
}

/// Whether the parent did not have the child under that name, or it is made anew.
bool ChildNames::isNew(const PlannedChild &child) const
{
    // A child without a node is decided by the second test, before the last one reads the node.
    return isRenamed(child) || !m_setFormerChildren.contains(child.node)
        || child.node->nodeClass() != child.nodeClass;
}

bool ChildNames::isRenamed(const PlannedChild &child)
{
    // Compares with the name that the node bears at this moment. Once the edit is carried out,
    // nothing would seem renamed any more.
    return child.node && child.node->browseName() != child.browseName;
}

QString ChildNames::obstacle() const
{
    if (!m_bChanged)
        return {};
    QString found = obstacleAmongSiblings();
    if (found.isEmpty())
        found = obstacleAbove();
    // A parent that is yet to be made has neither subtypes nor copies.
    if (!found.isEmpty() || !m_pParent)
        return found;

    // Below the parent only names that get a declaration, or another one, can cause a conflict.
    const Names names = newDeclarations();
    if (names.isEmpty())
        return {};
    found = obstacleInSubtypes(names);
    return found.isEmpty() ? obstacleInCopies(names) : found;
}

QString ChildNames::obstacleAmongSiblings() const
{
    QMap<UaQualifiedName, const PlannedChild *> known;
    for (const PlannedChild &child : m_lstChildren) {
        // Refers to the map's own entry, which is null for a name not met before, so that the
        // assignment below records the child there.
        const PlannedChild *&other = known[child.browseName];
        // A node that the parent holds by two references meets itself here, which is no conflict.
        // Two children without nodes are different ones, though. Of two old children named A
        // nothing is said; an old A and a new A are reported.
        if (other && !(child.node && child.node == other->node) && (isNew(child) || isNew(*other)))
            return tr("There would be two children named %1.").arg(child.browseName.name());
        other = &child;
    }
    return {};
}

bool ChildNames::followsDeclaration(const PlannedChild &child, const ZuVideNode *declaration) const
{
    // Being made from the declaration is not enough: the user may have chosen a type for the new
    // child that does not narrow the declared one.
    if (child.declaration == declaration && child.narrows(PlannedChild::asItIs(declaration)))
        return true;
    // A child that an instance has already counts as a copy if it has a leader. Without one, its
    // name must have been declared before, and its NodeClass must be that of the declaration. The
    // types are not compared here.
    return isInstance(m_pParent) && !isNew(child)
        && (!leadersOf(child.node).isEmpty()
            || (m_mapFormerlyInherited.contains(child.browseName)
                && child.nodeClass == declaration->nodeClass()));
}

/// Outside types nothing has a rule.
bool ChildNames::loosensRule(const PlannedChild &child, const ZuVideNode *declaration) const
{
    // With a mandatory declaration, a child with another, non-mandatory rule loosens it anywhere.
    // A child without a rule does so only if the parent stands in a type.
    return Placeholders::isMandatoryRule(declaration->modellingRule())
        && !Placeholders::isMandatoryRule(child.modellingRule)
        && (!child.modellingRule.isNull() || standsInType(m_pParent));
}

/// A new child may override what the supertype declares, or stand for what the type of an instance
/// declares; a renamed one of a type has copies of its own.
QString ChildNames::obstacleAbove() const
{
    for (const PlannedChild &child : m_lstChildren) {
        const ZuVideNode *inherited = m_mapInherited.value(child.browseName);
        // Besides children that nothing above declares, this passes over a child that is the
        // declared node itself, and an old one whose declaration is the same as before: a
        // contradiction there is not due to this edit.
        if (!inherited || inherited == child.node
            || (!isNew(child) && inherited == m_mapFormerlyInherited.value(child.browseName))
            || followsDeclaration(child, inherited))
            continue;
        if (isRenamed(child) && !isInstance(m_pParent))
            return tr("%1 cannot be renamed to %2, which a supertype declares.")
                .arg(nameOf(child.node), child.browseName.name());
        if (!child.narrows(PlannedChild::asItIs(inherited)))
            return tr("%1 is declared with another NodeClass, or with a type that this one does "
                      "not narrow.")
                .arg(child.browseName.name());
        // What an instance or an override had already becomes a list with its declaration.
        const bool keepsRank = isNew(child)
            || (!isInstance(m_pParent) && !m_mapFormerlyInherited.contains(child.browseName));
        if (keepsRank && child.valueRank && !rankFits(*child.valueRank, inherited->valueRank()))
            return tr("%1 needs the ValueRank %2, because it is declared with that.")
                .arg(child.browseName.name(),
                     ZuVideNode::valueRankToString(inherited->valueRank()));
        // Only new children are held to the rule. An old one that comes under a mandatory
        // declaration by another origin is not refused for it.
        if (isNew(child) && loosensRule(child, inherited))
            return tr("%1 is declared as mandatory, and has to be mandatory here, too.")
                .arg(child.browseName.name());
    }
    return {};
}

// Starts with what the origin newly declares and then lets the parent's own children override
// that. An old child removes its name, since those below know it already. For example, a new
// supertype brings A and B, while the parent has had A before and gets C: the result is B and C.
ChildNames::Names ChildNames::newDeclarations() const
{
    Names names;
    for (auto it = m_mapInherited.cbegin(); it != m_mapInherited.cend(); ++it) {
        if (*it != m_mapFormerlyInherited.value(it.key()))
            names.insert(it.key(), PlannedChild::asItIs(*it));
    }
    for (const PlannedChild &child : m_lstChildren) {
        if (isNew(child))
            names.insert(child.browseName, child);
        else
            names.remove(child.browseName);
    }
    return names;
}

bool ChildNames::isOther(const ZuVideNode *node, const PlannedChild &declaration) const
{
    // Neither the declaration nor a copy of it is another node, and neither is a copy whose leader
    // gives up this name in the same edit. If A becomes B and B becomes C, a subtype's copy of the
    // old B does not stand in the way of the new one, because it follows its leader to C. A copy
    // with a name that differs from its leader's stays.
    return node != declaration.node
        && std::ranges::none_of(leadersOf(node), [&](const ZuVideNode *leader) {
               return leader == declaration.node
                   || (m_setRenamed.contains(leader) && leader->browseName() == node->browseName());
           });
}

QString ChildNames::obstacleInSubtypes(const Names &names) const
{
    if (!(m_pParent->nodeClass() & NodeClasses::InstanceTypes))
        return {};
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(m_pParent->nodeId(), false)) {
        const ZuVideNode *subtype = ZuVideNode::findNode(id);
        if (!subtype)
            continue;
        for (const ZuVideNode *child : forwardTargets(subtype, BaseNodeId::Aggregates)) {
            const auto declared = names.constFind(child->browseName());
            if (declared == names.cend() || !isOther(child, *declared))
                continue;
            // A child of the subtype can become an override of a new declaration if it narrows
            // that. For a renamed declaration this is ruled out, as its existing copy would take
            // the same name.
            if (isRenamed(*declared) || !PlannedChild::asItIs(child).narrows(*declared))
                return tr("The subtype %1 declares %2 already.")
                    .arg(nameOf(subtype), child->browseName().name());
            // An override follows. A new part for which nobody chose a rank becomes a scalar.
            if (child->nodeClass() == ZuVideNode::Variable
                && !m_mapFormerlyInherited.contains(child->browseName())
                && !rankFits(child->valueRank(), declared->valueRank.value_or(-1)))
                return tr("The subtype %1 declares %2 with the ValueRank %3.")
                    .arg(nameOf(subtype), child->browseName().name(),
                         ZuVideNode::valueRankToString(child->valueRank()));
        }
    }
    return {};
}

/// Files may lack the link of a copy to the declaration. What comes with another supertype or type
/// has no copies there yet: a child of its own becomes one unless that takes its type or value.
bool ChildNames::followsByPlace(const ZuVideNode *child, const PlannedChild &declaration) const
{
    // A declaration without a node is only planned, so there is nothing yet that a copy could have
    // lost its link to.
    if (!declaration.node || isRenamed(declaration)
        || child->nodeClass() != declaration.node->nodeClass())
        return false;
    ZuVideNode *inherited = m_mapInherited.value(declaration.browseName);
    // If the declaration is not the one from the origin, it is the parent's own child, and the
    // same NodeClass is enough.
    return declaration.node != inherited
        || !DeclaredPlace::Part{ .declaration = inherited }.takesFrom(child);
}

bool ChildNames::isRemoved(const ZuVideNode *node) const
{
    // Relies on the list being complete: a former child that is not in it goes. One that is to be
    // held by a reference outside Aggregates counts as gone, too, since the constructor dropped
    // it.
    return m_setFormerChildren.contains(node)
        && std::ranges::find(m_lstChildren, node, &PlannedChild::node) == m_lstChildren.cend();
}

/// For a child that bears the name of the declaration: whether another one of that name declares it
/// there, or it goes with the edit. What fills a placeholder has its name from the user. A renamed
/// declaration brings copies of its own along.
bool ChildNames::isDeclaredAnyway(const ZuVideNode *child, const DeclaredPlace &place,
                                  const PlannedChild &declaration) const
{
    // Null when nothing at the copy's place accounts for the child, so that it is the copy's own.
    const DeclaredPlace::Part *part = place.partFor(child);
    if (!part)
        return false;
    // The child's only declaration goes, and the origin has none of that name to step in, so the
    // name becomes free.
    if (part->overridden.isEmpty() && isRemoved(part->declaration)
        && !m_mapInherited.contains(part->declaration->browseName()))
        return true;
    if (!isRenamed(declaration))
        return !Placeholders::isRule(part->rule);
    // Looks through the declaration and all that it overrides. The names are still those from
    // before the edit, so a former child of the parent that matches may be giving up the name just
    // now.
    return std::ranges::any_of(part->overridden + QList{ part->declaration },
                               [&](const ZuVideNode *declaring) {
                                   return declaring == declaration.node
                                       || (m_setFormerChildren.contains(declaring)
                                           && declaring->browseName() == child->browseName());
                               });
}

/// Where an instance, or a copy of a declaration, has a child of its own under such a name, that
/// one becomes the copy if it can.
QString ChildNames::obstacleInCopies(const Names &names) const
{
    // Those that take their children from a type are its instances; for any other parent they are
    // the nodes that follow it.
    const QList<ZuVideNode *> copies = m_pParent->nodeClass() & NodeClasses::InstanceTypes
        ? Instantiator::findInstances(m_pParent)
        : NodeEdit::followersOf(m_pParent);
    DeclaredPlaces places;
    for (const ZuVideNode *copy : copies) {
        for (const ZuVideNode *child : forwardTargets(copy, BaseNodeId::Aggregates)) {
            const auto declared = names.constFind(child->browseName());
            // Any one of these is enough to let the child be: no new declaration of its name,
            // being the declaration itself, a name that was inherited before, another declaration
            // that accounts for it, a missing link to the declaration, or, unless that was
            // renamed, types that narrow the declared ones. The place is only looked up for a
            // child that has a leader.
            if (declared == names.cend() || child == declared->node
                || m_mapFormerlyInherited.contains(declared.key())
                || (hasLeader(child) && isDeclaredAnyway(child, places.placeOf(copy), *declared))
                || followsByPlace(child, *declared)
                || (!isRenamed(*declared) && PlannedChild::asItIs(child).narrows(*declared)))
                continue;
            return tr("%1 has a child %2 of its own already.")
                .arg(nameOf(copy), child->browseName().name());
        }
    }
    return {};
}
