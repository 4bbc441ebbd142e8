/*
 * Presents the tree of rows to Qt's views. Each index carries a pointer to its row, so
 * AbstractModelNode::of() leads from index to row and indexOf() leads back. The methods that add
 * or remove rows leave the work and its announcement to the parent row, and then mark the table as
 * modified.
 */
#include "abstractnodedocumentmodel.h"

#include "core/sharedicon.h"
#include "widgets/wrongtexts.h"

using namespace Qt::StringLiterals;

AbstractNodeDocumentModel::AbstractNodeDocumentModel(QObject *parent)
    : QAbstractItemModel(parent)
{
    // The other rows reach the model through their parents, so this has to be set before rows are
    // added for them to be announced.
    m_root.m_pModel = this;
}

void AbstractNodeDocumentModel::setModified(bool modified)
{
    // The flag is set before the signal, so receivers already see the new state. Clearing it emits
    // nothing.
    m_bModified = modified;
    if (modified)
        emit sigModified();
}

QModelIndex AbstractNodeDocumentModel::indexOf(const AbstractModelNode *row, int column) const
{
    // The row number is read at this moment, so an index that is kept can go stale when rows come
    // or go.
    return row ? createIndex(row->row(), column, row) : QModelIndex();
}

void AbstractNodeDocumentModel::addModelNode(AbstractModelNode *row, const QModelIndex &parent,
                                             int position)
{
    AbstractModelNode *parentRow = AbstractModelNode::of(parent);
    if (!parentRow)
        return;
    // A negative position appends after the last row here, unlike in addModelNodeToRoot().
    parentRow->insertNode(row, position < 0 ? parentRow->rows() : position);
    setModified(true);
}

void AbstractNodeDocumentModel::addModelNodeToRoot(AbstractModelNode *row, int position)
{
    // With five rows, -1 becomes 4, and the empty row moves on to 5.
    m_root.insertNode(row, position < 0 ? m_root.rows() + position : position);
    setModified(true);
}

AbstractModelNode *AbstractNodeDocumentModel::addCopyOf(AbstractModelNode *row)
{
    AbstractModelNode *copy = row->nextNode(row->nextName());
    addModelNode(copy, indexOf(row->parentNode()), row->parentNode()->rows() - 1);
    // The indexes are made only after the insertion, because the copy has no place in the table
    // before it. The row itself needs a parent.
    WrongTexts::of(this)->copyRow(indexOf(row), indexOf(copy));
    return copy;
}

void AbstractNodeDocumentModel::removeModelNode(const QModelIndex &index)
{
    const AbstractModelNode *row = AbstractModelNode::of(index);
    // The root has no parent and is refused here; as a member of the model it must never be
    // deleted.
    if (!row || !row->parentNode())
        return;
    row->parentNode()->deleteNodes(row->row(), 1);
    setModified(true);
}

void AbstractNodeDocumentModel::removeChildren()
{
    // A lone row is the empty one, so there is nothing to delete and the table is not marked.
    if (m_root.rows() < 2)
        return;
    m_root.deleteNodes(0, m_root.rows() - 1);
    setModified(true);
}

QModelIndex AbstractNodeDocumentModel::index(int row, int column, const QModelIndex &parent) const
{
    if (!parent.isValid())
        return createIndex(row, column, &m_root);
    // A row number outside the list gives a null row, and so an invalid index.
    return indexOf(AbstractModelNode::of(parent)->at(row), column);
}

QModelIndex AbstractNodeDocumentModel::parent(const QModelIndex &index) const
{
    const AbstractModelNode *row = AbstractModelNode::of(index);
    // The root has no parent row, which makes its parent index invalid and the root top-level.
    return row ? indexOf(row->parentNode()) : QModelIndex();
}

int AbstractNodeDocumentModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? AbstractModelNode::of(parent)->rows() : 1;
}

bool AbstractNodeDocumentModel::hasChildren(const QModelIndex &parent) const
{
    return parent.isValid() && rowCount(parent) > 0;
}

Qt::ItemFlags AbstractNodeDocumentModel::flags(const QModelIndex &index) const
{
    return index.isValid() ? AbstractModelNode::of(index)->flags(index) : Qt::NoItemFlags;
}

QVariant AbstractNodeDocumentModel::headerData(int section, Qt::Orientation orientation,
                                               int role) const
{
    if (orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return {};
    // Sections beyond the titles yield an empty string, which is turned into an invalid QVariant.
    const QString title = columnTitles().value(section);
    return title.isEmpty() ? QVariant() : title;
}

QVariant AbstractNodeDocumentModel::copyIcon()
{
    return sharedIcon(u"add"_s);
}

QVariant AbstractNodeDocumentModel::removeIcon()
{
    return sharedIcon(u"delete"_s);
}

#include "moc_abstractnodedocumentmodel.cpp"
