#include "nodedeletion.h"

#include "project/modellocking.h"
#include "services/instantiator.h"

#include <algorithm>

bool NodeDeletion::mayGoWithHolders(const UaReference *reference)
{
    const quint16 model = reference->targetNodeId().namespaceIndex();
    return reference->createsAddressSpace() && model >= reference->sourceNodeId().namespaceIndex()
        && ModelLocking::createInstace()->canEditModel(model);
}

bool NodeDeletion::goesWithHolder(const UaReference *reference)
{
    const ZuVideNode *child = reference->target();
    if (!child || !reference->createsAddressSpace())
        return false;
    if (const ZuVideNode *parent = child->modelParent())
        return parent == reference->source();

    if (!mayGoWithHolders(reference))
        return false;
    return std::ranges::none_of(child->references(), [&](const QPointer<UaReference> &other) {
        return other != reference && other->target() == child && other->createsAddressSpace();
    });
}

void NodeDeletion::deleteWithChildren(ZuVideNode *node)
{
    QList<QPointer<ZuVideNode>> nodes{ node };
    for (ZuVideNode *child : Instantiator::childNodes(node))
        nodes.append(child);
    for (const QPointer<ZuVideNode> &doomed : std::as_const(nodes))
        delete doomed; // some go with their parents
}
