/*
 * Adds four icon columns and an empty filler column to the text columns of a subclass. A column
 * number is turned into an action first, and action() then checks whether the row allows it.
 * flags() enables just the icons that pass this check, while data() draws them on each row but the
 * last, so an icon that can't be used is still there, but disabled.
 */
#include "definitionmodel.h"

#include "core/sharedicon.h"

using namespace Qt::StringLiterals;

DefinitionModel::DefinitionModel(int textColumns, QObject *parent)
    : AbstractNodeDocumentModel(parent)
    , m_iTextColumns(textColumns)
{}

DefinitionModel::Action DefinitionModel::actionOfColumn(int column) const
{
    // With four text columns, column 4 is Up and column 7 is Remove; columns 3 and 8 fall outside
    // and give NoAction.
    const int position = column - m_iTextColumns;
    return position >= Up && position <= Remove ? Action(position) : NoAction;
}

DefinitionModel::Action DefinitionModel::action(const QModelIndex &index) const
{
    const Action action = actionOfColumn(index.column());
    // Three entries and the empty row make four children, so lastEntry is 2: Up works in rows 1
    // and 2, Down in 0 and 1, Copy and Remove in 0 to 2. With the empty row alone it is -1, and no
    // row passes.
    const int lastEntry = childrenCount() - 2; // the empty row stays at the end
    const int first = action == Up ? 1 : 0;
    const int last = action == Down ? lastEntry - 1 : lastEntry;
    return index.parent().isValid() && index.row() >= first && index.row() <= last ? action
                                                                                   : NoAction;
}

void DefinitionModel::up(const QModelIndex &index)
{
    root()->moveUp(index.row());
    setModified(true);
}

void DefinitionModel::down(const QModelIndex &index)
{
    // Moving a row down is moving the next one up, so there must be a next row.
    up(index.siblingAtRow(index.row() + 1));
}

QList<int> DefinitionModel::smallColumns() const
{
    return { m_iTextColumns + Up, m_iTextColumns + Down, m_iTextColumns + Copy,
             m_iTextColumns + Remove };
}

int DefinitionModel::columnCount(const QModelIndex & /*parent*/) const
{
    return m_iTextColumns + NoAction + 1; // an empty one takes the room that is left
}

Qt::ItemFlags DefinitionModel::flags(const QModelIndex &index) const
{
    if (actionOfColumn(index.column()) != NoAction)
        return action(index) == NoAction ? Qt::NoItemFlags : Qt::ItemIsEnabled;
    if (index.column() >= m_iTextColumns)
        return Qt::ItemIsSelectable | Qt::ItemIsEnabled;
    return AbstractNodeDocumentModel::flags(index);
}

QVariant DefinitionModel::data(const QModelIndex &index, int role) const
{
    if (!index.parent().isValid())
        return {};
    if (index.column() < m_iTextColumns)
        return cellData(index, role);
    if (role != Qt::DecorationRole || AbstractModelNode::of(index)->isLast())
        return {};

    switch (actionOfColumn(index.column())) {
    case Up:
        return sharedIcon(u"up"_s);
    case Down:
        return sharedIcon(u"down"_s);
    case Copy:
        return copyIcon();
    case Remove:
        return removeIcon();
    case NoAction:
        break;
    }
    return {};
}

#include "moc_definitionmodel.cpp"
