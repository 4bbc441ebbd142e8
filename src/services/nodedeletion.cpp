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

QList<ZuVideNode *> NodeDeletion::withChildren(ZuVideNode *node)
{
    QList<ZuVideNode *> nodes{ node };
    nodes += Instantiator::childNodes(node);
    const QSet<const ZuVideNode *> held(nodes.cbegin(), nodes.cend());
    for (const QPointer<ZuVideNode> &child : node->modelChildrenAll()) {
        if (!held.contains(child)) // some are held by other kinds of reference
            nodes.append(child);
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
