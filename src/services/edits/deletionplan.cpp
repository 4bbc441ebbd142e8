/*
 * Plans the deletion of a node and then carries it out. The constructor collects the nodes and
 * copies that go, the users of the types among them, the parents and the models touched, so that
 * refusal and lostWork can answer while all still exists. carryOut then updates the instances,
 * releases what used the nodes and deletes them. The lists hold guarded pointers that turn null
 * with their nodes, which is why they are still usable afterwards and are read through existing.
 */
#include "deletionplan.h"

#include "nodes/formernodeids.h"
#include "nodes/nodechanges.h"
#include "nodes/supertypes.h"
#include "project/modellocking.h"
#include "services/edits/nodedeletion.h"
#include "services/edits/partsthatgo.h"
#include "services/instances/attributefollowing.h"
#include "services/instances/declarationlinks.h"
#include "services/instances/instanceupdate.h"
#include "services/instances/instantiator.h"
#include "services/models/changemarker.h"
#include "services/models/modeldependencies.h"

#include <QSet>

#include <algorithm>

namespace {

using NodePointers = QList<QPointer<ZuVideNode>>;
using NodeSet = QSet<const ZuVideNode *>;

NodePointers guarded(const QList<ZuVideNode *> &nodes)
{
    // A QPointer becomes null when its object is destroyed, so these lists outlive the deletion.
    return { nodes.cbegin(), nodes.cend() };
}

/// Each once.
QList<ZuVideNode *> existing(const NodePointers &nodes)
{
    QList<ZuVideNode *> found;
    NodeSet known;
    for (ZuVideNode *node : nodes) {
        // Skips nodes that are gone and repeated ones, and keeps the order of the rest.
        if (node && !known.contains(node)) {
            known.insert(node);
            found.append(node);
        }
    }
    return found;
}

} // namespace

// The members are initialized in the order of their declaration: the users need the nodes, and the
// changed nodes and models come from the users. The copies have to be set before noteNeighbours,
// which reads them through nodes().
DeletionPlan::DeletionPlan(ZuVideNode *node)
    : m_lstNodes(guarded(NodeDeletion::withChildren({ node })))
    , m_users(m_lstNodes)
    , m_lstChanged(m_users.nodes())
    , m_models(m_users.models())
{
    m_lstCopies = guarded(DeclarationLinks::copiesThatGo(existing(m_lstNodes)));
    noteNeighbours();
}

void DeletionPlan::noteNeighbours()
{
    for (const ZuVideNode *node : nodes()) {
        m_models.addNamespace(node->nodeId().namespaceIndex());
        ModelDependencies::addReferringModels(node, m_models);
        for (const QPointer<UaReference> &reference : node->references()) {
            // A hierarchical reference that ends at the node comes from a parent. Parents that go
            // themselves are noted, too, and drop out later as null pointers.
            if (reference->target() == node && reference->isHierarchical())
                m_lstParents.append(reference->source());
        }
    }
}

std::optional<quint16> DeletionPlan::lockedModel() const
{
    return ModelLocking::createInstace()->firstLocked(m_models.namespaces());
}

QString DeletionPlan::refusal() const
{
    const std::optional<quint16> locked = lockedModel();
    return locked
        ? tr("%1 cannot be deleted: the locked model %2 would have to change.")
              .arg(m_lstNodes.first()->displayName().text(), UaNodeId::namespaceUri(*locked))
        : QString();
}

PartsThatGo DeletionPlan::partsThatFollow() const
{
    const NodeSet set(m_lstNodes.cbegin(), m_lstNodes.cend());
    PartsThatGo parts;
    for (ZuVideNode *node : existing(m_lstNodes)) {
        // Only the topmost type of a branch is passed on: if A and its subtype B both go, B is
        // skipped because its supertype is in the set.
        if ((node->nodeClass() & NodeClasses::InstanceTypes) && !set.contains(node->superType()))
            parts.assumeTypeRemoved(node);
    }
    ZuVideNode *top = m_lstNodes.first();
    if ((top->nodeClass() & NodeClasses::Members) && standsInType(top))
        parts.assumeRemoved(top);
    return parts;
}

EnteredWork DeletionPlan::lostWork() const
{
    const NodePointers going = nodes();
    const NodeSet set(going.cbegin(), going.cend());
    PartsThatGo parts = partsThatFollow();
    QList<ZuVideNode *> others = parts.find();
    // What goes anyway is taken out, so that a node is not counted both as a copy and as a part
    // that follows.
    others.removeIf([&set](const ZuVideNode *node) { return set.contains(node); });
    EnteredWork work;
    // The nodes the user chose to delete are not added themselves, only their copies and the parts
    // that follow.
    work.addNodes(existing(m_lstCopies) + others);
    const auto addValueOf = [&](const ZuVideNode *variable) {
        // The value of a variable that goes is not reported as emptied; only those that stay count
        // here.
        if (!set.contains(variable))
            work.addValueOf(variable);
    };
    std::ranges::for_each(m_users.emptiedVariables(), addValueOf);
    std::ranges::for_each(parts.emptied(), addValueOf);
    for (const ZuVideNode *node : m_users.nodesLosingReferences()) {
        if (!set.contains(node))
            work.addNode(node);
    }
    work.addReferrersOf(existing(going));
    return work;
}

void DeletionPlan::carryOut()
{
    // Has to exist before the first change, as it is asked afterwards which of the instances
    // changed.
    const NodeChanges changes;
    if (const ZuVideNode *top = m_lstNodes.first())
        FormerNodeIds::remember(top); // the update takes its references
    NodePointers instances;
    InstanceUpdate::carryOut(
        [&](AttributeFollowing &following) { instances = deleteNodes(following); });
    // The update returns every instance it looked at, and only those that really changed are
    // reported.
    for (ZuVideNode *instance : changes.changedAmong(existing(instances)))
        m_lstChanged.append(instance);
    ModifiedNamespaces::createInstance()->namespacesModified(m_models);
}

QList<QPointer<ZuVideNode>> DeletionPlan::deleteNodes(AttributeFollowing &following)
{
    // Instances and places are remembered while the nodes, their parents and their names can still
    // be read.
    for (ZuVideNode *node : existing(m_lstNodes)) {
        if (node->nodeClass() & NodeClasses::InstanceTypes)
            following.rememberInstances(node);
        else
            following.rememberPlaces(node->modelParent(), { node->browseName() });
    }
    // First: an update takes away what still follows a declaration that is gone, and would link
    // what stays to the copies again.
    NodeDeletion::deleteNodes(guarded(DeclarationLinks::releaseFollowers(existing(m_lstNodes))));
    // The instances are updated while the types and declarations still exist, since the update
    // starts from these nodes. Their users are released after that, and the nodes go last.
    const NodePointers instances = updateInstances(following);
    releaseAgain();
    m_users.release();
    NodeDeletion::deleteNodes(m_lstNodes);
    return instances;
}

void DeletionPlan::releaseAgain()
{
    const QList<ZuVideNode *> going = existing(m_lstNodes);
    const NodeSet set(going.cbegin(), going.cend());
    const auto hasFollowers = [&set](const ZuVideNode *node) {
        // Copies that go as well do not matter; one that stays is enough to release again.
        return std::ranges::any_of(node->similarNodes(),
                                   [&set](const ZuVideNode *copy) { return !set.contains(copy); });
    };
    if (std::ranges::any_of(going, hasFollowers))
        (void)DeclarationLinks::releaseFollowers(going);
}

QList<QPointer<ZuVideNode>> DeletionPlan::updateInstances(AttributeFollowing &following)
{
    const NodeSet going(m_lstNodes.cbegin(), m_lstNodes.cend());
    NodePointers updated;
    const auto note
        = [&updated](const QList<ZuVideNode *> &instances) { updated += guarded(instances); };
    // An update may delete nodes of this list, so each guarded pointer is tested when its turn
    // comes.
    for (const QPointer<ZuVideNode> &node : std::as_const(m_lstNodes)) {
        // The topmost type answers for the instances of its subtypes.
        if (node && (node->nodeClass() & NodeClasses::InstanceTypes)
            && !going.contains(node->superType()))
            note(Instantiator::modifyTypeDefinitionsAfterDeletingType(node, &following));
    }
    // For a member only the top node is passed on, not each of its children.
    ZuVideNode *top = m_lstNodes.first();
    if (top && (top->nodeClass() & NodeClasses::Members))
        note(Instantiator::modifyInstancesAfterDeletingInstance(top, &following));
    return updated;
}

QList<ZuVideNode *> DeletionPlan::changedNodes() const
{
    return existing(m_lstChanged);
}

QList<ZuVideNode *> DeletionPlan::formerParents() const
{
    // Parents that were deleted along with the node are null by now and are left out.
    return existing(m_lstParents);
}
