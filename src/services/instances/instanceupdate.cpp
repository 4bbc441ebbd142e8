/*
 * Brings nodes back into agreement with what types and declarations now say of their parts. For
 * one node, apply() lets it take over its own declaration, then follow() removes, updates and
 * creates the parts of one level, and updateParts() calls follow() again for the children below.
 * The places come from m_places and the nodes already reached are kept in m_setFollowing; both
 * hold only while the types stay as they are, so apply() drops them after a change inside a type.
 * Around an edit, carryOut() and finish() give the order: the change, the rest that follows it,
 * the retyped nodes, then the end of the AttributeFollowing.
 */
#include "instanceupdate.h"

#include "core/changevalues.h"
#include "core/trace.h"
#include "core/uanodeidhash.h"
#include "nodes/awaitedreferences.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodechanges.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/shownpath.h"
#include "nodes/supertypes.h"
#include "services/edits/enteredwork.h"
#include "services/edits/nodedeletion.h"
#include "services/instances/attributefollowing.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/changemarker.h"
#include "services/models/editablemodel.h"
#include "services/values/valuefit.h"
#include "services/values/variableshape.h"

#include <QDebug>

#include <algorithm>
#include <set>

using namespace Qt::StringLiterals;

namespace {

/// The text is fixed, though no function has that name.
void reportMissingParts(const ZuVideNode *node)
{
    for (const QPointer<UaReference> &reference : node->outgoingReferences()) {
        if (!reference->target()
            && ZuVideNode::isTypeOrSubtype(reference->referenceType(), BaseNodeId::Aggregates))
            qDebug("Istantiator::setTypeDefinition: Instances not available");
    }
}

bool isMandatory(const DeclaredPlace::Part &part)
{
    // Compares with exactly this one rule: a MandatoryPlaceholder does not pass, since it asks for
    // no part of its own name.
    return part.rule == BaseNodeId::Mandatory;
}

/// The references by which a node holds its own parts.
QList<QPointer<UaReference>> referencesToParts(const ZuVideNode *node)
{
    // Starts wider than Aggregates so that parts which are only organized are found, too.
    QList<QPointer<UaReference>> references
        = forwardReferences(node, BaseNodeId::HierarchicalReferences);
    // An Organizes reference to a node whose model parent is somebody else is dropped, while a
    // HasComponent reference to the same node stays. The target is looked at only once
    // goesWithHolder() has accepted the reference.
    references.removeIf([node](const UaReference *reference) {
        return !NodeDeletion::goesWithHolder(reference) // a method of the type, for one
            || (reference->target()->modelParent() != node
                && !ZuVideNode::isTypeOrSubtype(reference->referenceType(),
                                                BaseNodeId::Aggregates));
    });
    return references;
}

/// The child stays, but hangs by a reference of the type that its declaration has, or by one of a
/// narrower type that was chosen for it.
void followReferenceType(ZuVideNode *node, UaReference *toChild, const DeclaredPlace::Part &part)
{
    // Read before the reference may be deleted below, since the child is needed for the new one.
    ZuVideNode *child = toChild->target();
    // A type is satisfied by this reference or by another one between the two nodes. Where
    // HasComponent is declared, HasOrderedComponent passes as its subtype, but HasProperty does
    // not.
    const auto hangsBy = [&](const UaNodeId &type) {
        return ZuVideNode::isTypeOrSubtype(toChild->referenceType(), type)
            || node->reference(child->nodeId(), type, false);
    };
    // One satisfied type is enough. The list must not be empty: nothing would match then, and
    // first() below needs an entry.
    if (std::ranges::any_of(part.referenceTypes, hangsBy))
        return;
    delete toChild;
    Instantiator::addReference(node, child, part.referenceTypes.first());
}

/// Some follow the declaration by way of another instance, as the dictionary of each model does
/// that of the base model.
bool followsThroughInstance(const ZuVideNode *child, const ZuVideNode *declaration)
{
    // The link to the instance in between must stay, because the declaration is reached through
    // it. Only an instance outside of types counts as such a detour.
    const ZuVideNode *followed = child->instanceDeclarationNode();
    return followed && !standsInType(followed) && leadersOf(followed).contains(declaration);
}

/// The followers that have the former type from the declaration did not get it from the user.
void keepAsInherited(const UaNodeId &formerType, const ZuVideNode *declaration)
{
    // Has to run while the followers still have the former type, as that is how they are
    // recognized. setAttributes() takes all masks at once, so the known ones are passed on and
    // only the type is added to the inherited ones.
    for (const QPointer<ZuVideNode> &follower : directFollowersOf(declaration)) {
        const FollowedAttributes own = FollowedAttributes::of(follower);
        const NodeMemory::Attributes known = NodeMemory::attributesOf(follower, own);
        if (own.typeDefinition == formerType && !(known.entered & Attribute::TypeDefinition))
            NodeMemory::setAttributes(follower, known.entered,
                                      known.inherited | Attribute::TypeDefinition, known.left);
    }
}

void tellOtherType(const ZuVideNode *part, const QString &reason)
{
    // Reads the type that the part has by now, so it is called after the change. The reason ends
    // the sentence, as in "the one that was chosen is missing".
    const ZuVideNode *type = ZuVideNode::findNode(part->typeDefinitionId());
    Trace::writeLine(u"%1 has the type %2 now: the one that was chosen %3"_s.arg(
                         shownPath(part), type ? type->browseName().name() : QString(), reason),
                     Trace::Info);
}

/// The NodeIds in the values of all variables.
QSet<UaNodeId> namedInValues()
{
    // Goes through all nodes, which is why removeReplacedParts() keeps the result for the life of
    // the object.
    QSet<UaNodeId> named;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        UaValue value = node->value();
        if (value.type() != UaValue::NodeId && value.type() != UaValue::ExtensionObject)
            continue;
        // Only used to visit: NodeIds can lie deep inside structures. The value is a local one and
        // is not written back to its node.
        changeValues(value, [&named](const UaValue &part) {
            if (part.type() == UaValue::NodeId) {
                for (const UaNodeId &id : part.listOfNodeIds())
                    named.insert(id);
            }
            return false;
        });
    }
    return named;
}

/// The copies first, as long as the part shows what they have from it.
void removeWhereNothingWasEntered(ZuVideNode *part, const QSet<UaNodeId> &named)
{
    for (const QPointer<ZuVideNode> &copy : part->similarNodes()) {
        if (copy) // else it went with another one
            removeWhereNothingWasEntered(copy, named);
    }
    // The part may be gone after this, so a caller has to test its QPointer before using it again.
    // Each copy was judged by itself and can stay although another one went.
    if (EnteredWork::isOnlyOutdated(part, named))
        NodeDeletion::deleteWithChildren(part);
}

/// For one that has no place any more, and goes on without.
void keepAsOwn(ZuVideNode *part)
{
    DeclarationLinks::linkMovedNode(part);
    Trace::writeLine(u"%1 stays with what was entered, although no type declares it any more"_s.arg(
                         shownPath(part)),
                     Trace::Info);
}

/// What joins the node with others stays when types that have the same lose it.
void keepReferences(const ZuVideNode *node)
{
    // References in both directions are marked, as the list holds incoming ones as well.
    for (const QPointer<UaReference> &reference : node->references())
        reference->setOrigin(UaReference::Origin::User);
}

} // namespace

void InstanceUpdate::followName(ZuVideNode *parent, ZuVideNode *child,
                                const ZuVideNode *declaration)
{
    // Kept because the display name is compared with it after the browse name has changed. If both
    // were "Speed", the display name takes the text of the declaration but keeps its own locale; a
    // display name such as "Motor speed" was chosen and stays.
    const UaQualifiedName formerName = child->browseName();
    const UaQualifiedName name = declaration->browseName();
    if (formerName == name || !Instantiator::canBrowseNameBeAdded(parent, name))
        return;
    child->setBrowseName(name);
    if (child->displayName().text() == formerName.name())
        child->setDisplayName({ declaration->displayName().text(), child->displayName().locale() });
}

void InstanceUpdate::apply(ZuVideNode *node)
{
    // Methods have no type definition, so the lack of one must not stop them.
    if (node->nodeClass() != ZuVideNode::Method && !ZuVideNode::findNode(node->typeDefinitionId()))
        return;
    reportMissingParts(node);
    const bool isInsideType = Instantiator::isInstanceDeclaration(node);
    // Has to exist before the first change below: it is asked further down whether anything
    // changed.
    const NodeChanges changes;
    // Without an edit to follow, the whole to which the node belongs is updated as well, and this
    // part with it. Inside types that may have been too early.
    const ZuVideNode *parent = node->modelParent();
    const bool followsByItself = parent && (m_pFollowing || isInsideType);
    // Without a part for the node there is nothing to take over, and its own parts are still
    // updated. When followPart() returns false, the node has a type that does not fit, and
    // everything below it is left as it is.
    if (const DeclaredPlace::Part *part
        = followsByItself ? m_places.placeOf(parent).partFor(node) : nullptr;
        part && !followPart(node, *part))
        return;
    // The place is asked for only now, because followPart() may have given the node another type.
    follow(node, m_places.placeOf(node), isInsideType ? creationFor(node) : Creation::Instance);
    // Other nodes may follow this one as their declaration, so places worked out before the change
    // no longer count. Without a change the remembered places stay and spare the work for the next
    // node.
    if (isInsideType && !changes.models().isEmpty())
        forgetTypes();
    addAdditionalReferences(node);
}

void InstanceUpdate::applyToRetyped()
{
    // Applying a node can give further nodes another type, so the list is taken again until it
    // comes back empty.
    for (QList<QPointer<ZuVideNode>> nodes = m_pFollowing->takeRetypedNodes(); !nodes.isEmpty();
         nodes = m_pFollowing->takeRetypedNodes()) {
        for (const QPointer<ZuVideNode> &node : std::as_const(nodes)) {
            // An earlier node of the list may have deleted this one, or reached it as one of its
            // parts.
            if (node && !isUpToDate(node))
                apply(node);
        }
    }
}

void InstanceUpdate::applyToOverrides()
{
    // Needs an object that was made with an AttributeFollowing, as applyToRetyped() does.
    for (ZuVideNode *declaration : m_pFollowing->rememberedOverrides())
        apply(declaration);
}

void InstanceUpdate::carryOut(const std::function<void(AttributeFollowing &)> &change,
                              Changed changed)
{
    // Declared first and so destroyed last: it covers the change and everything that follows from
    // it.
    const ChangeMarker marker;
    AttributeFollowing following;
    change(following);
    finish(following, changed);
}

void InstanceUpdate::finish(AttributeFollowing &following, Changed changed)
{
    // The rest comes first, as it can still give nodes another type. The InstanceUpdate is a new
    // one, so its places are worked out from the types as they are after the change.
    following.followRest();
    InstanceUpdate(&following, changed).applyToRetyped();
    following.finish();
}

void InstanceUpdate::complete(ZuVideNode *instance)
{
    // Not in what comes now: that is complete, and would get more for ever where types hold each
    // other.
    const QList<QPointer<ZuVideNode>> parts = instance->modelChildren();
    createMissingParts(instance, m_places.placeOf(instance), Creation::Instance);
    for (const QPointer<ZuVideNode> &part : parts) {
        if (isInEditableModel(part))
            complete(part);
    }
}

InstanceUpdate::Creation InstanceUpdate::creationFor(const ZuVideNode *node)
{
    // The node must stand below a type, as the climb over the model parents ends only there.
    // Directly below the type the answer is Declaration; further down it depends on the answer for
    // the parent. A node for which the parent's place has no part takes over the parent's answer.
    const ZuVideNode *parent = node->modelParent();
    if (parent->nodeClass() & NodeClasses::Types)
        return Creation::Declaration;
    const DeclaredPlace &place = m_places.placeOf(parent);
    const DeclaredPlace::Part *part = place.partFor(node);
    const Creation creation = creationFor(parent);
    return part ? creationBelow(place, *part, creation) : creation;
}

void InstanceUpdate::follow(ZuVideNode *node, const DeclaredPlace &place, Creation creation)
{
    // Types can hold each other and a part can be held twice; without this the descent might not
    // end.
    if (m_setFollowing.contains(node))
        return;
    m_setFollowing.insert(node);
    // After a change made here, a part without a place is known to be gone. After one made
    // elsewhere that is not known, so only parts whose declaration now has another NodeClass are
    // considered.
    if (m_eChanged == Changed::Here)
        removeGoneParts(node, place);
    else
        removeReplacedParts(node, place, creation);
    // Removing comes first because a child that is still there keeps its name occupied, and
    // createMissingParts() would not make its successor. Updating comes before creating so that
    // renamed children already have their new names.
    updateParts(node, place, creation);
    createMissingParts(node, place, creation);
}

void InstanceUpdate::removeGoneParts(const ZuVideNode *node, const DeclaredPlace &place)
{
    // Deleting one child can take others with it, hence the test for null. With an
    // AttributeFollowing, a child also has to have had a place before the edit; without one, there
    // is no former state to ask.
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        if (!child || place.keeps(child) || !isInEditableModel(child)
            || (m_pFollowing && !m_pFollowing->hadPlace(child)))
            continue;
        if (m_pFollowing && m_pFollowing->holdsUnforeseenWork(child))
            keepAsOwn(child);
        else
            NodeDeletion::deleteWithChildren(child);
    }
}

void InstanceUpdate::removeReplacedParts(const ZuVideNode *node, const DeclaredPlace &place,
                                         Creation creation)
{
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        const DeclaredPlace::Part *part = child ? place.part(child->browseName()) : nullptr;
        // Looks for a child that has the name of a part but not its NodeClass. One without a
        // leader was not made from a declaration, so it is not replaced even if the name is the
        // same.
        if (!part || !part->declaration || part->isOfClass(child->nodeClass())
            || place.partFor(child) // it fills a placeholder
            || !part->aggregatingType() || part->isShared || !hasLeader(child))
            continue;
        // The child is given up only if a successor will be made; otherwise its place would just
        // become empty.
        if (getsMissingPart(node, place, *part, creation)) {
            if (!m_namedInValues)
                m_namedInValues = namedInValues();
            removeWhereNothingWasEntered(child, *m_namedInValues);
        }
        // Still set if the child had something entered, or if no successor is due. As its name
        // stays occupied, createMissingParts() makes no second node beside it.
        if (child) {
            Trace::writeLine(
                u"%1 stays what it is, although its declaration has another NodeClass now"_s.arg(
                    shownPath(child)),
                Trace::Info);
        }
    }
}

void InstanceUpdate::updateParts(ZuVideNode *node, const DeclaredPlace &place, Creation creation)
{
    for (const QPointer<UaReference> &toChild : referencesToParts(node)) {
        // Kept apart from the reference, which followReferenceType() may delete while the child is
        // still needed.
        ZuVideNode *child = toChild ? toChild->target() : nullptr;
        if (!child || !isInEditableModel(child))
            continue;
        const DeclaredPlace::Part *part = place.partFor(child);
        if (!part)
            continue;
        // The name of a placeholder stands for those of many nodes, so a node that fills one keeps
        // its own name and its own reference.
        if (!Placeholders::isRule(part->declaration->modellingRule())) {
            followName(node, child, part->declaration);
            followReferenceType(node, toChild, *part);
        }
        // Must be asked before the two links below are set, since afterwards the node would have
        // both a leader and a parent.
        if (!child->hasModelParent() && !hasLeader(child))
            keepReferences(child); // it was the user's own
        if (!followsThroughInstance(child, part->declaration))
            child->setInstanceDeclarationNode(part->declaration);
        if (!child->hasModelParent())
            child->setModelParent(node); // or a file left that out
        // The place of the child is worked out after followPart(), so that it already contains
        // what a new type declares.
        if (followPart(child, *part))
            follow(child, m_places.placeOfChild(place, child),
                   creationBelow(place, *part, creation));
    }
}

bool InstanceUpdate::followPart(ZuVideNode *child, const DeclaredPlace::Part &part)
{
    // Comes first, so that the comparison of types below starts from the replacement and not from
    // the missing type.
    if (m_eChanged == Changed::Elsewhere && AwaitedReferences::lacksTypeDefinition(child))
        replaceMissingType(child, part.declaration);
    if (m_pFollowing)
        m_pFollowing->follow(child, part, m_places);
    // A type that was unfit before the edit is not corrected by it. If the part allows that type
    // by now, the result is true and the parts below are updated; if not, they wait as well.
    if (m_pFollowing && m_eChanged == Changed::Here && m_pFollowing->wasUnfit(child, part)
        && part.takesFrom(child)) // else it follows again
        return !part.forbidsTypeOf(child);
    // Taken after the steps above, so only a change by fitToDeclaration() counts as one. Whether
    // the type was chosen is asked here as well, while that type is still in place.
    const UaNodeId formerType = child->typeDefinitionId();
    const bool isChosen = m_eChanged == Changed::Elsewhere && NodeMemory::hasChosenType(child);
    for (const ZuVideNode *bound : part.bounds())
        fitToDeclaration(child, bound);
    if (child->typeDefinitionId() == formerType)
        return true;
    if (isChosen)
        tellOtherType(child, u"does not fit there any more"_s);
    if (standsInType(child))
        keepAsInherited(formerType, child);
    return true;
}

void InstanceUpdate::replaceMissingType(ZuVideNode *part, const ZuVideNode *declaration)
{
    const ZuVideNode *type = ZuVideNode::findNode(declaration->typeDefinitionId());
    // Either there is nothing to replace it with, or the missing type is one that the declaration
    // allows and may still be loaded.
    if (!type || typeFits(part->typeDefinitionId(), type->nodeId()))
        return; // it can wait
    // Asked before the memory of the part is cleared below.
    const bool isChosen = NodeMemory::hasChosenType(part);
    part->setTypeDefinitionId(type->nodeId());
    if (isChosen)
        tellOtherType(part, u"is missing"_s);
    NodeMemory::setAttributes(part, {}, {});
    for (const QPointer<ZuVideNode> &below : part->modelChildrenAll())
        NodeMemory::setAttributes( // it keeps what only the missing type said
            below, NodeMemory::attributesOf(below, FollowedAttributes::of(below)).entered, {});
}

InstanceUpdate::Creation InstanceUpdate::creationBelow(const DeclaredPlace &place,
                                                       const DeclaredPlace::Part &part,
                                                       Creation creation)
{
    // What an override repeats of the overridden declaration is its own, and so is a placeholder.
    const bool isOwn = creation == Creation::Declaration
        && ((place.nearest() && part.isOfDeclaration())
            || Placeholders::isRule(part.declaration->modellingRule()));
    // Under Instance everything stays Instance, and under Copy everything stays Copy. Under
    // Declaration, a part that an override repeats, or a placeholder, stays Declaration; a part
    // that merely comes from the type of its holder becomes Copy.
    return creation == Creation::Instance || isOwn ? creation : Creation::Copy;
}

void InstanceUpdate::createMissingParts(ZuVideNode *node, const DeclaredPlace &place,
                                        Creation creation)
{
    if (place.parts().isEmpty()) // a folder may hold thousands of nodes
        return;
    std::set<UaQualifiedName> names;
    // Both names count as taken. If a child is still called "Speed" because a sibling kept it from
    // becoming "Velocity", no second part is made for the declaration "Velocity".
    const auto addNames = [&](const ZuVideNode *child) {
        names.insert(child->browseName());
        if (const DeclaredPlace::Part *part = place.partFor(child)) // it may have the former name
            names.insert(part->declaration->browseName());
    };
    std::ranges::for_each(forwardTargets(node, BaseNodeId::Aggregates), addNames);
    std::ranges::for_each(node->modelChildren(), addNames); // some are only organized
    // What the declaration did without before is treated as present, so that an edit elsewhere
    // does not bring it back.
    if (m_pFollowing && creation == Creation::Declaration) {
        const QList<UaQualifiedName> &leftOut = m_pFollowing->leftOutOf(node);
        names.insert(leftOut.cbegin(), leftOut.cend());
    }
    for (const DeclaredPlace::Part &part : place.parts()) {
        const UaNodeId *referenceType = part.aggregatingType();
        if (part.declaration && referenceType && !part.isShared
            && !names.contains(part.declaration->browseName())
            && getsMissingPart(node, place, part, creation)) {
            const bool withOptional = creation == Creation::Copy && addsOptional();
            Instantiator::createComponentsRecursive(node, part.declaration, *referenceType,
                                                    creation != Creation::Instance, withOptional,
                                                    &m_places);
        }
    }
}

bool InstanceUpdate::getsMissingPart(const ZuVideNode *node, const DeclaredPlace &place,
                                     const DeclaredPlace::Part &part, Creation creation)
{
    // What fills a placeholder is made by the rules of its own type, not by what the declaration
    // of the placeholder holds beside that.
    const bool isForPlaceholder = creation == Creation::Instance && place.nearest()
        && Placeholders::isRule(place.nearest()->modellingRule());
    if (creation == Creation::Declaration || isForPlaceholder) {
        const DeclaredPlace &ofTypes = isForPlaceholder
            ? m_places.placeOfInstance(node->typeDefinitionId())
            : placeInOwnTypes(node);
        // The part may be declared only by the overridden declaration and not by the types; then
        // own is null and the part is not made.
        const DeclaredPlace::Part *own = ofTypes.part(part.declaration->browseName());
        return own && isMandatory(*own);
    }
    if (creation == Creation::Instance)
        return isMandatory(part); // also when the declaration does not repeat it
    // What has done without an optional part goes on doing so.
    const bool withOptional = addsOptional();
    // An optional part that was declared before the edit fails the first test, passes the second,
    // but has no new place, so it is not made. One that the edit added is. After a change made
    // elsewhere withOptional is false, and only the first test can succeed.
    return part.comesWithNode(false)
        || (part.comesWithNode(withOptional) && NodeChanges::hasNewPlace(part.declaration));
}

const DeclaredPlace &InstanceUpdate::placeInOwnTypes(const ZuVideNode *node)
{
    // Climbs to the topmost holder below the type and descends again from that one's type
    // definition. If type T holds A and A holds B, the result for B starts from the type of A, and
    // T is not asked.
    const ZuVideNode *parent = node->modelParent();
    return parent && !(parent->nodeClass() & NodeClasses::Types)
        ? m_places.placeOfChild(placeInOwnTypes(parent), node)
        : m_places.placeOfInstance(node->typeDefinitionId());
}

void InstanceUpdate::addAdditionalReferences(ZuVideNode *node)
{
    // The declaration goes first; the type is used only for nodes without one.
    ZuVideNode *declaration = node->instanceDeclarationNode();
    referencesOf(declaration ? declaration : ZuVideNode::findNode(node->typeDefinitionId()))
        .addTo(node);
}

const AdditionalReferences &InstanceUpdate::referencesOf(ZuVideNode *typeOrDeclaration)
{
    // The result lies inside the hash, so it has to be used before the next insertion, which may
    // move the entries.
    auto references = m_mapReferences.constFind(typeOrDeclaration);
    if (references == m_mapReferences.cend()) {
        references
            = m_mapReferences.insert(typeOrDeclaration, AdditionalReferences(typeOrDeclaration));
    }
    return *references;
}

void InstanceUpdate::forgetTypes()
{
    // The reached nodes are forgotten with the places: they were updated by the former state, so
    // isUpToDate() has to be false for them again.
    m_setFollowing.clear();
    m_places.clear();
    m_mapReferences.clear();
}
