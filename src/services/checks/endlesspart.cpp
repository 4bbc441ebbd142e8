/*
 * Looks for the first planned part that would make a type need itself, and returns a sentence
 * about it. typeWith climbs from the edited parent to the type whose instances must all have it;
 * without such a type there is nothing to test. The children, joined by the components of a new
 * supertype, then go through becomesEndless, which compares each with its state before the edit.
 */
#include "endlesspart.h"

#include "nodes/nodeclasses.h"
#include "services/instances/instantiator.h"
#include "services/instances/neededparts.h"

#include <algorithm>

namespace {

bool isEndless(const PlannedChild &part, const ZuVideNode *type)
{
    // All four conditions must hold. An optional part ends the chain, since an instance can do
    // without it.
    return (part.nodeClass & NodeClasses::Instances) && part.modellingRule == BaseNodeId::Mandatory
        && ZuVideNode::isTypeOrSubtype(part.referenceType, BaseNodeId::Aggregates)
        && NeededParts(type).needType(part.typeDefinition);
}

/// Whether the parent did not have, or inherit, such a part before.
bool becomesEndless(const PlannedChild &part, const ZuVideNode *parent,
                    const Instantiator::TypeComponents &inherited, const ZuVideNode *type)
{
    // A node that already lies below this parent is its own predecessor. One that comes from
    // elsewhere, or is new, is compared with the inherited component of the same browse name.
    const ZuVideNode *former = part.node && part.node->modelParent() == parent
        ? part.node
        : inherited.value(part.browseName);
    const bool isAsBefore = former && former->typeDefinitionId() == part.typeDefinition
        && former->modellingRule() == part.modellingRule;
    // A part that was endless before may change and still pass, since the edit did not bring the
    // trouble.
    return !isAsBefore && isEndless(part, type)
        && !(former && isEndless(PlannedChild::asItIs(former), type));
}

/// The type whose instances all have the node; null when there is none.
const ZuVideNode *typeWith(const ZuVideNode *node)
{
    // With a type T, its mandatory part A and A's mandatory part B, the climb from B goes over A
    // to T. If A were optional, it would stop at A, which is no type, and the result would be
    // null.
    while (node && (node->nodeClass() & NodeClasses::Instances)
           && node->modellingRule() == BaseNodeId::Mandatory)
        node = node->modelParent();
    return node && (node->nodeClass() & NodeClasses::InstanceTypes) ? node : nullptr;
}

} // namespace

QString EndlessPart::obstacle(ZuVideNode *parent, ZuVideNode *supertype,
                              const QList<PlannedChild> &children)
{
    const ZuVideNode *type = typeWith(parent);
    if (!type)
        return {};
    QList<PlannedChild> parts = children;
    // Only a changed supertype brings in parts that the children do not list.
    if (parent == type && supertype != type->superType()) {
        for (const ZuVideNode *inherited : Instantiator::findTypeComponents(supertype))
            parts.append(PlannedChild::asItIs(inherited));
    }
    // Taken from the present supertype, not the planned one, because it stands for the state
    // before the edit.
    const auto inherited
        = Instantiator::findTypeComponents(parent == type ? type->superType() : nullptr);
    const auto found = std::ranges::find_if(parts, [&](const PlannedChild &part) {
        return becomesEndless(part, parent, inherited, type);
    });
    return found == parts.cend()
        ? QString()
        : tr("%1 cannot be a mandatory part of %2: it needs one itself, and instances would have "
             "no end.")
              .arg(found->browseName.name(), type->displayName().text());
}
