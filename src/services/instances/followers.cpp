/*
 * Collects the nodes that follow a declaration, by the links they have and by links worked out
 * from their place. findUnlinked() looks in each inheritor of the declaration's parent for a
 * member of the same name, and inheritorsOf() calls it again for a parent that is no type, so the
 * search goes up first and links of outer nodes are noted before those of inner ones. What is
 * found lands in m_mapUnlinked, where directOf() adds it to the real links for later calls on the
 * same object.
 */
#include "followers.h"

#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "services/instances/declaredplaces.h"
#include "services/instances/instantiator.h"
#include "services/models/editablemodel.h"

#include <QSet>

QList<ZuVideNode *> Followers::directOf(const ZuVideNode *node) const
{
    const QList<QPointer<ZuVideNode>> linked = directFollowersOf(node);
    return QList<ZuVideNode *>(linked.cbegin(), linked.cend()) + m_mapUnlinked.value(node);
}

QList<ZuVideNode *> Followers::of(const ZuVideNode *node) const
{
    QList<ZuVideNode *> followers = directOf(node);
    QSet<const ZuVideNode *> known(followers.cbegin(), followers.cend()); // files may hold circles
    // The list grows while it is walked, hence the index: an iterator would not survive the
    // append.
    for (qsizetype i = 0; i < followers.size(); ++i) {
        for (ZuVideNode *follower : directOf(followers.at(i))) {
            if (known.contains(follower))
                continue;
            known.insert(follower);
            followers.append(follower);
        }
    }
    return followers;
}

QList<ZuVideNode *> Followers::findUnlinked(ZuVideNode *declaration)
{
    // Without a rule nothing follows it. That is asked first: the parent may hold 10,000 nodes.
    if (!(declaration->nodeClass() & NodeClasses::Members) || !declaration->hasModellingRule())
        return {};
    ZuVideNode *parent = declaration->modelParent();
    if (!parent || !Instantiator::isInstanceDeclaration(parent))
        return {};
    // Inheritors that already hold a linked follower need no search. The set also drops
    // duplicates, as inheritorsOf() can list a node both as unlinked and as a follower.
    QSet<const ZuVideNode *> done{ parent };
    for (const ZuVideNode *follower : of(declaration))
        done.insert(follower->modelParent());

    DeclaredPlaces places;
    QList<ZuVideNode *> found;
    for (const ZuVideNode *inheritor : inheritorsOf(parent)) {
        if (done.contains(inheritor) || !isInEditableModel(inheritor))
            continue;
        done.insert(inheritor);
        ZuVideNode *node
            = forwardTarget(inheritor, BaseNodeId::Aggregates, declaration->browseName());
        // The name may lead to a node that belongs to another parent, or to one of another class;
        // neither is a copy of the declaration.
        if (!node || node->modelParent() != inheritor
            || node->nodeClass() != declaration->nodeClass())
            continue;
        // This may be another declaration than the one asked about, for instance an override in a
        // subtype between the two.
        ZuVideNode *nearest = places.placeOf(node).nearest();
        m_lstMissingLinks.append(Link{ node, nearest });
        m_mapUnlinked[nearest].append(node);
        found.append(node);
    }
    return found;
}

QList<ZuVideNode *> Followers::inheritorsOf(ZuVideNode *holder)
{
    if (!(holder->nodeClass() & NodeClasses::Types)) {
        // Has to run before of(), which reads the map that this fills.
        const QList<ZuVideNode *> unlinked = findUnlinked(holder); // some follow a nearer one
        return unlinked + of(holder);
    }
    QList<ZuVideNode *> inheritors = Instantiator::findInstances(holder);
    for (const UaNodeId &id : ZuVideNode::allSubTypesOf(holder->nodeId(), false)) {
        if (ZuVideNode *subtype = ZuVideNode::findNode(id))
            inheritors.append(subtype);
    }
    return inheritors;
}
