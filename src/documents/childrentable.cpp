/*
 * Turns clicks on the icon columns of the children table into changes of its tree model: copying a
 * row, removing or emptying it, or unfolding the arguments of a Method. The functions that take
 * rows work on the same model. Of these, rows() copes with having no model, while the others need
 * one to be set.
 */
#include "childrentable.h"

#include "tables/abstractnodedocumentmodel.h"
#include "tables/argumentnode.h"
#include "tables/modelnode.h"

ChildrenTable::ChildrenTable(QWidget *parent)
    : DocumentTable(parent)
{
    setDragDropMode(DragDrop);
    connect(this, &QTreeView::clicked, this, &ChildrenTable::sltClicked);
}

QList<ModelNode *> ChildrenTable::rows() const
{
    return tableModel() ? tableModel()->children<ModelNode>() : QList<ModelNode *>();
}

void ChildrenTable::appendRow(ModelNode *row)
{
    row->markFilled();
    tableModel()->addModelNodeToRoot(row, -1);
}

void ChildrenTable::insertRow(ModelNode *row, int position)
{
    row->markFilled();
    tableModel()->addModelNodeToRoot(row, position);
}

void ChildrenTable::removeRow(ModelNode *row)
{
    tableModel()->removeModelNode(tableModel()->indexOf(row));
}

bool ChildrenTable::isRemovable(ModelNode *row) const
{
    return isClickable(tableModel()->indexOf(row, ModelNode::RemoveColumn));
}

void ChildrenTable::replaceRow(ModelNode *row, ModelNode *by)
{
    // The new row goes in at the old one's position first, while row->row() still tells it;
    // removeRow() then looks the old one up anew, as it has shifted.
    tableModel()->addModelNodeToRoot(by, row->row());
    removeRow(row);
}

void ChildrenTable::sltClicked(const QModelIndex &index)
{
    if (!AbstractModelNode::of<ModelNode>(index) && !AbstractModelNode::of<ArgumentNode>(index))
        return;
    if (index.column() == ModelNode::CopyColumn && isClickable(index))
        addChild(index);
    else if (index.column() == ModelNode::RemoveColumn && isClickable(index))
        removeChild(index);
    else if (index.column() == ModelNode::ArgumentsColumn)
        showArguments(index);
}

void ChildrenTable::addChild(const QModelIndex &index)
{
    AbstractModelNode *row = AbstractModelNode::of(index);
    if (!row)
        return;
    // A row without a next name is not copied but becomes the current one itself.
    AbstractModelNode *current = row->nextName().isEmpty() ? row : tableModel()->addCopyOf(row);
    setCurrentIndex(tableModel()->indexOf(current, row->defaultEditor()));
}

void ChildrenTable::removeChild(const QModelIndex &index)
{
    AbstractModelNode *row = AbstractModelNode::of(index);
    // A last row is not deleted: it is emptied when it is also the first and has a name, and
    // otherwise left as it is.
    if (!row->isLast()) {
        tableModel()->removeModelNode(index);
    } else if (row->row() == 0 && !row->name().isEmpty()) { // the only row stays, empty
        if (auto *child = AbstractModelNode::of<ModelNode>(index)) {
            child->setNodeClass(ZuVideNode::NoClass);
            child->setName({});
        } else {
            AbstractModelNode::of<ArgumentNode>(index)->setName({});
        }
        setModified(true);
    }
}

void ChildrenTable::showArguments(const QModelIndex &index)
{
    const auto *row = AbstractModelNode::of<ModelNode>(index);
    if (!row || !row->isOfClass(ZuVideNode::Method))
        return;
    const QModelIndex method = tableModel()->indexOf(row);
    // The Method's own row decides for both groups, so one click shows or hides all arguments,
    // even when a group was folded by itself.
    const bool open = !isExpanded(method);
    setExpanded(method, open);
    for (const int group : { ModelNode::Input, ModelNode::Output })
        setExpanded(tableModel()->index(group, 0, method), open);
}

#include "moc_childrentable.cpp"
