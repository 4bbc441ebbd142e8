/*
 * Finds the nodes whose entered content an edit would take away, and words the question that is
 * asked before it. The add methods weigh nodes, values and references by their own rules and end
 * in addNode, which fills one set and one list of paths; names, size and mayGo read that list. A
 * node counts as merely declared when its name, additions and followed attributes agree with the
 * part that its parent declares, apart from differences that NodeMemory reports as inherited. The
 * methods isIn and isOnlyOutdated use a collection of their own and drop it at the end.
 */
#include "enteredwork.h"

#include "core/changevalues.h"
#include "core/samevalue.h"
#include "core/uaextensionobject.h"
#include "core/uanodeidhash.h"
#include "core/usermessage.h"
#include "documentation/nodedocumentation.h"
#include "nodes/awaitedreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/placeholders.h"
#include "nodes/shownpath.h"
#include "nodes/supertypes.h"
#include "nodes/uadatatype.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/partsthatgo.h"
#include "services/instances/additionalreferences.h"
#include "services/instances/childreferences.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/followedattributes.h"
#include "services/instances/holdingreference.h"
#include "services/instances/inheritedrecord.h"
#include "services/instances/instantiator.h"
#include "services/instances/nodememory.h"
#include "services/models/editablemodel.h"
#include "services/values/valuefit.h"

#include <algorithm>

using namespace Qt::StringLiterals;

// Limits the lines in names(); size() still counts every path, so the question gives the full
// number.
static constexpr qsizetype s_mostNames = 5;

bool EnteredWork::isIn(ZuVideNode *node)
{
    // Gathers the node, what goes with it and the copies, much as a deletion would, so that the
    // answer fits what would really go.
    QList<ZuVideNode *> nodes = NodeDeletion::withChildren({ node });
    nodes += DeclarationLinks::copiesThatGo(nodes);
    EnteredWork work;
    work.addNodes(nodes);
    // Needs the full list, copies included: a reference between two nodes that both go is no loss
    // to anybody.
    work.addReferrersOf(nodes);
    return !work.isEmpty();
}

EnteredWork EnteredWork::lostWith(PartsThatGo &edit)
{
    EnteredWork work;
    work.addNodes(edit.find());
    // These variables are judged by their value alone. One that find() named as well is counted
    // once, since addNode drops repeats.
    for (const ZuVideNode *variable : edit.emptied())
        work.addValueOf(variable);
    return work;
}

void EnteredWork::addNodes(const QList<ZuVideNode *> &nodes)
{
    for (const ZuVideNode *node : nodes) {
        if (!isOnlyDeclared(node))
            addNode(node);
    }
}

void EnteredWork::addValueOf(const ZuVideNode *variable)
{
    if (!isDefaultValue(variable->value()))
        addNode(variable);
}

void EnteredWork::addOwnValueOf(const ZuVideNode *variable)
{
    // One giver with the same value is enough, and a missing giver is no match. With 5 at the
    // declaration and 5 here nothing is recorded; with 7 here, and no other giver of 7, addValueOf
    // decides.
    const auto isGiver = [variable](const ZuVideNode *giver) {
        return giver && isSameValue(giver->value(), variable->value());
    };
    if (!isGiver(ZuVideNode::findNode(variable->typeDefinitionId()))
        && !isGiver(VariableShape::declarationOf(variable))
        && std::ranges::none_of(leadersOf(variable), isGiver))
        addValueOf(variable);
}

/// One that is shown in part only. The bits of option sets are all shown, bodies in fields stay.
static bool holdsBody(UaValue value)
{
    bool isFound = false;
    changeOwnObjects(value, [&isFound](const UaExtensionObject &object) {
        const UaDataType *type = waitingType(object);
        // An object whose type is not known counts as a body; only a known option set is excepted.
        // One body among several objects is enough.
        isFound
            |= object.encoding() == UaExtensionObject::XmlEncoding && !(type && type->isBitfield());
        return false;
    });
    return isFound;
}

void EnteredWork::addHiddenContentOf(const ZuVideNode *variable, const UaValue &edited)
{
    // Only the step from a value with a body to one without it loses something unseen. A null
    // edited value, or one that still holds a body, records nothing.
    if (!edited.isNull() && !holdsBody(edited) && holdsBody(variable->value()))
        addOwnValueOf(variable);
}

void EnteredWork::addNode(const ZuVideNode *node)
{
    // A node may arrive by several ways, for its value and as a referrer; it must give one path,
    // or size() would count it twice.
    if (m_setNodes.contains(node))
        return;
    m_setNodes.insert(node);
    m_lstPaths.append(shownPath(node));
}

/// The node of which the other one is a part, or below which it stands first of all.
static const ZuVideNode *holderOf(const ZuVideNode *node)
{
    // The model parent comes first. Without it the source of the holding reference serves, and
    // null when there is none; addReferrersOf then excuses no source.
    if (const ZuVideNode *parent = node->modelParent())
        return parent;
    const UaReference *reference = holdingReference(node);
    return reference ? reference->source() : nullptr;
}

/// Whether the reference goes on to the node that the target overrides, once that stands alone.
static bool outlivesOverride(ZuVideNode *source, ZuVideNode *target)
{
    // The source's type must be the target's type or one derived from it; a target that overrides
    // nothing fails at once.
    return target->overridedNode()
        && withSuperTypes(Instantiator::findType(source)).contains(Instantiator::findType(target));
}

void EnteredWork::addReferrersOf(const QList<ZuVideNode *> &going)
{
    const QSet<const ZuVideNode *> set(going.cbegin(), going.cend());
    for (ZuVideNode *node : going) {
        const ZuVideNode *holder = holderOf(node);
        // Also true when the node overrides nothing, as the set holds no null; outlivesOverride
        // sorts that case out.
        const bool leavesOverridden = !set.contains(node->overridedNode());
        for (const UaReference *reference : node->references()) {
            ZuVideNode *source = reference->source();
            const UaNodeId type = reference->referenceType();
            // An outgoing reference has the node itself as its source, which the set contains.
            // What remains are sources that stay, are not the node's own place and would miss a
            // reference that nothing gives them.
            if (source && source != holder && !set.contains(source) && !hasFieldOfItsOwn(type)
                && !(leavesOverridden && outlivesOverride(source, node))
                && !AdditionalReferences::isGiven(source, node, type))
                addNode(source);
        }
    }
}

bool EnteredWork::hasAdditions(const ZuVideNode *node, const ZuVideNode *declaration)
{
    const auto documentation = [](const ZuVideNode *documented) {
        return documented->documentation() ? documented->documentation()->toString() : QString();
    };
    const QString text = documentation(node);
    const NodeAccessInfo rights = node->nodeAccessInfo();
    // What the node lacks does not count, only what it has beyond the declaration: with one
    // extension there, two here are an addition, one or none is not. Default rights are likewise
    // no entry.
    return (!text.isEmpty() && text != documentation(declaration))
        || !(rights == NodeAccessInfo() || rights == declaration->nodeAccessInfo())
        || node->extensions().size() > declaration->extensions().size()
        || AdditionalReferences::hasOwn(node);
}

/// Whether the node got its name from the part, and not from the user.
static bool hasGivenName(const ZuVideNode *node, const DeclaredPlace::Part &part)
{
    const QString name = node->displayName().text();
    return name == part.declaration->displayName().text()
        || (Placeholders::isMandatoryRule(part.rule)
            && name == Placeholders::partName(part.declaration).name());
}

/// The attributes of a node that stands for the part and of which nobody entered any. What the own
/// ones merely lack they need not have.
static FollowedAttributes givenAttributes(FollowedAttributes given, const DeclaredPlace::Part &part,
                                          const FollowedAttributes &own)
{
    // From here on the given attributes take over the node's own wherever a difference is no
    // entry, so that differencesTo leaves just what matters. With "Speed" given and no description
    // here, both end up empty.
    given.modellingRule = own.modellingRule; // instances have none
    if (part.referenceTypes.contains(own.referenceType))
        given.referenceType = own.referenceType;
    if (own.arrayDimensions.isEmpty())
        given.arrayDimensions.clear();
    if (own.description.text().isEmpty())
        given.description = own.description;
    if (isDefaultValue(own.value))
        given.value = own.value;
    return given;
}

/// For a node that nothing declares: whether it still is what a lower model declared before.
static bool wasOnlyDeclared(const ZuVideNode *node)
{
    // Each followed attribute must be reported as inherited; a single missing bit makes the answer
    // false.
    const AttributeMask inherited
        = NodeMemory::attributesOf(node, FollowedAttributes::of(node)).inherited;
    // No declaration is left to compare the display name with, so the BrowseName has to serve.
    return (inherited & FollowedAttributes::all()) == FollowedAttributes::all()
        && node->displayName().text() == node->browseName().name() && !node->documentation()
        && node->nodeAccessInfo() == NodeAccessInfo() && node->extensions().isEmpty();
}

/// Whether the node refers to others than these, and no type or declaration gave it that.
static bool refersElsewhere(const ZuVideNode *node, const QSet<const ZuVideNode *> &nodes)
{
    using enum UaReference::Origin;
    // References from a declaration do not count and those of the user do; for another origin
    // isGiven decides.
    const auto isDrawn = [&nodes](const UaReference *reference) {
        return !nodes.contains(reference->target()) && !hasFieldOfItsOwn(reference->referenceType())
            && reference->origin() != Declaration
            && (reference->origin() == User || !AdditionalReferences::isGiven(reference));
    };
    const auto isAwaited = [](const AwaitedReference &awaited) {
        return !awaited.linkType && !InheritedRecord::isInherited(awaited);
    };
    return std::ranges::any_of(node->outgoingReferences(), isDrawn)
        || std::ranges::any_of(AwaitedReferences::ofNode(node), isAwaited);
}

bool EnteredWork::isOnlyOutdated(ZuVideNode *node, const QSet<UaNodeId> &namedInValues)
{
    QList<ZuVideNode *> nodes = NodeDeletion::withChildren({ node });
    nodes += DeclarationLinks::copiesThatGo(nodes);
    const QSet<const ZuVideNode *> going(nodes.cbegin(), nodes.cend());
    EnteredWork work;
    const auto isOutdated = [&](const ZuVideNode *each) {
        const ZuVideNode *parent = each->modelParent();
        const DeclaredPlace::Part *part
            = parent ? work.m_places.placeOf(parent).partFor(each) : nullptr;
        // Somebody may have chosen what does not come with it, but for the arguments of a method.
        const bool mayBeChosen
            = going.contains(parent) && parent->nodeClass() != ZuVideNode::Method;
        // A node with a part must come with its parent and repeat the declaration. One without a
        // part passes only if nobody may have chosen it and its attributes are still the inherited
        // ones.
        return isInEditableModel(each) && !namedInValues.contains(each->nodeId())
            && !refersElsewhere(each, going)
            && (part ? part->comesWithNode(standsInType(each)) && work.isOnlyDeclared(each)
                     : !mayBeChosen && wasOnlyDeclared(each));
    };
    if (!std::ranges::all_of(nodes, isOutdated))
        return false;
    // The collection only lent its places so far and is still empty, so whatever it holds after
    // this are referrers.
    work.addReferrersOf(nodes);
    return work.isEmpty();
}

bool EnteredWork::isOnlyDeclared(const ZuVideNode *node)
{
    const ZuVideNode *parent = node->modelParent();
    // Without a model parent, or for a node of another class, there is no part to compare with, so
    // the node counts as entered.
    if (!parent || !(node->nodeClass() & NodeClasses::Members))
        return false;
    const DeclaredPlace::Part *part = m_places.placeOf(parent).partFor(node);
    if (!part || !hasGivenName(node, *part) || hasAdditions(node, part->declaration))
        return false;
    const FollowedAttributes own = FollowedAttributes::of(node);
    const FollowedAttributes given = givenAttributes(*m_places.given(*part), *part, own);
    const NodeMemory::Attributes known = NodeMemory::attributesOf(node, own);
    // A difference is excused only where the attribute is known as inherited. With differences
    // 0b110 and inherited 0b010, 0b100 is left and the node counts as entered.
    return !known.entered && !(own.differencesTo(given) & ~known.inherited);
}

QString EnteredWork::names() const
{
    // More paths than there are must not be asked of first(), hence the minimum. Seven paths give
    // five lines and the ellipsis, five paths give just the five.
    QStringList names = m_lstPaths.first(std::min(m_lstPaths.size(), s_mostNames));
    if (names.size() < m_lstPaths.size())
        names.append(u"…"_s);
    return names.join(u'\n');
}

bool EnteredWork::mayGo(const QString &title) const
{
    if (isEmpty())
        return true;
    using Answer = UserMessage::Answer;
    const UserMessage question{
        .kind = UserMessage::Kind::Question,
        .title = title,
        .text = tr("Nodes that lose what was entered in them: %1").arg(QString::number(size())),
        .informativeText = names() + "\n\n"_L1 + tr("Do you want to apply the changes?"),
        .answers = { Answer::Yes, Answer::Cancel },
        .harmlessAnswer = Answer::Cancel
    };
    // Anything but Yes counts as a refusal.
    return question.show() == Answer::Yes;
}
