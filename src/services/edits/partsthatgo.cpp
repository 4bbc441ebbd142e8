/*
 * Works out which nodes a planned edit would take away and which entered values would be lost,
 * while the nodes themselves stay as they are. The assume steps write the planned state into
 * m_places, beside m_presentPlaces for the present one, and note in m_lstTouched the nodes whose
 * children have to be judged again. They have to come before find(), which visits the noted nodes,
 * compares each child's planned place with its present one, and returns what goes. Values that no
 * longer fit collect in m_lstEmptied, partly during the assume steps and partly during find().
 */
#include "partsthatgo.h"

#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/supertypes.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/attributefollowing.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/editablemodel.h"
#include "services/values/valuefit.h"

#include <algorithm>
#include <limits>

// Followers that merely took over the former type get the new one. One with a type of its own
// keeps it as long as that fits the new type, but is still noted, as the parts declared for it may
// change. The same type, or one that cannot be found, changes nothing.
void PartsThatGo::assumeRetyped(ZuVideNode *declaration, const UaNodeId &typeId)
{
    const UaNodeId former = declaration->typeDefinitionId();
    if (typeId == former || !ZuVideNode::findNode(typeId))
        return;
    // visitPart() then takes the type from m_places for this node instead of working it out from
    // its holder.
    m_setRetyped.insert(declaration);
    m_followers.findUnlinked(declaration);
    for (ZuVideNode *node : QList{ declaration } + m_followers.of(declaration)) {
        const FollowedAttributes own = FollowedAttributes::of(node);
        // A type counts as chosen when it differs from the former one, or when it is the same but
        // was entered at the node itself.
        const bool isChosen = own.typeDefinition != former
            || (NodeMemory::attributesOf(node, own).entered & Attribute::TypeDefinition);
        if (!isChosen || node == declaration || !typeFits(own.typeDefinition, typeId))
            m_places.assumeType(node, typeId);
        m_lstTouched.append(node);
    }
}

// Only the shape decides whether there is anything to do: with an equal shape this returns even if
// typeId is another one, which is left to assumeRetyped().
void PartsThatGo::assumeReshaped(ZuVideNode *node, const UaNodeId &typeId, const ValueShape &shape)
{
    const FollowedAttributes before = FollowedAttributes::of(node);
    if (shape == ValueShape::of(before))
        return;
    FollowedAttributes now = before;
    now.typeDefinition = typeId;
    now.setShape(shape);
    m_places.assume(node, now);
    if (forbidsChange(typeId, ValueShape::of(before), shape))
        touchInstances(node); // they keep their shape until they have to fit the declaration
    for (const ZuVideNode *other : m_followers.findUnlinked(node))
        m_lstTouched.append(other->modelParent()); // some follow a nearer one beside it
    reshapeFollowers(node, before, now);
}

// Passes a change of shape on, and calls itself again through becomes() for whatever changes with
// it. The followers are compared with the state before the change, as only that tells what they
// entered from what they took over.
void PartsThatGo::reshapeFollowers(const ZuVideNode *node, const FollowedAttributes &before,
                                   const FollowedAttributes &now)
{
    if (node->nodeClass() == ZuVideNode::VariableType) {
        for (ZuVideNode *bound : AttributeFollowing::boundNodes(node)) {
            FollowedAttributes narrowed = FollowedAttributes::of(bound);
            const ValueShape own = ValueShape::of(narrowed);
            // Narrows just the nodes that the change makes unfit. One that did not fit before is
            // left alone, and one that still fits needs nothing.
            if (!own.fits(ValueShape::of(before)) || own.fits(ValueShape::of(now)))
                continue;
            narrowed.setShape(own.within(ValueShape::of(now)));
            becomes(bound, narrowed, true);
        }
    }
    for (ZuVideNode *follower : m_followers.directOf(node)) {
        const FollowedAttributes own = FollowedAttributes::of(follower);
        const AttributeMask entered = AttributeFollowing::enteredIn(follower, own, before);
        becomes(follower, AttributeFollowing::following(follower, own, before, now, entered),
                entered & Attribute::Value);
    }
}

void PartsThatGo::becomes(ZuVideNode *follower, const FollowedAttributes &attributes,
                          bool isValueEntered)
{
    const FollowedAttributes own = FollowedAttributes::of(follower);
    const ValueShape shape = ValueShape::of(attributes);
    if (shape == ValueShape::of(own) || !isInEditableModel(follower)
        || m_setReshaped.contains(follower)) // files may hold circles
        return;
    // Marked before the recursion below, so that a circle ends here at the second meeting.
    // visitPart() reads the same set, to not list the emptied value twice.
    m_setReshaped.insert(follower);
    if (standsInType(follower)) // what has its type as a narrower one follows it, too
        m_places.assume(follower, attributes);
    if (attributes.typeDefinition != own.typeDefinition) {
        m_places.assumeType(follower, attributes.typeDefinition);
        m_lstTouched.append(follower);
    }
    if (isValueEntered && losesValue(follower, shape))
        m_lstEmptied.append(follower);
    reshapeFollowers(follower, own, attributes);
}

// For a new declaration at a holder where one of that name is inherited already. Children that
// filled the inherited part follow the new one from then on. If the holder has no such part yet,
// no child can change its declaration, and nothing is done.
void PartsThatGo::assumeDeclared(ZuVideNode *holder, const FollowedAttributes &attributes)
{
    const UaQualifiedName name = attributes.browseName;
    if (!m_presentPlaces.placeOf(holder).part(name))
        return;
    QList<ZuVideNode *> instances = Instantiator::findInstances(holder);
    // Below a type its instances are concerned; for a part of a type, the nodes that follow that
    // part.
    if (!(holder->nodeClass() & NodeClasses::Types)) {
        m_followers.findUnlinked(holder);
        instances = m_followers.of(holder);
    }
    for (const ZuVideNode *instance : instances) {
        const DeclaredPlace &place = m_presentPlaces.placeOf(instance);
        const DeclaredPlace::Part *part = place.part(name);
        for (const QPointer<ZuVideNode> &child : instance->modelChildren()) {
            if (!part || place.partFor(child) != part || !isInEditableModel(child))
                continue;
            const FollowedAttributes &before = *m_presentPlaces.given(*part);
            FollowedAttributes now = before;
            if (!typeFits(before.typeDefinition, attributes.typeDefinition)) // else it stays
                now.typeDefinition = attributes.typeDefinition;
            now.setShape(ValueShape::of(attributes));
            const FollowedAttributes own = FollowedAttributes::of(child);
            const AttributeMask entered = AttributeFollowing::enteredIn(child, own, before);
            now = AttributeFollowing::following(child, own, before, now, entered);
            becomes(child, now, entered & Attribute::Value);
            // becomes() returns early when the shape stays the same, so a change of the type alone
            // has to be noted here.
            if (now.typeDefinition != own.typeDefinition) { // its parts may get others, too
                m_places.assumeType(child, now.typeDefinition);
                m_lstTouched.append(child);
            }
        }
    }
}

void PartsThatGo::assumeMoved(ZuVideNode *node, ZuVideNode *parent)
{
    if (node->nodeClass() & NodeClasses::Types) {
        touchInstances(node);
        // What it and its subtypes override may follow other declarations then.
        for (const UaNodeId &id : ZuVideNode::allSubTypesOf(node->nodeId(), true)) {
            if (ZuVideNode *type = ZuVideNode::findNode(id))
                m_lstTouched.append(type);
        }
    } else {
        touchInstances(node->modelParent());
        for (const auto &[copy, newParent, givesWay] :
             DeclarationLinks::copiesThatMove(node, node->modelParent(), parent)) {
            // visit() walks the real children, where the copy still hangs below its former holder.
            // Without this entry it could be judged by that place and listed as going.
            m_setStaying.insert(copy);
            if (standsInType(copy))
                m_places.assumeParent(copy, newParent);
        }
    }
    m_places.assumeParent(node, parent);
}

// The node is made anew, so it is not listed as going, but its value is. What would be deleted
// with it goes, as do its followers. Skipping the first entry relies on the plan naming the node
// itself first.
void PartsThatGo::assumeReplaced(ZuVideNode *node)
{
    m_followers.findUnlinked(node);
    m_lstEmptied.append(node);
    for (ZuVideNode *other : DeletionPlan(node).nodes().sliced(1))
        add(other);
    for (ZuVideNode *follower : m_followers.of(node)) // overrides, too
        add(follower);
}

// Takes the node out of its place without listing it as going; assumeDeleted() does that in
// addition. Its copies are listed here.
void PartsThatGo::assumeRemoved(ZuVideNode *node)
{
    m_setTakenOut.insert(node);
    for (ZuVideNode *copy : DeclarationLinks::copiesThatGo(NodeDeletion::withChildren({ node })))
        add(copy);
    if (!m_presentPlaces.placeOf(node).nearest())
        return;
    touchInstances(node); // they follow what is declared there beside it
    QList<QPointer<ZuVideNode>> overriding = node->overridesNodes();
    // The list grows while it is walked, to reach overrides of overrides. Hence the index:
    // appending may move the elements, which would invalidate iterators.
    for (qsizetype i = 0; i < overriding.size(); ++i) { // and so does what overrides it
        m_lstTouched.append(overriding.at(i)->modelParent());
        overriding += overriding.at(i)->overridesNodes();
    }
    m_places.assumeParent(node, nullptr);
}

void PartsThatGo::assumeDeleted(ZuVideNode *node)
{
    add(node);
    assumeRemoved(node);
}

void PartsThatGo::assumeTypeRemoved(ZuVideNode *type)
{
    const ZuVideNode *superType = type->superType();
    if (!superType)
        return;
    // Each of them counts as the supertype of the removed type, not as its own supertype, since
    // that goes as well. With A above B above C, removing B makes both B and C count as A.
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(type->nodeId(), true))
        m_places.assumeGone(id, superType->nodeId());
    m_lstTouched += Instantiator::findInstances(type);
}

// Notes nothing when the node belongs to no type.
void PartsThatGo::touchInstances(ZuVideNode *node)
{
    if (ZuVideNode *type = Instantiator::findType(node))
        m_lstTouched += Instantiator::findInstancesAndOverrides(type);
}

void PartsThatGo::assumeFitted(const QList<ZuVideNode *> &instances)
{
    // From here on visitPart() lets no child keep a shape that does not fit, as staysUnfit can no
    // longer become true.
    m_bAppliesTypes = true;
    QSet<const ZuVideNode *> types;
    for (ZuVideNode *node : instances) {
        ZuVideNode *parent = node->modelParent();
        if (parent && (parent->nodeClass() & NodeClasses::Types) && !types.contains(parent)) {
            types.insert(parent);
            m_lstTouched.append(parent); // its overrides
        }
        m_lstTouched.append(node);
    }
}

// Nodes inside types come first, those with the fewest leaders at the front, so that a leader is
// settled before what copies it. With leader counts 2 and 0 and one node outside types, the order
// becomes 0, 2, outside. The iterators stay valid because no visit appends to m_lstTouched.
QList<ZuVideNode *> PartsThatGo::find()
{
    // What a node inside a type loses, its copies do not get from it.
    std::ranges::stable_sort(m_lstTouched, {}, [](const ZuVideNode *node) {
        return standsInType(node) ? leadersOf(node).size() : std::numeric_limits<qsizetype>::max();
    });
    const auto instances = std::ranges::find_if_not(
        std::as_const(m_lstTouched), [](const ZuVideNode *node) { return standsInType(node); });
    // Nor do those that have its type. They may come before it: hence rounds until nothing changes.
    constexpr int mostRounds = 10; // files may hold circles
    // Values that the assume steps listed stay; those found in a round are dropped at the start of
    // the next and found again, as a later round may judge them otherwise. m_lstGoing is kept and
    // only grows.
    const qsizetype emptied = m_lstEmptied.size();
    bool isSettled = false;
    for (int round = 0; !isSettled && round < mostRounds; ++round) {
        isSettled = true;
        m_setVisited.clear();
        m_lstEmptied.resize(emptied);
        // The &= has no short circuit, so each node is visited in each round, even after one has
        // changed.
        for (auto node = m_lstTouched.cbegin(); node != instances; ++node)
            isSettled &= !visitInsideType(*node);
    }
    // One pass is enough here, as its results are not written back to m_places.
    for (auto node = instances; node != m_lstTouched.cend(); ++node)
        visit(*node, m_places.placeOf(*node));
    return NodeDeletion::withChildren(m_lstGoing);
}

// Visits one node and then writes the outcome into m_places, where later visits build on it.
// Returns whether that brought anything new, which asks for another round.
bool PartsThatGo::visitInsideType(const ZuVideNode *node)
{
    const qsizetype before = m_lstGoing.size();
    visit(node, m_places.placeOf(node));
    bool isChanged = m_lstGoing.size() > before;
    for (ZuVideNode *going : m_lstGoing.sliced(before))
        m_places.assumeParent(going, nullptr);
    // The exchange empties the list for the next node. Comparing with what m_places holds already
    // lets a repeated result count as unchanged; otherwise the rounds would run to their limit.
    for (const auto &[part, attributes] : std::exchange(m_lstChanging, {})) {
        isChanged |= !m_places.attributesOf(part).isSameAs(attributes);
        m_places.assume(part, attributes);
    }
    return isChanged;
}

// Judges the children of a node against the place it will have, and goes down through visitPart().
// Children in locked models are passed over together with what stands below them. A child that was
// taken out is not followed further.
void PartsThatGo::visit(const ZuVideNode *node, const DeclaredPlace &place)
{
    if (m_setVisited.contains(node))
        return;
    m_setVisited.insert(node);
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        if (!isInEditableModel(child) || m_setStaying.contains(child))
            continue;
        if (!place.keeps(child)) {
            if (m_presentPlaces.hasPlace(child)) // else it stays as it is
                add(child);
        } else if (const DeclaredPlace::Part *part
                   = m_setTakenOut.contains(child) ? nullptr : place.partFor(child)) {
            visitPart(child, place, *part);
        }
    }
}

// Narrows the shape step by step to what each bound allows, with the bounds as the edit would
// leave them. Without bounds it comes back unchanged.
ValueShape PartsThatGo::shapeWithin(const DeclaredPlace::Part &part, ValueShape shape) const
{
    const auto shapeOf = [this](const ZuVideNode *node) {
        const FollowedAttributes attributes = m_places.attributesOf(node);
        return VariableShape{ ValueShape::of(attributes), attributes.typeDefinition };
    };
    QList<ZuVideNode *> bounds = part.bounds();
    // Holds bounds by reference: a hidden declaration appended below has to be narrowed by the
    // next one, too.
    const auto narrowsAll = [&](const ZuVideNode *hidden) {
        return std::ranges::all_of(bounds, [&](const ZuVideNode *bound) {
            return narrows(shapeOf(hidden), shapeOf(bound));
        });
    };
    if (part.declaration && !isInEditableModel(part.declaration)) {
        // It does not follow when the edit narrows what it hides.
        const QList<ZuVideNode *> leaders = leadersOf(part.declaration);
        for (ZuVideNode *hidden : part.overridden) {
            if (hidden && part.isOfClass(hidden->nodeClass()) && !leaders.contains(hidden)
                && narrowsAll(hidden))
                bounds.append(hidden);
        }
    }
    for (const ZuVideNode *bound : std::as_const(bounds))
        shape = shape.within(shapeOf(bound).asBound(bound->modellingRule()));
    return shape;
}

// Works out what the child would take from its planned part, narrows that to the bounds, and goes
// on below it with the resulting type. A child that fills no part at present has nothing counted
// as entered, so no value of it is listed here.
void PartsThatGo::visitPart(const ZuVideNode *child, const DeclaredPlace &place,
                            const DeclaredPlace::Part &part)
{
    const FollowedAttributes own = FollowedAttributes::of(child);
    FollowedAttributes changed = own;
    AttributeMask entered;
    bool staysUnfit = false;
    if (const DeclaredPlace::Part *former
        = m_presentPlaces.placeOf(child->modelParent()).partFor(child)) {
        FollowedAttributes before = *m_presentPlaces.given(*former);
        entered = AttributeFollowing::enteredIn(child, own, before);
        // What was not entered is set to the child's own state, so that it counts as taken over
        // and follows the declaration even if the two had drifted apart.
        if (m_bAppliesTypes) // what it had from its declaration may be outdated
            before.take(~entered, own);
        changed = AttributeFollowing::following(child, own, before, *m_places.given(part), entered);
        staysUnfit = !m_bAppliesTypes && changed.typeDefinition == own.typeDefinition
            && ValueShape::of(changed) == ValueShape::of(own) && former->takesFrom(child);
    }
    if (m_setRetyped.contains(child)) // its holder may have got another type with the same edit
        changed.typeDefinition = m_places.attributesOf(child).typeDefinition;
    if (staysUnfit) { // only the command takes that away, but what stands below follows
        const auto allowsType = [&](const ZuVideNode *bound) {
            return typeFits(changed.typeDefinition, m_places.attributesOf(bound).typeDefinition);
        };
        // If a bound no longer allows the type, what stands below is not visited.
        if (std::ranges::all_of(part.bounds(), allowsType))
            visit(child, m_places.placeOfChild(place, child, changed.typeDefinition));
        return;
    }
    const ValueShape shape = shapeWithin(part, ValueShape::of(changed));
    changed.setShape(shape);
    if ((entered & Attribute::Value) && !m_setReshaped.contains(child) && losesValue(child, shape))
        m_lstEmptied.append(child);
    // Kept aside for visitInsideType(), and just for nodes inside types, as others take their
    // attributes from those.
    if (standsInType(child) && !changed.isSameAs(own))
        m_lstChanging.append({ child, changed });
    visit(child, m_places.placeOfChild(place, child, changed.typeDefinition));
}

// Lists the node before what stands below it, and none twice. visitInsideType() relies on that: it
// takes a longer list as a sign that something new goes.
void PartsThatGo::add(ZuVideNode *node)
{
    QList<QPointer<ZuVideNode>> nodes = node->modelChildrenAll();
    nodes.prepend(node);
    for (ZuVideNode *going : std::as_const(nodes)) {
        if (m_setGoing.contains(going))
            continue;
        m_setGoing.insert(going);
        m_lstGoing.append(going);
    }
}
