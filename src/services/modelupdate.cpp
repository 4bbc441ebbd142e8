/*
 * Renumbers the numeric NodeIds of one model and marks the models this affects. newNodeIds() only
 * plans the mapping from old to new; changeNodeIds() collects the affected models, applies the
 * mapping and reports the changes, in that order.
 */
#include "modelupdate.h"

#include "nodes/awaitedreferences.h"
#include "nodes/modelnodes.h"
#include "nodes/renumbering.h"
#include "nodes/zuvidenode.h"
#include "services/modeldependencies.h"
#include "services/modifiednamespaces.h"

#include <QMap>
#include <QSet>

static QMap<UaNodeId, UaNodeId> newNodeIds(quint16 namespaceIndex, quint32 start, quint32 firstNew)
{
    QSet<quint32> used;
    QMap<UaNodeId, UaNodeId> newIds;
    quint32 next = firstNew;
    for (const ZuVideNode *node : modelNodes(namespaceIndex)) {
        const UaNodeId id = node->nodeId();
        if (id.identifierType() != UaNodeId::Numeric)
            continue;
        // Numbers below the start are kept and block their place, so modelNodes() has to deliver
        // them before the nodes to renumber. With start 10, first number 1 and nodes 1, 3, 10 and
        // 12, node 10 becomes 2 and node 12 becomes 4.
        if (id.numeric() < start) {
            used.insert(id.numeric());
            continue;
        }
        while (used.contains(next) || AwaitedReferences::isReserved({ next, namespaceIndex }))
            ++next;
        // A node that already has the right number stays out of the map; an empty map later means
        // that no model is marked.
        if (next != id.numeric())
            newIds.insert(id, UaNodeId(next, namespaceIndex));
        ++next;
    }
    return newIds;
}

void ModelUpdate::compressModel(quint16 namespaceIndex, quint32 startIdentifier,
                                GapsHandling gapsHandling)
{
    const quint32 firstNew = gapsHandling == FromOne ? 1 : startIdentifier;
    const QMap<UaNodeId, UaNodeId> newIds = newNodeIds(namespaceIndex, startIdentifier, firstNew);
    changeNodeIds(namespaceIndex, newIds);
}

void ModelUpdate::changeNodeIds(quint16 namespaceIndex, const QMap<UaNodeId, UaNodeId> &newIds)
{
    if (newIds.isEmpty())
        return;
    ModifiedNamespaceList changed;
    changed.addNamespace(namespaceIndex);
    for (const quint16 user : ModelDependencies::usedByModels(namespaceIndex))
        changed.addNamespace(user);
    // Has to happen before the renumbering, as the nodes are looked up by their old ids.
    for (auto it = newIds.keyBegin(); it != newIds.keyEnd(); ++it)
        ModelDependencies::addReferringModels(ZuVideNode::findNode(*it), changed);
    ModelDependencies::addModelsWithValues(Renumbering(newIds), changed);

    ZuVideNode::changeNodeIds(newIds);
    ModifiedNamespaces::createInstance()->namespacesModified(changed);
}
