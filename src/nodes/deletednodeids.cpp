/*
 * Remembers in two file-wide containers which node ids were deleted and where nodes with numeric
 * ids stood, so that nextNodeId() can give a node made again at the same place its former id.
 * rememberPlaces() has to run while the nodes still exist; clear() forgets both.
 */
#include "deletednodeids.h"

#include "core/uanodeidhash.h"
#include "nodes/awaitedreferences.h"

#include <QSet>

#include <tuple>

namespace {

/// Namespace, class, parent and name.
using FormerPlace = std::tuple<quint16, int, UaNodeId, QString>;

QSet<UaNodeId> s_setDeleted;
QMap<FormerPlace, UaNodeId> s_mapPlaces;

} // namespace

void DeletedNodeIds::add(const UaNodeId &id)
{
    s_setDeleted.insert(id);
}

bool DeletedNodeIds::contains(const UaNodeId &id)
{
    return s_setDeleted.contains(id);
}

void DeletedNodeIds::rememberPlaces(const QList<QPointer<ZuVideNode>> &nodes)
{
    for (const QPointer<ZuVideNode> &node : nodes) {
        if (!node || node->nodeId().identifierType() != UaNodeId::Numeric)
            continue;
        const ZuVideNode *parent = node->modelParent();
        // A later node with the same place replaces the former entry.
        s_mapPlaces.insert({ node->nodeId().namespaceIndex(), node->nodeClass(),
                             parent ? parent->nodeId() : UaNodeId(), node->browseName().name() },
                           node->nodeId());
    }
}

UaNodeId DeletedNodeIds::nextNodeId(ZuVideNode::NodeClass nodeClass, quint16 namespaceIndex,
                                    const UaNodeId &parentId, const QString &name)
{
    // An unknown place gives a null id, and a former id may no longer be free; both cases lead to
    // a fresh one.
    const UaNodeId former = s_mapPlaces.value({ namespaceIndex, nodeClass, parentId, name });
    return !former.isNull() && AwaitedReferences::isFreeNodeId(former)
        ? former
        : ZuVideNode::nextNodeId(nodeClass, namespaceIndex);
}

void DeletedNodeIds::clear()
{
    s_setDeleted.clear();
    s_mapPlaces.clear();
}
