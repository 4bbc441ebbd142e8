/*
 * Shows the tree around a node and keeps the nodes ticked in it in one list. setReferenceType()
 * fills the list from the node's outgoing references, setData() changes it and data() reads the
 * check state from it. Since ticks belong to nodes and not to rows, every change goes through
 * emitChanged(), which reaches all items of a node. The references themselves stay as they are.
 */
#include "uainformationmodeladditionalreference.h"

#include "nodes/zuvidenode.h"
#include "services/instances/instantiator.h"

#include <utility>

UaInformationModelAdditionalReference::UaInformationModelAdditionalReference(
    ZuVideNode *node, const UaNodeId &referenceType, QObject *parent)
    : UaInformationModel(nullptr, parent)
    , m_pNode(node)
{
    // Not before this body do virtual calls reach childNodes() of this class, which needs m_pNode.
    reset();
    setReferenceType(referenceType);
}

void UaInformationModelAdditionalReference::setReferenceType(const UaNodeId &referenceType)
{
    // The former ticks are kept so that their rows are redrawn, too: from A, B to B, C, the views
    // hear of A, B and C.
    const QList<QPointer<ZuVideNode>> former = std::exchange(m_lstSelected, {});
    const auto references
        = m_pNode ? m_pNode->outgoingReferences() : QList<QPointer<UaReference>>();
    for (const QPointer<UaReference> &reference : references) {
        if (reference->referenceType() == referenceType && reference->target())
            m_lstSelected.append(reference->target());
    }
    for (const QPointer<ZuVideNode> &node : former + m_lstSelected)
        emitChanged(node);
}

void UaInformationModelAdditionalReference::emitChanged(const ZuVideNode *node)
{
    // A ticked node may have been deleted since; its QPointer is null then.
    if (!node)
        return;
    for (const UaInformationModelNode *item : findExistingModelNode(node->nodeId()))
        emit dataChanged(indexOf(item), indexOf(item), { Qt::CheckStateRole });
}

QVariant UaInformationModelAdditionalReference::data(const QModelIndex &index, int role) const
{
    if (role != Qt::CheckStateRole || !node(index))
        return UaInformationModel::data(index, role);
    return m_lstSelected.contains(node(index)) ? Qt::Checked : Qt::Unchecked;
}

bool UaInformationModelAdditionalReference::setData(const QModelIndex &index, const QVariant &value,
                                                    int role)
{
    ZuVideNode *target = node(index);
    if (role != Qt::CheckStateRole || !target)
        return false;
    // Removing first keeps a node that is ticked twice from being listed twice. Any value but
    // Checked leaves it unticked.
    m_lstSelected.removeAll(target);
    if (value.toInt() == Qt::Checked)
        m_lstSelected.append(target);
    emitChanged(target);
    return true;
}

QList<ZuVideNode *>
UaInformationModelAdditionalReference::childNodes(const UaInformationModelNode &item) const
{
    // Only the root has no parent. Its single row is the topmost instance around the node.
    if (item.parent() || !m_pNode)
        return UaInformationModel::childNodes(item);
    return { Instantiator::topInstance(m_pNode) };
}

bool UaInformationModelAdditionalReference::isBranch(const UaReference &reference) const
{
    return ZuVideNode::isTypeOrSubtype(reference.referenceType(), BaseNodeId::Aggregates);
}

Qt::ItemFlags UaInformationModelAdditionalReference::nodeFlags(ZuVideNode *node) const
{
    return UaInformationModel::nodeFlags(node) | Qt::ItemIsUserCheckable;
}

#include "moc_uainformationmodeladditionalreference.cpp"
