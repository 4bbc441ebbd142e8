/*
 * Gives nodes new NodeIds, one by one or by whole namespaces, and rewrites what names them. The
 * entry methods collect the affected nodes, build a Renumbering from the old and new values and
 * hand both to renumber(). That rewrites node contents first, then the registry and the NodeIds
 * themselves, then the references, and at the end drops derived data and announces changed data
 * types. When single NodeIds change, FormerNodeIds has to see a node before renumber() and the new
 * ids after it.
 */
#include "core/daabstractencoding.h"
#include "documentation/nodedocumentation.h"
#include "nodes/awaitedreferences.h"
#include "nodes/datatypeidchangedsignaler.h"
#include "nodes/formernodeids.h"
#include "nodes/nodesofmodel.h"
#include "nodes/referencelist.h"
#include "nodes/renumbering.h"
#include "nodes/typehierarchy.h"
#include "nodes/uadatatype.h"

// Nodes get other NodeIds, and everything that names them follows.

/// A definition is named like its data type and follows it into another namespace.
static void moveDefinition(const ZuVideNode *node, quint16 newNamespace)
{
    if (node->nodeClass() != ZuVideNode::DataType)
        return;
    DaAbstractEncoding *definition = static_cast<const UaDataType *>(node)->definition();
    // Compares with the NodeId the node still has, so this must run before renumber(). With a node
    // in namespace 2 going to 5, a definition named in 2 goes to 5 and one named in 0 stays.
    if (definition && definition->name().namespaceIndex() == node->nodeId().namespaceIndex())
        definition->setNamespaceIndex(newNamespace);
}

void ZuVideNode::changeNodeIds(const QMap<UaNodeId, UaNodeId> &newIds)
{
    QList<ZuVideNode *> nodes;
    for (auto it = newIds.cbegin(); it != newIds.cend(); ++it) {
        ZuVideNode *node = findNode(it.key());
        // An unknown NodeId yields no node to move, but its pair stays in newIds, so Renumbering
        // still gets it.
        if (!node)
            continue;
        moveDefinition(node, it.value().namespaceIndex());
        FormerNodeIds::remember(node);
        nodes.append(node);
    }
    renumber(nodes, Renumbering(newIds));
    FormerNodeIds::followParents(newIds);
}

void ZuVideNode::changeNodeId(const UaNodeId &nodeId)
{
    moveDefinition(this, nodeId.namespaceIndex());
    if (m_nodeId.isNull())
        return ZuVideNode::setNodeId(nodeId); // nothing names it yet
    const QMap<UaNodeId, UaNodeId> newIds{ { m_nodeId, nodeId } };
    FormerNodeIds::remember(this);
    renumber({ this }, Renumbering(newIds));
    FormerNodeIds::followParents(newIds);
}

void ZuVideNode::changeNamespaceIndexes(const QMap<quint16, quint16> &newIndexes)
{
    QList<ZuVideNode *> nodes;
    // Collected before anything changes, so a swap such as 2 to 3 and 3 to 2 finds the nodes of
    // both models by their old indexes.
    for (auto it = newIndexes.cbegin(); it != newIndexes.cend(); ++it)
        nodes.append(nodesOfModel(it.key()));
    renumber(nodes, Renumbering(newIndexes));
    FormerNodeIds::followNamespaces(newIndexes);
}

void ZuVideNode::renumber(const QList<ZuVideNode *> &nodes, const Renumbering &renumbering)
{
    for (const QPointer<ZuVideNode> &node : std::as_const(ms_mapAllNodes)) {
        if (node)
            node->renumberContent(renumbering);
    }

    // All leave before the first one enters: new NodeIds may be old ones of other nodes.
    for (ZuVideNode *node : nodes)
        node->leaveRegistry();
    QMap<UaNodeId, UaNodeId> newDataTypeIds;
    for (ZuVideNode *node : nodes) {
        // Copied first, as apply() changes m_nodeId in place and the data type signal needs both
        // values.
        const UaNodeId oldId = node->m_nodeId;
        renumbering.apply(node->m_nodeId);
        node->enterRegistry();
        if (node->nodeClass() == DataType)
            newDataTypeIds.insert(oldId, node->m_nodeId);
    }

    for (const QPointer<ZuVideNode> &node : std::as_const(ms_mapAllNodes)) {
        if (node)
            node->renumberReferences(renumbering);
    }
    AwaitedReferences::renumber(renumbering);
    ReferenceList::identifiersChanged();
    TypeHierarchy::forget();
    // Comes last so that receivers meet nodes and references that already have their new NodeIds.
    for (auto it = newDataTypeIds.cbegin(); it != newDataTypeIds.cend(); ++it)
        DataTypeIdChangedSignaler::createInstance()->changeDataTypeId(it.key(), it.value());
}

/// Changes nothing but NodeIds and namespaces: whatever names a node keeps naming it.
void ZuVideNode::renumberContent(const Renumbering &renumbering)
{
    renumbering.apply(m_browseName);
    renumbering.apply(m_dataTypeId);
    renumbering.apply(m_value);
    if (m_pDocumentation) {
        UaQualifiedName group = m_pDocumentation->group();
        if (renumbering.apply(group))
            m_pDocumentation->setGroup(group);
    }
    if (nodeClass() == DataType) {
        if (DaAbstractEncoding *definition = static_cast<UaDataType *>(this)->definition())
            renumbering.applyToDefinition(definition);
    }
}

void ZuVideNode::renumberReferences(const Renumbering &renumbering)
{
    // With the swap 2 to 3 and 3 to 2, a reference changed from both its ends would be back at the
    // old values.
    for (qsizetype i = 0; i < m_references.size(); ++i) {
        UaReference *reference = m_references.at(i);
        // Each is changed once: by its source, or by its target when the source does not list it.
        if (!reference || (reference->m_pSource != this && reference->m_iPositionAtSource >= 0))
            continue;
        reference->changePendingIds(renumbering);
        renumbering.apply(reference->m_referenceType);
    }
    for (qsizetype i = 0; i < m_internalReferences.size(); ++i) {
        InternalReference *link = m_internalReferences.at(i);
        if (link && (!link->m_pSource || link->m_pSource == this))
            link->changePendingIds(renumbering);
    }
}
