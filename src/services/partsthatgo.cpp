#include "partsthatgo.h"

#include "core/samevalue.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/supertypes.h"
#include "services/attributefollowing.h"
#include "services/declarationlinks.h"
#include "services/deletionplan.h"
#include "services/editablemodel.h"
#include "services/instantiator.h"
#include "services/nodedeletion.h"
#include "services/valuefit.h"

#include <algorithm>
#include <limits>

void PartsThatGo::retype(ZuVideNode *declaration, const UaNodeId &typeId)
{
    const UaNodeId former = declaration->typeDefinitionId();
    if (typeId == former || !ZuVideNode::findNode(typeId))
        return;
    m_followers.findUnlinked(declaration);
    for (ZuVideNode *node : QList{ declaration } + m_followers.of(declaration)) {
        const UaNodeId own = node->typeDefinitionId();
        if (own != former && typeFits(own, typeId))
            continue;
        m_places.assumeType(node, typeId);
        m_lstTouched.append(node);
    }
}

void PartsThatGo::reshape(ZuVideNode *node, const UaNodeId &typeId, const ValueShape &shape)
{
    const Variable before{ node->typeDefinitionId(), ValueShape::of(node) };
    if (shape == before.shape)
        return;
    m_followers.findUnlinked(node);
    reshapeFollowers(node, before, { typeId, shape });
}

void PartsThatGo::reshapeFollowers(const ZuVideNode *node, const Variable &before,
                                   const Variable &now)
{
    const auto follow = [&](const ZuVideNode *follower, const Variable &becomes) {
        const Variable own{ follower->typeDefinitionId(), ValueShape::of(follower) };
        if (becomes.shape == own.shape || !isInEditableModel(follower)
            || m_setReshaped.contains(follower)) // files may hold circles
            return;
        m_setReshaped.insert(follower);
        if (!isSameValue(follower->value(), node->value()) // else it takes the new one
            && losesValue(follower, becomes.shape))
            m_lstEmptied.append(follower);
        reshapeFollowers(follower, own, becomes);
    };
    if (node->nodeClass() == ZuVideNode::VariableType) {
        for (const ZuVideNode *bound : AttributeFollowing::boundNodes(node)) {
            const ValueShape own = ValueShape::of(bound);
            if (own.fits(before.shape) && !own.fits(now.shape))
                follow(bound, { bound->typeDefinitionId(), own.within(now.shape) });
        }
    }
    for (const ZuVideNode *follower : m_followers.directOf(node)) {
        const UaNodeId typeId = AttributeFollowing::typeOfFollower(follower->typeDefinitionId(),
                                                                   before.typeId, now.typeId);
        follow(follower,
               { typeId,
                 AttributeFollowing::shapeOfFollower(follower, typeId, before.shape, now.shape) });
    }
}

void PartsThatGo::move(ZuVideNode *node, ZuVideNode *parent)
{
    if (node->nodeClass() & NodeClasses::Types) {
        touchInstances(node);
    } else {
        touchInstances(node->modelParent());
        for (const auto &[copy, newParent] :
             DeclarationLinks::copiesThatMove(node, node->modelParent(), parent))
            m_setStaying.insert(copy);
    }
    m_places.assumeParent(node, parent);
}

void PartsThatGo::replace(ZuVideNode *node)
{
    m_followers.findUnlinked(node);
    m_lstEmptied.append(node);
    for (ZuVideNode *other : DeletionPlan(node).nodes().sliced(1))
        add(other);
    for (ZuVideNode *follower : m_followers.of(node)) { // overrides, too
        for (ZuVideNode *other : QList{ follower } + Instantiator::childNodes(follower))
            add(other);
    }
}

void PartsThatGo::remove(ZuVideNode *node)
{
    m_setTakenOut.insert(node);
    for (ZuVideNode *copy : DeclarationLinks::copiesThatGo(NodeDeletion::withChildren(node)))
        add(copy);
}

void PartsThatGo::touchInstances(ZuVideNode *node)
{
    if (ZuVideNode *type = Instantiator::findType(node))
        m_lstTouched += Instantiator::findFollowers(type);
}

QList<ZuVideNode *> PartsThatGo::find()
{
    // What a node inside a type loses, its copies do not get from it.
    std::ranges::stable_sort(m_lstTouched, {}, [](const ZuVideNode *node) {
        return standsInType(node) ? leadersOf(node).size() : std::numeric_limits<qsizetype>::max();
    });
    for (const ZuVideNode *node : std::as_const(m_lstTouched)) {
        const qsizetype before = m_lstGoing.size();
        visit(node, m_places.placeOf(node));
        if (!standsInType(node))
            continue;
        for (ZuVideNode *going : m_lstGoing.sliced(before))
            m_places.assumeParent(going, nullptr);
    }
    return m_lstGoing;
}

void PartsThatGo::visit(const ZuVideNode *node, const DeclaredPlace &place)
{
    if (m_setVisited.contains(node))
        return;
    m_setVisited.insert(node);
    for (const QPointer<ZuVideNode> &child : node->modelChildren()) {
        if (!isInEditableModel(child) || m_setStaying.contains(child))
            continue;
        if (!place.keeps(child)) {
            add(child);
        } else if (const DeclaredPlace::Part *part
                   = m_setTakenOut.contains(child) ? nullptr : place.partFor(child)) {
            ValueShape shape = ValueShape::of(child);
            for (const ZuVideNode *bound : part->bounds())
                shape = shape.within(ValueShape::of(bound));
            if (child->nodeClass() == ZuVideNode::Variable && !m_setReshaped.contains(child)
                && losesValue(child, shape))
                m_lstEmptied.append(child);
            visit(child, m_places.placeOfChild(place, child));
        }
    }
}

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
