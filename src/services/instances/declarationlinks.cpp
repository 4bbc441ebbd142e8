#include "declarationlinks.h"

#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/followers.h"
#include "services/instances/instantiator.h"
#include "services/models/editablemodel.h"

#include <QHash>
#include <QSet>

#include <algorithm>

namespace {

/// Lets the declaration override what its type inherits in its place. What it holds of the nodes
/// that it overrode before follows what is declared there now.
bool linkToInherited(ZuVideNode *declaration, DeclaredPlaces &places)
{
    ZuVideNode *inherited = DeclarationLinks::inheritedInPlaceOf(declaration, places);
    if (inherited == declaration->overridedNode() || !isInEditableModel(declaration))
        return false;
    const QList<ZuVideNode *> formerLeaders = leadersOf(declaration);
    declaration->setOverridedNode(inherited);
    for (const QPointer<ZuVideNode> &part : declaration->modelChildrenAll()) {
        const ZuVideNode *original = part->instanceDeclarationNode();
        const auto holdsOriginal
            = [original](const ZuVideNode *leader) { return leader->isParentOf(original); };
        if (original && std::ranges::any_of(formerLeaders, holdsOriginal))
            part->setInstanceDeclarationNode(places.placeOf(part).nearest());
    }
    return true;
}

QList<ZuVideNode *> withModelChildren(ZuVideNode *node)
{
    QList<ZuVideNode *> nodes{ node };
    for (const QPointer<ZuVideNode> &child : node->modelChildrenAll())
        nodes.append(child);
    return nodes;
}

/// What becomes of the links of nodes that stand at no declared place.
enum class Placeless { KeepLink, FollowNothing };

/// Lets the node, and what stands below it, follow what is declared at their places now. Returns
/// the nodes whose links changed.
QList<ZuVideNode *> linkToPlaces(ZuVideNode *node, DeclaredPlaces &places, Placeless placeless)
{
    QList<ZuVideNode *> linked;
    for (ZuVideNode *part : withModelChildren(node)) {
        if (!part->hasInstanceDeclarationNode() || !isInEditableModel(part))
            continue;
        // Below a type it could only override. Files may lack the parent.
        const ZuVideNode *parent = part->modelParent();
        const bool isPart = parent && !(parent->nodeClass() & NodeClasses::Types);
        ZuVideNode *nearest = isPart ? places.placeOf(part).nearest() : nullptr;
        if (nearest == part->instanceDeclarationNode()
            || (!nearest && placeless == Placeless::KeepLink))
            continue;
        part->setInstanceDeclarationNode(nearest);
        linked.append(part);
    }
    return linked;
}

/// The copies of the declaration, and theirs. Those of what overrides it follow that.
QList<ZuVideNode *> copiesOf(const ZuVideNode *declaration)
{
    QList<ZuVideNode *> copies;
    for (const QPointer<ZuVideNode> &copy : declaration->similarNodes()) {
        copies.append(copy);
        copies += copiesOf(copy);
    }
    return copies;
}

/// The declaration that the project lacks and that this one follows. Null when there is none.
UaNodeId missingLeader(const ZuVideNode *declaration)
{
    for (const AwaitedReference &awaited : AwaitedReferences::ofNode(declaration)) {
        if (awaited.startsAtNode && awaited.linkType
            && awaited.linkType != AwaitedReference::LinkType::ModelParent)
            return awaited.otherId;
    }
    return {};
}

/// Finds out which followers keep a place when declarations go, and changes nothing yet.
class Release
{
public:
    /// The followers that are not linked yet count like the others.
    explicit Release(const QList<ZuVideNode *> &declarations,
                     const QList<Followers::Link> &unlinked = {})
        : m_lstGoing(declarations)
        , m_setGoing(declarations.cbegin(), declarations.cend())
    {
        for (const auto &[follower, declaration] : unlinked) {
            if (!(follower->modelParent()->nodeClass() & NodeClasses::Types)) // it would override
                m_mapCopies.insert(declaration, follower);
        }
        qsizetype next = 0;
        qsizetype complete = declarations.size();
        while (next < m_lstGoing.size()) { // it grows on the way
            ZuVideNode *leader = m_lstGoing.at(next++);
            for (const QPointer<ZuVideNode> &node : leader->overridesNodes())
                m_mapOverridden.insert(node, stayingDeclaration(node));
            for (const QPointer<ZuVideNode> &node : leader->similarNodes())
                releaseCopy(node, leader);
            for (ZuVideNode *node : m_mapCopies.values(leader)) // they had moved to this one
                releaseCopy(node, leader);
            if (next == m_lstGoing.size() && next > complete)
                complete = letGoWithChildren(); // copies may hold something together
        }
        m_lstGoing.remove(0, declarations.size());
    }

    [[nodiscard]] const QList<ZuVideNode *> &copiesThatGo() const { return m_lstGoing; }

    void linkOthers() const
    {
        for (auto it = m_mapOverridden.cbegin(); it != m_mapOverridden.cend(); ++it) {
            if (m_setGoing.contains(it.key()))
                it.key()->setOverridedNode(it.value());
            else
                AdditionalReferences::followOther(it.key(), it.value());
        }
        for (auto it = m_mapCopies.cbegin(); it != m_mapCopies.cend(); ++it) {
            if (!m_setGoing.contains(it.value()) && !m_setGoing.contains(it.key()))
                AdditionalReferences::followOther(it.value(), it.key());
        }
        for (auto it = m_mapWaiting.cbegin(); it != m_mapWaiting.cend(); ++it) {
            if (!m_setGoing.contains(it.key()))
                AwaitedReferences::add(it.key()->nodeId(), it.value(),
                                       AwaitedReference::LinkType::InstanceDeclaration);
        }
    }

private:
    void releaseCopy(ZuVideNode *node, const ZuVideNode *leader)
    {
        if (m_setGoing.contains(node))
            return;
        ZuVideNode *declaration = stayingDeclaration(node);
        if (!declaration && m_places.waitsForMove(leader)
            && !m_setGoing.contains(leader->instanceDeclarationNode()))
            declaration = leader->instanceDeclarationNode(); // the node has to go there, too
        // An override keeps what it has from a whole that it repeats and that goes, but not what
        // that loses, nor what its own type has.
        const ZuVideNode *whole = leader->modelParent();
        const bool belongsToOverride = m_setGoing.contains(whole)
            && !(whole->nodeClass() & NodeClasses::Types)
            && DeclarationLinks::belongsToOverride(node);
        const UaNodeId missing = declaration ? UaNodeId() : missingLeader(leader);
        if (!missing.isNull())
            m_mapWaiting.insert(node, missing);
        if (declaration || belongsToOverride || !missing.isNull()) {
            m_mapCopies.insert(declaration, node);
            return;
        }
        letGo(node);
        for (const QPointer<ZuVideNode> &child : node->modelChildrenAll())
            letGo(child);
    }

    /// Returns how many go then.
    qsizetype letGoWithChildren()
    {
        for (ZuVideNode *node : NodeDeletion::withChildren(m_lstGoing))
            letGo(node);
        return m_lstGoing.size();
    }

    void letGo(ZuVideNode *node)
    {
        if (m_setGoing.contains(node))
            return;
        m_setGoing.insert(node);
        m_lstGoing.append(node);
    }

    [[nodiscard]] ZuVideNode *stayingDeclaration(const ZuVideNode *node)
    {
        const QList<ZuVideNode *> declarations = m_places.placeOf(node).declarations();
        const auto staying = std::ranges::find_if(
            declarations, [this](const ZuVideNode *other) { return !m_setGoing.contains(other); });
        return staying == declarations.end() ? nullptr : *staying;
    }

    DeclaredPlaces m_places;
    QList<ZuVideNode *> m_lstGoing;
    QSet<const ZuVideNode *> m_setGoing;
    QHash<ZuVideNode *, ZuVideNode *> m_mapOverridden; ///< by what overrides it
    QMultiHash<ZuVideNode *, ZuVideNode *> m_mapCopies; ///< by what they follow then
    QHash<const ZuVideNode *, UaNodeId> m_mapWaiting; ///< for a declaration that is missing
};

/// Whether one of the types is the other one or its subtype. The other is null for a node outside
/// types.
bool haveCommonInstances(const ZuVideNode *type, const ZuVideNode *other)
{
    return other
        && (ZuVideNode::isTypeOrSubtype(type->nodeId(), other->nodeId())
            || ZuVideNode::isTypeOrSubtype(other->nodeId(), type->nodeId()));
}

/// Whether a type has something else for the copy where it stands when its declaration moves.
bool keepsPlace(const ZuVideNode *copy, const ZuVideNode *declaration, DeclaredPlaces &places)
{
    return std::ranges::any_of(
        places.placeOf(copy).declarations(), [declaration](const ZuVideNode *other) {
            return other != declaration && !leadersOf(other).contains(declaration);
        });
}

/// Whether a part in which nobody entered anything is there only because one that comes back had
/// left, and not for a subtype of the type to which that belongs.
bool givesWay(ZuVideNode *part, const ZuVideNode *type)
{
    return !EnteredWork::isIn(part)
        && std::ranges::none_of(leadersOf(part), [type](ZuVideNode *leader) {
               const ZuVideNode *other = Instantiator::findType(leader);
               return other && other != type
                   && ZuVideNode::isTypeOrSubtype(other->nodeId(), type->nodeId());
           });
}

} // namespace

bool DeclarationLinks::belongsToOverride(const ZuVideNode *node)
{
    while (node && !node->overridedNode())
        node = node->modelParent();
    return node;
}

QList<ZuVideNode *> DeclarationLinks::linkFollowers(ZuVideNode *declaration)
{
    Followers followers;
    const QList<ZuVideNode *> found = followers.findUnlinked(declaration);
    for (const auto &[follower, nearest] : followers.missingLinks()) {
        if (follower->modelParent()->nodeClass() & NodeClasses::Types)
            follower->setOverridedNode(nearest);
        else
            follower->setInstanceDeclarationNode(nearest);
    }
    return found;
}

ZuVideNode *DeclarationLinks::inheritedInPlaceOf(const ZuVideNode *declaration,
                                                 DeclaredPlaces &places)
{
    const ZuVideNode *parent = declaration->modelParent();
    const DeclaredPlace::Part *part = parent && (parent->nodeClass() & NodeClasses::Types)
        ? places.placeOf(parent).partFor(declaration)
        : nullptr;
    return part ? part->declaration.data() : nullptr;
}

QList<ZuVideNode *> DeclarationLinks::renewOverrides(const ZuVideNode *type,
                                                     const QList<UaQualifiedName> &names)
{
    DeclaredPlaces places;
    QList<ZuVideNode *> changed;
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(type->nodeId(), true)) {
        const ZuVideNode *subtype = ZuVideNode::findNode(id);
        if (!subtype)
            continue;
        for (const QPointer<ZuVideNode> &declaration : subtype->modelChildren()) {
            if ((names.isEmpty() || names.contains(declaration->browseName()))
                && linkToInherited(declaration, places))
                changed.append(declaration);
        }
    }
    return changed;
}

bool DeclarationLinks::renewOverride(ZuVideNode *declaration)
{
    DeclaredPlaces places;
    return linkToInherited(declaration, places);
}

QList<ZuVideNode *> DeclarationLinks::linkMovedNode(ZuVideNode *node)
{
    DeclaredPlaces places;
    return linkToPlaces(node, places, Placeless::FollowNothing);
}

QList<ZuVideNode *> DeclarationLinks::linkCopiesLeftBehind(const ZuVideNode *declaration)
{
    DeclaredPlaces places;
    QList<ZuVideNode *> linked;
    for (const QPointer<ZuVideNode> &copy : declaration->similarNodes())
        linked += linkToPlaces(copy, places, Placeless::KeepLink);
    return linked;
}

QList<ZuVideNode *> DeclarationLinks::overridesLeftBehind(const ZuVideNode *declaration)
{
    DeclaredPlaces places;
    QList<ZuVideNode *> left;
    for (const QPointer<ZuVideNode> &overriding : declaration->overridesNodes()) {
        if (inheritedInPlaceOf(overriding, places) != declaration)
            left += withModelChildren(overriding);
    }
    return left;
}

bool DeclarationLinks::holdsPartsOf(const ZuVideNode *holder, const ZuVideNode *type)
{
    return ZuVideNode::isTypeOrSubtype(holder->typeDefinitionId(), type->nodeId())
        || (holder != type && ZuVideNode::isTypeOrSubtype(holder->nodeId(), type->nodeId()));
}

QList<DeclarationLinks::Move> DeclarationLinks::copiesThatMove(const ZuVideNode *declaration,
                                                               const ZuVideNode *formerParent,
                                                               ZuVideNode *parent)
{
    // The way from the former parent up to what holds both, and down to the new one. Instances hold
    // what their type and its supertypes declare.
    const ZuVideNode *type = Instantiator::findType(parent);
    const auto holdsParent
        = [parent](const ZuVideNode *node) { return node == parent || node->isParentOf(parent); };
    int levelsUp = 0;
    const ZuVideNode *common = formerParent;
    for (; common && !holdsParent(common) && !haveCommonInstances(common, type);
         common = common->modelParent())
        ++levelsUp;
    if (!common)
        return {};
    const bool isOtherType = !holdsParent(common);
    if (isOtherType)
        common = type;
    QList<UaQualifiedName> wayDown;
    for (const ZuVideNode *node = parent; node != common; node = node->modelParent()) {
        if (Placeholders::isRule(node->modellingRule()))
            return {};
        wayDown.prepend(node->browseName());
    }

    DeclaredPlaces places;
    QList<Move> moves;
    QSet<const ZuVideNode *> moving{ declaration };
    for (ZuVideNode *copy : copiesOf(declaration)) {
        if (isOtherType && !moving.contains(copy->instanceDeclarationNode()))
            continue; // it has its values from a copy that stays
        ZuVideNode *top = isInEditableModel(copy) ? copy->modelParent() : nullptr;
        for (int level = 0; top && level < levelsUp; ++level)
            top = top->modelParent();
        if (top && isOtherType
            && (!holdsPartsOf(top, type) || keepsPlace(copy, declaration, places)))
            continue; // what moves to a subtype leaves the other instances
        ZuVideNode *newParent = top ? Instantiator::nodeWithPath(top, wayDown) : nullptr;
        if (!newParent || newParent == copy->modelParent())
            continue; // both types may have that place
        ZuVideNode *present = forwardTarget(newParent, BaseNodeId::Aggregates, copy->browseName());
        if (!present || givesWay(present, type)) {
            moves.append(Move{ copy, newParent, present });
            moving.insert(copy);
        }
    }
    return moves;
}

QList<ZuVideNode *> DeclarationLinks::copiesThatGo(const QList<ZuVideNode *> &declarations)
{
    Followers followers;
    for (ZuVideNode *declaration : declarations)
        (void)followers.findUnlinked(declaration);
    return Release(declarations, followers.missingLinks()).copiesThatGo();
}

QList<ZuVideNode *> DeclarationLinks::releaseFollowers(const QList<ZuVideNode *> &declarations)
{
    for (ZuVideNode *declaration : declarations) {
        linkFollowers(declaration);
        AdditionalReferences::releaseOverride(declaration);
    }
    const Release release(declarations);
    release.linkOthers();
    return release.copiesThatGo();
}
