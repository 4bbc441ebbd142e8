/*
 * Sets the font of a node's row to bold when the node's namespace is not among the permanently
 * locked models, and to plain otherwise, which includes rows that have no node.
 */
#include "boldnodesdelegate.h"

#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "tree/uainformationmodel.h"

void BoldNodesDelegate::initStyleOption(QStyleOptionViewItem *option,
                                        const QModelIndex &index) const
{
    QStyledItemDelegate::initStyleOption(option, index);
    const ZuVideNode *node = UaInformationModel::node(index);
    const bool isOwn = node
        && !ModelLocking::createInstace()->permanentlyLockedModels().contains(
            node->nodeId().namespaceIndex());
    option->font.setBold(isOwn);
}

#include "moc_boldnodesdelegate.cpp"
