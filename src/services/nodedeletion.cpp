#include "nodedeletion.h"

#include "project/modellocking.h"
#include "services/declarationlinks.h"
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
    QList<ZuVideNode *> nodes{ node };
    nodes += Instantiator::childNodes(node);
    for (const QPointer<ZuVideNode> &child : node->modelChildrenAll()) {
        if (!nodes.contains(child)) // some are held by other kinds of reference
            nodes.append(child);
    }
    nodes += DeclarationLinks::releaseFollowers(nodes);
    const QList<QPointer<ZuVideNode>> going(nodes.cbegin(), nodes.cend());
    for (const QPointer<ZuVideNode> &doomed : going)
        delete doomed; // some go with their parents
}
