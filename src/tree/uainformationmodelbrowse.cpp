/*
 * Takes all flags from nodes above a namespace limit: with limit 1, a node of namespace 2 can't
 * even be selected.
 */
#include "uainformationmodelbrowse.h"

#include "nodes/zuvidenode.h"

void UaInformationModelBrowse::setMaxNamespaceIndex(quint16 namespaceIndex)
{
    m_iMaxNamespaceIndex = namespaceIndex;
}

Qt::ItemFlags UaInformationModelBrowse::nodeFlags(ZuVideNode *node) const
{
    if (node->nodeId().namespaceIndex() > m_iMaxNamespaceIndex)
        return Qt::NoItemFlags;
    return UaInformationModel::nodeFlags(node);
}

#include "moc_uainformationmodelbrowse.cpp"
