/*
 * Keeps both ids of a reference itself, so that its row can show them without the target node.
 */
#include "awaitedreferencenode.h"

AwaitedReferenceNode::AwaitedReferenceNode(quint16 namespaceIndex, const UaNodeId &referenceTypeId,
                                           const UaNodeId &targetId)
    : ReferenceNode(namespaceIndex, ZuVideNode::findNode(referenceTypeId))
    , m_referenceTypeId(referenceTypeId)
    , m_targetId(targetId)
{}

QString AwaitedReferenceNode::typeText() const
{
    // Without a type node there is no name to show, so the id stands in.
    return refType() ? ReferenceNode::typeText() : m_referenceTypeId.toString();
}

Qt::ItemFlags AwaitedReferenceNode::flags(const QModelIndex &index) const
{
    // Leaves out ItemIsEditable up to TargetColumn.
    return index.column() <= TargetColumn ? Qt::ItemIsSelectable | Qt::ItemIsEnabled
                                          : ReferenceNode::flags(index);
}
