/*
 * Reports selection changes as single indexes, once the base class has handled them; clearing the
 * selection is reported too.
 */
#include "treeviewbrowsenode.h"

TreeViewBrowseNode::TreeViewBrowseNode(QWidget *parent)
    : QTreeView(parent)
{}

void TreeViewBrowseNode::selectionChanged(const QItemSelection &selected,
                                          const QItemSelection &deselected)
{
    QTreeView::selectionChanged(selected, deselected);
    emit sigCurrentChanges(selected.indexes().value(0));
}

#include "moc_treeviewbrowsenode.cpp"
