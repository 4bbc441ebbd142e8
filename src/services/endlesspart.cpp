/*
 * Refuses an edit by which a type would hold itself as a part it cannot do without. obstacle()
 * puts the planned children together with what a new supertype brings, and names the first of them
 * that becomes such a part through this edit.
 */
#include "endlesspart.h"

#include "nodes/nodeclasses.h"
#include "services/instantiator.h"

#include <algorithm>

static bool isEndless(const PlannedChild &part, const ZuVideNode *type)
{
    // A part of a subtype counts too, since the subtype inherits the same part again.
    return (part.nodeClass & NodeClasses::Instances) && part.modellingRule == BaseNodeId::Mandatory
        && ZuVideNode::isTypeOrSubtype(part.typeDefinition, type->nodeId());
}

/// Whether the type did not have, or inherit, such a part before.
static bool becomesEndless(const PlannedChild &part, ZuVideNode *type)
{
    if (!isEndless(part, type))
        return false;
    // A part that was Optional and becomes Mandatory is refused; one that was Mandatory already,
    // and only gets another name, is not.
    const ZuVideNode *former = part.node && part.node->modelParent() == type
        ? part.node
        : Instantiator::overrideNode(type, part.browseName);
    return !former || !isEndless(PlannedChild::asItIs(former), type);
}

QString EndlessPart::obstacle(ZuVideNode *parent, ZuVideNode *supertype,
                              const QList<PlannedChild> &children)
{
    if (!(parent->nodeClass() & NodeClasses::InstanceTypes))
        return {};
    QList<PlannedChild> parts = children;
    if (supertype != parent->superType()) {
        for (const ZuVideNode *inherited : Instantiator::findTypeComponents(supertype))
            parts.append(PlannedChild::asItIs(inherited));
    }
    const auto found = std::ranges::find_if(
        parts, [parent](const PlannedChild &part) { return becomesEndless(part, parent); });
    return found == parts.cend()
        ? QString()
        : tr("%1 cannot be a mandatory part of its own type %2, whose instances would have no end.")
              .arg(found->browseName.name(), parent->displayName().text());
}
