/*
 * Carries a change of a type or declaration on to the nodes made from it, but leaves what was
 * entered in these. Before the edit, the remembering methods store in one state per node what its
 * declarations gave it and which attributes differ by the user's hand. After the edit that is
 * compared with what the declarations give now: following() merges the two, write() applies the
 * result, and handOn() takes the node's own change to its direct followers, which may go on in
 * turn. Remembering therefore has to come first, and finish() last, as it updates the references
 * and writes the log.
 */
#include "attributefollowing.h"

#include "core/samevalue.h"
#include "core/trace.h"
#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodechanges.h"
#include "nodes/placeholders.h"
#include "nodes/shownpath.h"
#include "nodes/supertypes.h"
#include "services/edits/enteredwork.h"
#include "services/edits/historyconfiguration.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/followers.h"
#include "services/instances/holdingreference.h"
#include "services/instances/inheritedrecord.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/editablemodel.h"
#include "services/values/attributechanges.h"
#include "services/values/valuefit.h"
#include "services/values/variableshape.h"

#include <algorithm>
#include <limits>

using namespace Qt::StringLiterals;

namespace {

/// A bit that stands for the node's own history configuration is no part of what it follows.
quint8 followLevel(const ZuVideNode *node, quint8 own, quint8 before, quint8 now)
{
    // The bit is masked out of both sides before they are compared, and put back afterwards. If
    // historyRead is 4, a configured node with 5 whose declaration goes from 1 to 3 compares 1
    // with 1 and gets 3 | 4 = 7. With any other difference the node's level stays as it is.
    const quint8 configured
        = HistoryConfiguration::isConfigured(node) ? HistoryConfiguration::historyRead : 0;
    return (own & ~configured) == (before & ~configured) ? now | (own & configured) : own;
}

/// What its declaration became is a placeholder, but the node's own rule makes it none.
void keepNameWithoutBrackets(ZuVideNode *node)
{
    const UaQualifiedName name = node->browseName();
    const QString text = Placeholders::withoutBrackets(name.name());
    if (Placeholders::isRule(node->modellingRule()) || text == name.name())
        return;
    node->setBrowseName({ text, name.namespaceIndex() });
    // The DisplayName is compared with the old BrowseName, of which a copy was taken above. One
    // that reads differently is kept.
    if (node->displayName().text() == name.name())
        node->setDisplayName({ text, node->displayName().locale() });
    if (node->overridedNode())
        DeclarationLinks::renewOverride(node);
}

/// Whether the node had its DisplayName only from the declaration, before that got another one in
/// its file.
bool followOutdatedName(ZuVideNode *node, const ZuVideNode *declaration)
{
    const NodeMemory::Attributes known
        = NodeMemory::attributesOf(node, FollowedAttributes::of(node));
    if (!(known.inherited & Attribute::DisplayName)
        || node->displayName() == declaration->displayName()
        || Placeholders::isRule(declaration->modellingRule())) // then the name is the user's
        return false;
    node->setDisplayName(declaration->displayName());
    return true;
}

/// What the type itself has, with the node below it or as the node.
const ZuVideNode *topmostIn(const ZuVideNode *type, const ZuVideNode *node)
{
    // The node has to stand below the type, since nothing else ends the loop. If the type holds A,
    // and A holds B, the result for B is A.
    while (node->modelParent() != type)
        node = node->modelParent();
    return node;
}

/// Whether the node keeps its own type or DataType beside an abstract one that its declarations
/// have now: nobody could enter a value there.
bool staysConcrete(const ZuVideNode *node, const UaNodeId &own, const UaNodeId &now)
{
    const ZuVideNode *type = ZuVideNode::findNode(now);
    const ZuVideNode *ownType = ZuVideNode::findNode(own);
    return type && type->isAbstract() && ownType && !ownType->isAbstract() && typeFits(own, now)
        && !standsInType(node);
}

/// Whether somebody gave a node a type or shape since then that the declaration does not allow.
bool gotOtherType(const FollowedAttributes &now, const FollowedAttributes &before,
                  const FollowedAttributes &declared)
{
    // Both tests need a change since then. A type or shape that did not fit even at that time, and
    // is still the same, does not count.
    const ValueShape shape = ValueShape::of(now);
    return (now.typeDefinition != before.typeDefinition
            && !typeFits(now.typeDefinition, declared.typeDefinition))
        || (shape != ValueShape::of(before) && !shape.fits(ValueShape::of(declared)));
}

/// The type definition and the shape depend on each other.
void followShape(const ZuVideNode *node, FollowedAttributes &own, const FollowedAttributes &before,
                 const FollowedAttributes &now, AttributeMask entered)
{
    // The node's type definition has been settled by following() before this, and the shape is
    // checked against that one. Rank and dimensions count as one: if either was entered, both come
    // from the narrowed shape.
    const ValueShape present = ValueShape::of(own);
    const ValueShape wanted = ValueShape::of(now);
    if (wanted == ValueShape::of(before))
        return;
    const ValueShape narrowed = present.within(wanted);
    ValueShape shape = narrowed;
    if (!(entered & Attribute::DataType) && !staysConcrete(node, own.dataTypeId, now.dataTypeId))
        shape.dataType = wanted.dataType;
    if (!(entered & (Attribute::ValueRank | Attribute::ArrayDimensions))) {
        shape.valueRank = wanted.valueRank;
        shape.arrayDimensions = wanted.arrayDimensions;
    }
    // The choices run from the most to the least change: the wanted shape, the node's own shape
    // narrowed to it, the wanted shape together with the declared type definition, and at last the
    // present shape. The third one needs that type to be loaded.
    if (forbidsChange(own.typeDefinition, present, shape)) {
        if (!forbidsChange(own.typeDefinition, present, narrowed))
            shape = narrowed;
        else if (ZuVideNode::findNode(now.typeDefinition)
                 && !forbidsChange(now.typeDefinition, present, shape))
            own.typeDefinition = now.typeDefinition;
        else
            shape = present;
    }
    own.setShape(shape);
}

/// With the shape that the variable has then.
void followValue(FollowedAttributes &becomes, const FollowedAttributes &own,
                 const FollowedAttributes &now, AttributeMask entered)
{
    // A null value of the declaration counts as fitting, so it empties a value that was not
    // entered.
    const ValueShape shape = ValueShape::of(becomes);
    const bool isNewValueFit
        = now.value.isNull() || valueFits(now.value, shape.dataType, shape.valueRank);
    if (isNewValueFit && !(entered & Attribute::Value)) {
        becomes.value = now.value;
        return;
    }
    if (shape.valueRank == own.valueRank && ValueShape::of(own).isLengthOf(own.value))
        becomes.arrayDimensions = own.arrayDimensions;
    if (shape == ValueShape::of(own) || own.value.isNull())
        return;
    // An entered value, or one that the declared value cannot replace, is converted to the new
    // type and rank. If nothing comes of that, the declared value steps in where it fits;
    // otherwise the variable is left without a value.
    becomes.value = carriedValue(own.value, own.dataTypeId, shape.dataType, shape.valueRank);
    if (becomes.value.isNull() && isNewValueFit)
        becomes.value = now.value;
}

} // namespace

// --- What follows ---

AttributeMask AttributeFollowing::enteredIn(const ZuVideNode *node, const FollowedAttributes &own,
                                            const FollowedAttributes &declared)
{
    // A difference counts as entered unless the memory has it as inherited, and what the memory
    // has as entered counts even without a difference. If DisplayName and Value differ,
    // DisplayName is inherited and Description is entered, the result is Value and Description.
    const NodeMemory::Attributes known = NodeMemory::attributesOf(node, own);
    return (own.differencesTo(declared) & ~known.inherited) | known.entered;
}

// Computes the result and writes nothing. It starts from the node's own attributes, so whatever no
// branch touches stays. The order matters for variables: the type definition limits the shape, and
// the shape decides which value fits.
FollowedAttributes AttributeFollowing::following(const ZuVideNode *node,
                                                 const FollowedAttributes &own,
                                                 const FollowedAttributes &before,
                                                 const FollowedAttributes &now,
                                                 AttributeMask entered)
{
    FollowedAttributes becomes = own;
    becomes.take(AttributeInfo::followed(AttributeInfo::Plainly) & ~entered, now);
    if (!(entered & Attribute::ReferenceType) && !now.referenceType.isNull())
        becomes.referenceType = now.referenceType;
    if (!(entered & Attribute::ModellingRule) && now.modellingRule != before.modellingRule
        && standsInType(node))
        becomes.modellingRule = now.modellingRule;
    // An entered type definition gives way as well when it does not fit the declared one any more.
    // While the new type is not loaded, or the node still waits for its own, nothing is replaced.
    const bool isTypeLoaded = ZuVideNode::findNode(now.typeDefinition);
    if (isTypeLoaded && !AwaitedReferences::lacksTypeDefinition(node)
        && now.typeDefinition != before.typeDefinition
        && (!(entered & Attribute::TypeDefinition)
            || !typeFits(own.typeDefinition, now.typeDefinition))
        && !staysConcrete(node, own.typeDefinition, now.typeDefinition))
        becomes.typeDefinition = now.typeDefinition;
    if (node->nodeClass() != ZuVideNode::Variable)
        return becomes;
    followShape(node, becomes, before, now, entered);
    followValue(becomes, own, now, entered);
    // An entered level that equals the former declared one stays untouched. One that differs from
    // it is still passed on, because the difference may be nothing but the history bit, and
    // followLevel() keeps it if there is more.
    if (!(entered & Attribute::AccessLevel) || own.accessLevel != before.accessLevel)
        becomes.accessLevel
            = followLevel(node, own.accessLevel, before.accessLevel, now.accessLevel);
    if (!(entered & Attribute::UserAccessLevel) || own.userAccessLevel != before.userAccessLevel)
        becomes.userAccessLevel
            = followLevel(node, own.userAccessLevel, before.userAccessLevel, now.userAccessLevel);
    return becomes;
}

// The nodes whose shape the variable type limits: its direct subtypes, and the sources of the
// HasTypeDefinition references that lead to it. Deeper subtypes are reached when followBound()
// hands a change on.
QList<ZuVideNode *> AttributeFollowing::boundNodes(const ZuVideNode *variableType)
{
    QList<ZuVideNode *> users = forwardTargets(variableType, BaseNodeId::HasSubtype);
    for (const QPointer<UaReference> &reference : variableType->references()) {
        if (reference->referenceType() == BaseNodeId::HasTypeDefinition && reference->source()
            && reference->source() != variableType)
            users.append(reference->source());
    }
    return users;
}

// --- Before the edit ---

void AttributeFollowing::rememberParts(const ZuVideNode *node)
{
    // The parts of the node come first, then those of everything that follows it. The empty list
    // of names lets all parts through.
    const QList<ZuVideNode *> followers = Followers().of(node);
    m_places.clear();
    rememberParts(node, m_places.placeOf(node), {});
    for (const ZuVideNode *follower : followers) {
        if (!follower->modelChildren().isEmpty()) // there may be thousands
            rememberParts(follower, m_places.placeOf(follower), {});
    }
}

// Notes just that these copies had a place. They are not marked as remembered here, so handOn()
// can still reach them one by one.
void AttributeFollowing::rememberPlacesOfCopies(const ZuVideNode *declaration)
{
    m_places.clear();
    for (const ZuVideNode *copy : Followers().of(declaration)) {
        if (m_places.hasPlace(copy))
            stateOf(copy).hadPlace = true;
    }
}

void AttributeFollowing::rememberInstances(ZuVideNode *type)
{
    m_places.clear();
    rememberInstancesOf(type, {});
}

// For names that are about to be added, removed or renamed below the holder. A name for which the
// declarations have no part there is dropped, and if none is left there is nothing to remember.
void AttributeFollowing::rememberPlaces(ZuVideNode *holder, const QList<UaQualifiedName> &names)
{
    ZuVideNode *type = holder ? Instantiator::findType(holder) : nullptr;
    if (!type)
        return;
    m_places.clear();
    const DeclaredPlace &place = m_places.placeOf(holder);
    QList<UaQualifiedName> others = names;
    others.removeIf([&place](const UaQualifiedName &name) { return !place.part(name); });
    if (others.isEmpty())
        return;
    // The names are compared directly below the type and its instances, so for a deeper holder the
    // name of the branch is passed. With A below the type and the holder B below A, that is A, and
    // everything under A is remembered.
    rememberInstancesOf(type,
                        holder == type ? others : QList{ topmostIn(type, holder)->browseName() });
}

void AttributeFollowing::rememberInstancesOf(ZuVideNode *type, const QList<UaQualifiedName> &names)
{
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(type->nodeId(), true)) {
        if (const ZuVideNode *subtype = ZuVideNode::findNode(id))
            rememberParts(subtype, m_places.placeOf(subtype), names);
    }
    for (const ZuVideNode *instance : Instantiator::findInstances(type))
        rememberParts(instance, m_places.placeOf(instance), names);
}

// For nodes that are to follow the declaration beside what they follow already. Those that have it
// among their leaders are passed over.
void AttributeFollowing::rememberBeside(const ZuVideNode *declaration,
                                        const QList<ZuVideNode *> &nodes)
{
    if (nodes.isEmpty())
        return;
    m_places.clear();
    for (ZuVideNode *node : nodes) {
        const DeclaredPlace::Part *part = leadersOf(node).contains(declaration)
            ? nullptr
            : m_places.placeOf(node->modelParent()).partFor(node);
        if (part)
            remember(node, *part);
    }
}

void AttributeFollowing::rememberParts(const ZuVideNode *node, const DeclaredPlace &place,
                                       const QList<UaQualifiedName> &names)
{
    if (place.parts().isEmpty())
        return;
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        const DeclaredPlace::Part *part = place.partFor(child);
        if (!part || !isInEditableModel(child))
            continue;
        if (!names.isEmpty() && !names.contains(child->browseName())
            && !names.contains(part->declaration->browseName())) // it may fill a placeholder
            continue;
        // What is remembered ends the descent, as its parts were visited with it. An outdated node
        // is passed through: remember() leaves its state as it is, but its parts may not have been
        // seen yet.
        if (const State &state = stateOf(child); state.isRemembered && !state.isOutdated)
            continue;
        remember(child, *part);
        // The names limit the first level alone; below a matching child all parts are taken.
        rememberParts(child, m_places.placeOfChild(place, child), {});
    }
}

void AttributeFollowing::remember(ZuVideNode *node, const DeclaredPlace::Part &part)
{
    State &state = stateOf(node);
    // The first call counts. A later one, perhaps when the edit has begun, must not replace what
    // the declarations gave before it.
    if (std::exchange(state.isRemembered, true))
        return;
    state.wasUnfit = part.takesFrom(node);
    state.hadPlace = !m_places.waitsForMove(part.declaration);
    state.given = m_places.given(part);
    state.entered = enteredIn(node, FollowedAttributes::of(node), *state.given);
    m_lstRemembered.append(node);
    m_references.note(node);
}

// For changes that were made to declarations while the nodes made from them were not at hand. Here
// the state before is not known from the declarations, so it is rebuilt from what the nodes
// recorded as inherited. The whole pass comes before the other nodes at the same places are
// remembered, because remember() does not overwrite the state of an outdated one.
void AttributeFollowing::rememberOutdated()
{
    m_bCatchesUp = true;
    m_places.clear();
    QHash<ZuVideNode *, QList<UaQualifiedName>> declarations; // by their types
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        bool isOutdated = node->modelParent() && isInEditableModel(node) && rememberOutdated(node);
        for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
            if (reference->origin() != UaReference::Origin::Declaration)
                continue;
            m_lstOutdatedReferences.append(reference);
            isOutdated = true;
        }
        for (const AwaitedReference &awaited : AwaitedReferences::ofNode(node)) {
            if (InheritedRecord::isInherited(awaited))
                m_lstOutdatedAwaited.append(awaited);
        }
        // A reference alone is enough to make the branch of its source count as outdated. Nodes
        // that are types themselves have no place in a type and are left out.
        ZuVideNode *type = isOutdated ? Instantiator::findType(node) : nullptr;
        if (type && type != node)
            declarations[type].append(topmostIn(type, node)->browseName());
    }
    // What else stands at their places may follow several declarations.
    for (auto it = declarations.cbegin(); it != declarations.cend(); ++it)
        rememberInstancesOf(it.key(), it.value());
}

bool AttributeFollowing::rememberOutdated(ZuVideNode *node)
{
    const FollowedAttributes own = FollowedAttributes::of(node);
    const NodeMemory::Attributes known = NodeMemory::attributesOf(node, own);
    if (!known.inherited || DeclaredPlaces::lacksType(node))
        return false;
    const DeclaredPlace::Part *part = m_places.partOf(node);
    State &state = stateOf(node);
    state.isRemembered = true;
    state.isOutdated = true;
    // The node's own attributes stand for what was given, as the declarations have moved on.
    // follow() takes from them just those that were not entered.
    state.given = std::make_shared<const FollowedAttributes>(own);
    // Without a part to compare with, everything that is not recorded as inherited counts as
    // entered.
    state.entered = part ? enteredIn(node, own, *m_places.given(*part)) : ~known.inherited;
    if (own.modellingRule.isNull())
        *state.entered |= Attribute::ModellingRule; // only inside a type it has one
    m_lstRemembered.append(node);
    if (known.inherited & Attribute::TypeDefinition) // its parts follow from one type to the other
        rememberParts(node, m_places.placeOf(node), {});
    return true;
}

// Takes the node out of the following: without given attributes followRest() passes it over, and
// as a remembered one handOn() does so too. What was not entered is recorded as left, so that a
// later difference from the declaration is not mistaken for the user's work.
void AttributeFollowing::letBe(ZuVideNode *node)
{
    State &state = stateOf(node);
    state.isRemembered = true;
    state.given = nullptr;
    const AttributeMask known
        = NodeMemory::attributesOf(node, FollowedAttributes::of(node)).entered;
    const QList<ZuVideNode *> leaders = leadersOf(node);
    const AttributeMask entered = known
        | state.entered.value_or(leaders.isEmpty() ? AttributeMask()
                                                   : FollowedAttributes::of(node).differencesTo(
                                                       FollowedAttributes::of(leaders.first())));
    NodeMemory::setAttributes(node, known, {}, FollowedAttributes::all() & ~entered);
}

bool AttributeFollowing::wasUnfit(const ZuVideNode *node, const DeclaredPlace::Part &part)
{
    // Once the entered attributes are known, the answer from before the edit holds. Asking the
    // part again could give the answer for the edited declaration.
    const State &state = stateOf(node);
    return state.entered ? state.wasUnfit : part.takesFrom(node);
}

// Asking is enough to create a state, so one that exists says nothing yet: isRemembered and
// entered tell what is known. An entry that belongs to another node starts anew.
AttributeFollowing::State &AttributeFollowing::stateOf(const ZuVideNode *node)
{
    State &state = m_mapStates[node];
    if (state.node != node) {
        state = {};
        state.node = node;
    }
    return state;
}

// --- After it ---

bool AttributeFollowing::holdsUnforeseenWork(ZuVideNode *part)
{
    if (!m_foreseen || m_foreseen->contains(part))
        return false;
    const auto isEntered = [this](const ZuVideNode *node) {
        if (m_foreseen->contains(node))
            return false;
        const std::optional<AttributeMask> known = stateOf(node).entered;
        const ZuVideNode *leader = leadersOf(node).value(0);
        // Without a leader and without a record the node was added by hand, and counts. With a
        // record it had a declaration before, and counts if one of the followed attributes was
        // entered.
        if (!leader)
            return !known || (*known & AttributeInfo::followed()); // the user added it
        const AttributeMask entered = known
            ? *known
            : enteredIn(node, FollowedAttributes::of(node), FollowedAttributes::of(leader));
        return (entered & (AttributeInfo::followed() | Attribute::TypeDefinition))
            || EnteredWork::hasAdditions(node, leader);
    };
    // The children are gathered first, so that the copies of every one of them are looked at, too.
    QList<ZuVideNode *> nodes = NodeDeletion::withChildren({ part });
    nodes += DeclarationLinks::copiesThatGo(nodes);
    return std::ranges::any_of(nodes, isEntered);
}

QList<ZuVideNode *> AttributeFollowing::rememberedOverrides() const
{
    QList<ZuVideNode *> overrides;
    for (ZuVideNode *node : m_lstRemembered) {
        const ZuVideNode *parent = node ? node->modelParent() : nullptr;
        if (parent && (parent->nodeClass() & NodeClasses::Types))
            overrides.append(node);
    }
    // What has fewer leaders comes first, so that an overridden node is handled before the one
    // that overrides it and has one leader more. The node id makes the order the same each time.
    std::ranges::sort(overrides, {}, [](const ZuVideNode *node) {
        return std::pair(leadersOf(node).size(), node->nodeId());
    });
    return overrides;
}

void AttributeFollowing::follow(ZuVideNode *node, const DeclaredPlace::Part &part,
                                DeclaredPlaces &places)
{
    // A copy, because the next line clears the given attributes. That marks the node as done, and
    // followRest() does not take it a second time.
    const State state = stateOf(node);
    stateOf(node).given = nullptr;
    if (!state.given || standsBelowFormerOverride(node, places)
        || (m_bCatchesUp && !places.isComplete(node)))
        return;
    FollowedAttributes now = *places.given(part);
    FollowedAttributes before = *state.given;
    if (state.isOutdated) {
        // The declarations say something else by now. The node still has what it took from them.
        before = now;
        // Both sides now differ in nothing but what the node inherited. If it inherited the value
        // 5 and the declaration has 7 by now, before has 5 and now has 7. For an entered
        // Description both have the declared text, so it causes no change.
        before.take(~*state.entered, *state.given);
        if (followOutdatedName(node, part.declaration))
            m_lstCaughtUp.append(node);
    }
    if (before.modellingRule == BaseNodeId::Mandatory && now.modellingRule == BaseNodeId::Optional
        && holdsEnteredWork(node))
        now.modellingRule = before.modellingRule; // else new instances would lack it
    if (now.isSameAs(before))
        return;
    const FollowedAttributes own = FollowedAttributes::of(node);
    follow(node, before, now);
    if (state.isOutdated && !FollowedAttributes::of(node).isSameAs(own))
        m_lstCaughtUp.append(node);
}

bool AttributeFollowing::holdsEnteredWork(const ZuVideNode *node)
{
    const auto isEntered = [this](const ZuVideNode *part) {
        const State &state = stateOf(part);
        return (state.entered.value_or(AttributeMask()) | state.kept) & AttributeInfo::followed();
    };
    return isEntered(node)
        || std::ranges::any_of(node->modelChildrenAll(), [&](const ZuVideNode *part) {
               return isEntered(part) || !hasLeader(part); // the user added it
           });
}

bool AttributeFollowing::standsBelowFormerOverride(const ZuVideNode *node, DeclaredPlaces &places)
{
    const ZuVideNode *top = node;
    const ZuVideNode *type = node->modelParent();
    // Climbs until the parent is a type, with top one step behind. For B below A below a type it
    // ends with top at A. A direct child of a type gives false, and so does a node with no type
    // above it, where the climb ends at null.
    while (type && !(type->nodeClass() & NodeClasses::Types))
        top = std::exchange(type, type->modelParent());
    return type && top != node && stateOf(top).isRemembered && !places.placeOf(type).partFor(top);
}

// Together with follow() this runs down the followers, each step with the change of the node
// itself rather than that of the first declaration. A branch ends where a node stays the same.
void AttributeFollowing::handOn(ZuVideNode *node, const FollowedAttributes &before)
{
    const FollowedAttributes now = FollowedAttributes::of(node);
    if (now.isSameAs(before))
        return;
    // Comes before the followers are asked for, so that parts which fill the placeholder again can
    // get the change as well.
    if (Placeholders::isRule(now.modellingRule) && !Placeholders::isRule(before.modellingRule))
        fillAgain(node);
    const ValueShape shapeBefore = ValueShape::of(before);
    const ValueShape shapeNow = ValueShape::of(now);
    if (node->nodeClass() == ZuVideNode::VariableType && shapeNow != shapeBefore) {
        for (ZuVideNode *user : boundNodes(node))
            followBound(user, shapeBefore, shapeNow);
    }
    for (const QPointer<ZuVideNode> &follower : directFollowersOf(node)) {
        if (!stateOf(follower).isRemembered) // else it is asked for all its declarations together
            follow(follower, before, now);
    }
}

void AttributeFollowing::follow(ZuVideNode *node, const FollowedAttributes &before,
                                const FollowedAttributes &now)
{
    if (!isInEditableModel(node))
        return;
    const FollowedAttributes own = FollowedAttributes::of(node);
    State &state = stateOf(node);
    // A node that nobody remembered is first met here. Nothing has been written to it yet, so it
    // can still be compared with the former declaration. Later calls use that first result.
    if (!state.entered) {
        state.entered = enteredIn(node, own, before);
        const ValueShape present = ValueShape::of(own);
        const ValueShape fitting
            = present.within(ValueShape::of(before).asBound(before.modellingRule));
        // Tells whether an entered value or type definition was at odds with the declaration
        // before the change already.
        state.wasUnfit = ((*state.entered & Attribute::Value) && losesValue(node, fitting))
            || ((*state.entered & Attribute::TypeDefinition)
                && forbidsChange(own.typeDefinition, present, fitting));
    }
    const AttributeMask entered = *state.entered | state.kept;
    const NodeMemory::Attributes known = NodeMemory::attributesOf(node, own);

    write(node, own, following(node, own, before, now, entered), entered);
    const AttributeMask stillOther = known.inherited || known.left
        ? FollowedAttributes::of(node).differencesTo(now)
        : AttributeMask();
    // If 7 was entered while the declaration had 5, and the declaration becomes 7, the difference
    // is gone and the value would look like a taken one. It is recorded as entered, so that the
    // next change does not overwrite it. Inherited and left attributes stay on record just while
    // they differ from the declaration.
    NodeMemory::setAttributes(node,
                              known.entered | (entered & ~known.left & ~own.differencesTo(now)),
                              known.inherited & stillOther, known.left & stillOther);
    // A rule that became a placeholder affects the names of declarations, one that ceased to be a
    // placeholder affects the parts that filled it.
    if (now.modellingRule != before.modellingRule) {
        const bool isPlaceholder = Placeholders::isRule(now.modellingRule);
        if (Instantiator::isInstanceDeclaration(node) && isPlaceholder)
            keepNameWithoutBrackets(node);
        else if (!Instantiator::isInstanceDeclaration(node) && !isPlaceholder)
            followRule(node, before.modellingRule);
    }
    if (FollowedAttributes::of(node).isSameAs(own))
        return;
    NodeChanges::note(node->nodeId());
    // A value that was merely converted to the new type or rank counts as kept, and is not
    // reported as another one.
    const auto keepsValue = [&] {
        return isSameValue(node->value(), own.value)
            || isSameValue(
                   node->value(),
                   carriedValue(own.value, own.dataTypeId, node->dataTypeId(), node->valueRank()));
    };
    if (!standsInType(node) && !keepsValue())
        m_lstWithNewValues.append(node);
    handOn(node, own);
}

void AttributeFollowing::write(ZuVideNode *node, const FollowedAttributes &own,
                               const FollowedAttributes &becomes, AttributeMask entered)
{
    // The reference that holds the node is replaced rather than changed. Its source has to be read
    // before it is deleted, since the new one starts there.
    UaReference *holder
        = becomes.referenceType == own.referenceType ? nullptr : holdingReference(node);
    if (ZuVideNode *parent = holder ? holder->source() : nullptr) {
        delete holder;
        Instantiator::addReference(parent, node, becomes.referenceType);
    }
    if (becomes.modellingRule != own.modellingRule)
        node->setModellingRule(becomes.modellingRule);
    if (becomes.typeDefinition != own.typeDefinition) {
        // The new type is set before the references of the former are removed, so that what the
        // new one gives as well can be told from what is lost.
        node->setTypeDefinitionId(becomes.typeDefinition);
        leaveType(node, own.typeDefinition);
    }
    AttributeMask changed = becomes.changesSince(own) & AttributeInfo::followed();
    if (const ValueShape shape = ValueShape::of(becomes); shape != ValueShape::of(own)) {
        if (!(entered & Attribute::Value))
            node->setValue({}); // it is not carried over, and no line tells of it
        reshape(node, shape, becomes.value);
        // reshape() has dealt with these three. The value is written in any case, because it may
        // have been emptied just above.
        changed &= ~(Attribute::DataType | Attribute::ValueRank | Attribute::ArrayDimensions);
        changed |= Attribute::Value;
    }
    applyChanges(node, becomes, changed);
}

void AttributeFollowing::followRule(ZuVideNode *part, const UaNodeId &before)
{
    ZuVideNode *declaration = part->instanceDeclarationNode();
    // A part with the name of the declaration goes on as its copy. One with another name could
    // just fill the placeholder, so the link is cut. The pair is recorded first, which lets
    // fillAgain() join them if the rule comes back.
    if (Placeholders::isRule(before) && declaration
        && declaration->browseName() != part->browseName()) {
        NodeMemory::addFilling(declaration, part);
        part->setInstanceDeclarationNode(nullptr);
        DeclarationLinks::linkMovedNode(part); // what it holds follows its own type
    }
}

void AttributeFollowing::fillAgain(ZuVideNode *placeholder)
{
    const FollowedAttributes declared = FollowedAttributes::of(placeholder);
    // The pairs are taken out of the memory. A part stays apart if it has gone, follows something
    // else by now, is locked, or got a type or shape that does not fit.
    for (const auto &[part, asItWas] : NodeMemory::takeFilling(placeholder)) {
        if (!part || hasLeader(part) || !isInEditableModel(part)
            || gotOtherType(FollowedAttributes::of(part), asItWas, declared))
            continue;
        part->setInstanceDeclarationNode(placeholder);
        DeclarationLinks::linkMovedNode(part); // or to nothing, if it is elsewhere by now
    }
}

void AttributeFollowing::leaveType(ZuVideNode *node, const UaNodeId &former)
{
    // The references of a former type are gathered once and used for all nodes that leave it.
    const auto given = m_mapFormerTypes.try_emplace(former, ZuVideNode::findNode(former)).first;
    given->second.removeFrom(node);
    m_lstRetyped.append(node);
}

void AttributeFollowing::followBound(ZuVideNode *node, const ValueShape &before,
                                     const ValueShape &now)
{
    const FollowedAttributes own = FollowedAttributes::of(node);
    const ValueShape shape = ValueShape::of(own);
    // Just what the former shape allowed and the new one does not is narrowed. A variable that was
    // at odds with its type before is left alone.
    if (!shape.fits(before) || shape.fits(now) || !isInEditableModel(node))
        return;
    reshape(node, shape.within(now), {});
    handOn(node, own);
}

void AttributeFollowing::followRest()
{
    QList<ZuVideNode *> rest;
    for (ZuVideNode *node : std::as_const(m_lstRemembered)) {
        if (node && stateOf(node).given && node->modelParent())
            rest.append(node);
    }
    // Nodes in types come first, those with few leaders before those with many, because the later
    // ones take what the earlier ones have become. Instances get the greatest number and come
    // last: with one leader, three leaders and an instance, the keys are 1, 3 and the maximum.
    std::ranges::sort(rest, {}, [](const ZuVideNode *node) {
        return std::pair(standsInType(node) ? leadersOf(node).size()
                                            : std::numeric_limits<qsizetype>::max(),
                         node->nodeId());
    });
    DeclaredPlaces places;
    for (ZuVideNode *node : std::as_const(rest)) {
        if (const DeclaredPlace::Part *part = places.placeOf(node->modelParent()).partFor(node))
            follow(node, *part, places);
        // What was computed for the places may contain this node's former attributes, so it is
        // computed anew for the next one. Instances declare nothing for the others in the list,
        // and leave it valid.
        if (standsInType(node))
            places.clear();
    }
}

void AttributeFollowing::updateReferences()
{
    DeclaredPlaces places;
    QList<std::pair<QPointer<ZuVideNode>, QPointer<UaReference>>> outdated;
    // The lists are emptied as they are read, so a second call does not repeat the work.
    for (const QPointer<UaReference> &reference : std::exchange(m_lstOutdatedReferences, {})) {
        if (!reference || !places.isComplete(reference->source())
            || !places.isComplete(reference->target()))
            continue; // what stays without a declaration stays joined
        m_references.note(reference);
        outdated.append({ reference->source(), reference });
    }
    for (const AwaitedReference &awaited : std::exchange(m_lstOutdatedAwaited, {})) {
        if (awaited.node && places.isComplete(awaited.node))
            AdditionalReferences::removeAwaited(awaited.node, awaited);
    }
    ModifiedNamespaceList models; // the caller marks them
    std::exchange(m_references, {}).update(models);
    // The pointer to a reference that the update removed is null now. Its source was stored beside
    // it, as it could not be asked for afterwards.
    for (const auto &[node, reference] : std::as_const(outdated)) {
        if (!reference)
            m_lstCaughtUp.append(node);
    }
}

/// Those that got it with the edit, for instance because theirs was deleted.
static QList<QPointer<ZuVideNode>> newInstancesOfAbstractTypes()
{
    QList<QPointer<ZuVideNode>> instances;
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(BaseNodeId::BaseObjectType, true)
             + ZuVideNode::allSubTypesOf(BaseNodeId::BaseVariableType, true)) {
        const ZuVideNode *type = ZuVideNode::findNode(id);
        if (!type || !type->isAbstract())
            continue;
        for (const QPointer<UaReference> &reference : type->references()) {
            ZuVideNode *node = reference->source();
            // Nodes inside types may have an abstract type and are left out, as are instances that
            // had theirs before the edit.
            if (reference->referenceType() == BaseNodeId::HasTypeDefinition && node
                && !standsInType(node) && NodeChanges::areNewlyJoined(node->nodeId(), id))
                instances.append(node);
        }
    }
    return instances;
}

/// With the names of the first ones.
static void tell(const QString &what, const QList<QPointer<ZuVideNode>> &nodes)
{
    constexpr qsizetype most = 5;
    QStringList names;
    // At most five paths are written, but the number covers all: seven nodes give five names, an
    // ellipsis and the number 7. The list must hold no null pointers.
    for (const ZuVideNode *node : nodes.first(qMin(most, nodes.size())))
        names.append(shownPath(node));
    if (nodes.size() > most)
        names.append(u"…"_s);
    Trace::writeLine(!nodes.isEmpty(),
                     u"%1: %2 (%3)"_s.arg(what, QString::number(nodes.size()), names.join(u", "_s)),
                     Trace::Info);
}

void AttributeFollowing::finish()
{
    // Comes first because it can add to the nodes that caught up, which are listed next.
    updateReferences();
    QStringList names;
    QSet<const ZuVideNode *> caughtUp;
    for (const QPointer<ZuVideNode> &node : std::exchange(m_lstCaughtUp, {})) {
        if (!node || caughtUp.contains(node))
            continue;
        caughtUp.insert(node);
        names.append(shownPath(node));
    }
    Trace::writeList(u"Nodes that follow what was changed elsewhere"_s, names, Trace::Info);

    QList<QPointer<ZuVideNode>> variables = std::exchange(m_lstWithNewValues, {});
    // Each node is reported once: a variable that is in the list above is left out here, and so is
    // one that was deleted in the meantime.
    variables.removeIf(
        [&caughtUp](const QPointer<ZuVideNode> &node) { return !node || caughtUp.contains(node); });
    tell(u"Variables of instances that follow other declared values"_s, variables);
    tell(u"Instances that have an abstract type now"_s, newInstancesOfAbstractTypes());
}
