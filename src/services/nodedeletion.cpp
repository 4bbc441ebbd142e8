#include "nodedeletion.h"

#include "nodes/formernodeids.h"
#include "project/modellocking.h"
#include "services/declarationlinks.h"
#include "services/instantiator.h"

#include <QSet>

#include <algorithm>

bool NodeDeletion::mayGoWithHolders(const UaReference *reference)
{
    const quint16 model = reference->targetNodeId().namespaceIndex();
    return reference->createsAddressSpace() && model >= reference->sourceNodeId().namespaceIndex()
        && ModelLocking::createInstace()->canEditModel(model);
}

bool NodeDeletion::belongsElsewhere(const UaReference *reference)
{
    const ZuVideNode *child = reference->target();
    if (const ZuVideNode *parent = child->modelParent())
        return parent != reference->source();
    return std::ranges::any_of(child->references(), [&](const QPointer<UaReference> &other) {
        return other->target() == child && other->source() != reference->source()
            && other->createsAddressSpace();
    });
}

bool NodeDeletion::goesWithHolder(const UaReference *reference)
{
    const ZuVideNode *child = reference->target();
    return child && reference->createsAddressSpace()
        && (child->hasModelParent() || mayGoWithHolders(reference)) && !belongsElsewhere(reference);
}

/// Whether the target has no place but below these nodes.
static bool isHeldByThese(const UaReference *reference, const QSet<const ZuVideNode *> &nodes)
{
    const ZuVideNode *child = reference->target();
    return std::ranges::all_of(child->references(), [&](const QPointer<UaReference> &other) {
        return other->target() != child || !other->createsAddressSpace()
            || nodes.contains(other->source());
    });
}

QList<ZuVideNode *> NodeDeletion::withChildren(ZuVideNode *node)
{
    QList<ZuVideNode *> nodes;
    QSet<const ZuVideNode *> held;
    const auto add = [&](ZuVideNode *found) {
        if (!held.contains(found))
            nodes.append(found);
        held.insert(found);
    };
    const auto addWithChildren = [&](ZuVideNode *found) {
        add(found);
        std::ranges::for_each(Instantiator::childNodes(found), add);
        std::ranges::for_each(found->modelChildrenAll(), add); // held by other kinds of reference
    };
    addWithChildren(node);
    for (qsizetype before = 0; before != nodes.size();) { // what several of them hold together
        before = nodes.size();
        QSet<const ZuVideNode *> others; // thousands may hold the same node
        for (qsizetype i = 0; i < nodes.size(); ++i) {
            for (const QPointer<UaReference> &reference : nodes.at(i)->outgoingReferences()) {
                ZuVideNode *child = reference->target();
                if (!child || child->hasModelParent() || held.contains(child)
                    || others.contains(child) || !mayGoWithHolders(reference))
                    continue;
                if (isHeldByThese(reference, held))
                    addWithChildren(child);
                else
                    others.insert(child);
            }
        }
    }
    return nodes;
}

void NodeDeletion::deleteWithChildren(ZuVideNode *node)
{
    QList<ZuVideNode *> nodes = withChildren(node);
    nodes += DeclarationLinks::releaseFollowers(nodes);
    deleteNodes({ nodes.cbegin(), nodes.cend() });
}

void NodeDeletion::deleteNodes(const QList<QPointer<ZuVideNode>> &nodes)
{
    for (const ZuVideNode *node : nodes) {
        if (node)
            FormerNodeIds::remember(node);
    }
    for (const QPointer<ZuVideNode> &node : nodes)
        delete node; // some go with their parents
}
