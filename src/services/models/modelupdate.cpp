#include "modelupdate.h"

#include "nodes/awaitedreferences.h"
#include "nodes/formernodeids.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/renumbering.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/datatypes/datatypelayouts.h"
#include "services/models/modeldependencies.h"
#include "services/models/modifiednamespaces.h"

#include <QMap>
#include <QSet>

static QMap<UaNodeId, UaNodeId> newNodeIds(quint16 namespaceIndex, quint32 start, quint32 firstNew)
{
    QSet<quint32> used;
    QMap<UaNodeId, UaNodeId> newIds;
    quint32 next = firstNew;
    for (const ZuVideNode *node : nodesOfModel(namespaceIndex)) {
        const UaNodeId id = node->nodeId();
        if (id.identifierType() != UaNodeId::Numeric)
            continue;
        if (id.numeric() < start) {
            used.insert(id.numeric());
            continue;
        }
        while (used.contains(next) || AwaitedReferences::isReserved({ next, namespaceIndex }))
            ++next;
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
    if (!FormerNodeIds::lastNumbers(namespaceIndex).isEmpty()) // which the file remembers
        ModifiedNamespaces::createInstance()->namespaceMofified(namespaceIndex);
    changeNodeIds(namespaceIndex, newIds);
    FormerNodeIds::forget(namespaceIndex);
}

/// Whether files name the node elsewhere than in references, links and values: as the data type of
/// a field, say, or as the encoding of a structure.
static bool isNamedAsType(const ZuVideNode *node)
{
    return (node->nodeClass() & NodeClasses::Types)
        || node->typeDefinitionId() == BaseNodeId::DataTypeEncodingType;
}

static ModifiedNamespaceList modelsNaming(quint16 namespaceIndex,
                                          const QMap<UaNodeId, UaNodeId> &nodeIds)
{
    ModifiedNamespaceList models;
    models.addNamespace(namespaceIndex);
    bool haveTypes = false;
    for (auto it = nodeIds.keyBegin(); it != nodeIds.keyEnd(); ++it) {
        const ZuVideNode *node = ZuVideNode::findNode(*it);
        ModelDependencies::addReferringModels(node, models);
        haveTypes = haveTypes || isNamedAsType(node);
    }
    if (haveTypes) {
        for (const quint16 user : ModelDependencies::usedByModels(namespaceIndex))
            models.addNamespace(user);
    }
    ModelDependencies::addModelsWithValues(Renumbering(nodeIds), models);
    return models;
}

void ModelUpdate::changeNodeIds(quint16 namespaceIndex, const QMap<UaNodeId, UaNodeId> &newIds)
{
    if (newIds.isEmpty())
        return;
    const ModifiedNamespaceList changed = modelsNaming(namespaceIndex, newIds);
    DataTypeLayouts::keep(namespaceIndex);
    ZuVideNode::changeNodeIds(newIds);
    ModifiedNamespaces::createInstance()->namespacesModified(changed);
}

std::optional<quint16> ModelUpdate::lockedModelNaming(quint16 namespaceIndex,
                                                      const QMap<UaNodeId, UaNodeId> &newIds)
{
    if (newIds.isEmpty())
        return {};
    return ModelLocking::createInstace()->firstLocked(
        modelsNaming(namespaceIndex, newIds).namespaces());
}
