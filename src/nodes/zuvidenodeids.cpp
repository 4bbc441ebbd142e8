#include "core/changeextensionobjects.h"
#include "core/uaextensionobject.h"
#include "nodes/referencelist.h"
#include "nodes/typehierarchy.h"
#include "nodes/uadatatype.h"

// Nodes get other NodeIds, and everything that names them follows.

/// A body that is not decoded names its encoding.
static bool changeEncodingId(UaExtensionObject &object, const QMap<UaNodeId, UaNodeId> &newIds)
{
    if (object.encoding() != UaExtensionObject::BinaryEncoding
        && object.encoding() != UaExtensionObject::XmlEncoding)
        return false;
    const auto newId = newIds.constFind(object.identifier());
    if (newId == newIds.constEnd())
        return false;
    object.setIdentifier(*newId);
    return true;
}

void ZuVideNode::changeNodeIds(const QMap<UaNodeId, UaNodeId> &newIds)
{
    QList<ZuVideNode *> nodes;
    for (auto it = newIds.cbegin(); it != newIds.cend(); ++it) {
        if (ZuVideNode *node = findNode(it.key()))
            nodes.append(node);
    }
    // All leave before the first one enters: new NodeIds may be old ones of other nodes.
    for (ZuVideNode *node : std::as_const(nodes))
        node->leaveRegistry();
    QMap<UaNodeId, UaNodeId> newDataTypeIds;
    for (ZuVideNode *node : std::as_const(nodes)) {
        const UaNodeId oldId = node->m_nodeId;
        node->m_nodeId = newIds.value(oldId);
        node->enterRegistry();
        if (node->nodeClass() == DataType)
            newDataTypeIds.insert(oldId, node->m_nodeId);
    }

    for (const QPointer<ZuVideNode> &node : std::as_const(ms_mapAllNodes)) {
        if (!node)
            continue;
        node->changeReferences(newIds);
        changeExtensionObjects(node->m_value, [&newIds](UaExtensionObject &object) {
            return changeEncodingId(object, newIds);
        });
    }
    ReferenceList::identifiersChanged();
    TypeHierarchy::forget();
    if (!newDataTypeIds.isEmpty())
        UaDataType::replaceDataTypeIds(newDataTypeIds);
}

void ZuVideNode::changeReferences(const QMap<UaNodeId, UaNodeId> &newIds)
{
    for (qsizetype i = 0; i < m_references.size(); ++i) {
        UaReference *reference = m_references.at(i);
        // Each reference is changed once, from the first of its ends that lists it.
        if (!reference || (reference->m_pSource && reference->m_pSource != this))
            continue;
        reference->changePendingIds(newIds);
        const auto it = newIds.constFind(reference->m_referenceType);
        if (it != newIds.constEnd())
            reference->m_referenceType = *it;
    }
    for (qsizetype i = 0; i < m_internalReferences.size(); ++i) {
        InternalReference *link = m_internalReferences.at(i);
        if (link && link->sourceNodeId() == m_nodeId)
            link->changePendingIds(newIds);
    }
}
