/*
 * Presents an array as a tree of two levels: one top row, and below its first column the entries
 * with an empty row at the end. Each index carries a pointer, to m_root for the top row and to the
 * node for an entry, and isEntry() tells the two apart by it. A click on an icon goes through
 * sltClicked() to a move or a removal, which changes m_root between Qt's begin and end calls and
 * then emits valueChanged(). Subclasses supply the values and their display.
 */
#include "arraymodel.h"

#include "core/sharedicon.h"
#include "core/uanodeid.h"

using namespace Qt::StringLiterals;

namespace {

QVariant buttonIcon(int column)
{
    switch (column) {
    case ArrayModel::UpColumn:
        return sharedIcon(u"up"_s);
    case ArrayModel::DownColumn:
        return sharedIcon(u"down"_s);
    case ArrayModel::RemoveColumn:
        return sharedIcon(u"delete"_s);
    default:
        return {};
    }
}

} // namespace

QModelIndex ArrayModel::index(int row, int column, const QModelIndex &parent) const
{
    if (!hasIndex(row, column, parent))
        return {};
    return createIndex(row, column, parent.isValid() ? entry(row) : &m_root);
}

QModelIndex ArrayModel::parent(const QModelIndex &index) const
{
    return isEntry(index) ? rootIndex() : QModelIndex();
}

int ArrayModel::rowCount(const QModelIndex &parent) const
{
    if (!parent.isValid())
        return 1;
    return parent.column() == ValueColumn && !isEntry(parent) ? m_root.childrenCount() : 0;
}

int ArrayModel::columnCount(const QModelIndex & /*parent*/) const
{
    return ColumnCount;
}

Qt::ItemFlags ArrayModel::flags(const QModelIndex &index) const
{
    if (!index.isValid() || !isEnabled(index.row(), index.column()))
        return {};
    Qt::ItemFlags flags = Qt::ItemIsSelectable | Qt::ItemIsEnabled;
    return flags.setFlag(Qt::ItemIsEditable, index.column() == ValueColumn);
}

QVariant ArrayModel::data(const QModelIndex &index, int role) const
{
    if (!isEntry(index))
        return {};
    switch (role) {
    case Qt::DisplayRole:
        return index.column() == ValueColumn ? displayData(index) : QVariant();
    case Qt::DecorationRole:
        return buttonIcon(index.column());
    case DataTypeRole:
        return dataType().toString();
    case ValueRole:
        return QVariant::fromValue(value(index.row()));
    default:
        return {};
    }
}

bool ArrayModel::setData(const QModelIndex &index, const QVariant &value, int role)
{
    if (!isEntry(index) || role != ValueRole)
        return false;
    // An edit ends the state that removing the only entry left behind.
    m_bEmptied = false;
    setValue(index.row(), value.value<UaValue>());
    emit dataChanged(index, index);
    emit valueChanged();
    return true;
}

QVariant ArrayModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (section == ValueColumn && orientation == Qt::Horizontal && role == Qt::DisplayRole)
        return tr("Value");
    return {};
}

void ArrayModel::sltClicked(const QModelIndex &index)
{
    if (!isEntry(index) || !isEnabled(index.row(), index.column()))
        return;
    if (index.column() == UpColumn)
        sltUp(index);
    else if (index.column() == DownColumn)
        sltDown(index);
    else if (index.column() == RemoveColumn) {
        // Worked out before the removal, which shortens the array and emits valueChanged(), so
        // that a receiver can already ask isEmptied().
        m_bEmptied = arrayLength() == 1;
        sltRemoveChild(index);
    }
}

void ArrayModel::sltUp(const QModelIndex &index)
{
    moveUp(index.row());
}

void ArrayModel::sltDown(const QModelIndex &index)
{
    // Moving down is moving the next one up: row 1 going down swaps rows 2 and 1.
    moveUp(index.row() + 1);
}

void ArrayModel::sltRemoveChild(const QModelIndex &index)
{
    const int row = index.row();
    beginRemoveRows(rootIndex(), row, row);
    m_root.remove(row);
    endRemoveRows();
    emit valueChanged();
}

bool ArrayModel::isEntry(const QModelIndex &index) const
{
    return index.isValid() && index.constInternalPointer() != &m_root;
}

bool ArrayModel::isEnabled(int row, int column) const
{
    switch (column) {
    case UpColumn:
        // With three entries, rows 1 and 2 can go up and rows 0 and 1 down; row 3, the empty one,
        // can do neither, nor be removed.
        return row > 0 && row < arrayLength();
    case DownColumn:
        return row + 1 < arrayLength();
    case RemoveColumn:
        return row < arrayLength();
    default:
        return true;
    }
}

void ArrayModel::moveUp(int row)
{
    // Qt's target is the row in front of which the moved one lands, so row - 1 means one step up.
    // The row must be at least 1.
    beginMoveRows(rootIndex(), row, row, rootIndex(), row - 1);
    m_root.swap(row, row - 1);
    endMoveRows();
    emit valueChanged();
}

#include "moc_arraymodel.cpp"
