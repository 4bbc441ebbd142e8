#include "valuetreeview.h"

#include "widgets/taborder.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>
#include <QMouseEvent>

#include <algorithm>
#include <utility>

ValueTreeView::ValueTreeView(QWidget *parent)
    : CellTree(parent)
{
    setVerticalScrollMode(ScrollPerPixel); // for tall editors
    header()->setStretchLastSection(false);
}

QSize ValueTreeView::minimumSizeHint() const
{
    return { QTreeView::minimumSizeHint().width(), neededHeight() };
}

void ValueTreeView::updateGeometries()
{
    QTreeView::updateGeometries();
    const int needed = neededHeight();
    if (std::exchange(m_iNeededHeight, needed) != needed)
        updateGeometry();
}

void ValueTreeView::focusInEvent(QFocusEvent *event)
{
    CellTree::focusInEvent(event);
    if (!model())
        return;
    if (comesByTab(event)) {
        const QModelIndex cell = outermostCell(event->reason() == Qt::TabFocusReason);
        if (cell.isValid() && cell != currentIndex())
            setCurrentIndex(cell);
        else if (cell.isValid())
            edit(cell);
    } else if (event->reason() == Qt::OtherFocusReason
               && !currentIndex().flags().testFlag(Qt::ItemIsEditable)) {
        // A table has opened the cell in which this view stands: the first letter opens a field.
        const EditTriggers triggers = editTriggers();
        setEditTriggers(NoEditTriggers);
        selectionModel()->setCurrentIndex(outermostCell(true), QItemSelectionModel::NoUpdate);
        setEditTriggers(triggers);
    }
}

bool ValueTreeView::focusNextPrevChild(bool next)
{
    QWidget *editor = indexWidget(currentIndex());
    const QWidget *field = QApplication::focusWidget();
    const bool isInCell = editor && (editor == field || editor->isAncestorOf(field));
    if (!isInCell || hasFurtherField(editor, field, next))
        return QTreeView::focusNextPrevChild(next);

    // Another field of a union replaces the row in which it was chosen.
    const QPersistentModelIndex above = currentIndex().parent();
    const QPoint place(currentIndex().column(), currentIndex().row());
    commitData(editor);
    const QModelIndex left = model()->index(place.y(), place.x(), above);
    if (const QModelIndex cell = nextEditableCell(left, next); cell.isValid()) {
        setCurrentIndex(cell);
        return true;
    }
    setFocus(); // the editor was made last, and so stands at the end of the window's tab order
    closeEditor(editor, QAbstractItemDelegate::NoHint);
    // Once more to the view: it may itself stand in a cell, which is left now.
    QKeyEvent tab(QEvent::KeyPress, next ? Qt::Key_Tab : Qt::Key_Backtab, Qt::NoModifier);
    QCoreApplication::sendEvent(this, &tab);
    return true;
}

void ValueTreeView::mousePressEvent(QMouseEvent *event)
{
    m_pressedPlace = event->position().toPoint();
    m_pressedCell = indexAt(m_pressedPlace);
    CellTree::mousePressEvent(event);
}

void ValueTreeView::mouseReleaseEvent(QMouseEvent *event)
{
    m_clickedCell = std::exchange(m_pressedCell, {});
    const QPoint place = event->position().toPoint();
    m_bHasMovedAway = event->button() == Qt::LeftButton && m_clickedCell.isValid()
        && indexAt(place) != m_clickedCell
        && (place - m_pressedPlace).manhattanLength() < QApplication::startDragDistance();
    const bool isOnCell = m_clickedCell.isValid();
    CellTree::mouseReleaseEvent(event);
    if (m_bHasMovedAway)
        emit clicked(m_clickedCell);
    if (isOnCell && !m_clickedCell.isValid()) // the click has removed its row
        m_bHasMovedAway = true;
}

void ValueTreeView::mouseDoubleClickEvent(QMouseEvent *event)
{
    // Where the first click has moved the rows, the second would hit the button of another one.
    const bool isOther
        = m_clickedCell.isValid() && indexAt(event->position().toPoint()) != m_clickedCell;
    if (!m_bHasMovedAway && !isOther)
        CellTree::mouseDoubleClickEvent(event);
}

int ValueTreeView::neededHeight() const
{
    const int least = 6 * fontMetrics().height();
    const int most = 24 * fontMetrics().height();
    int rows = 0;
    for (QModelIndex row = model() ? model()->index(0, 0, rootIndex()) : QModelIndex();
         row.isValid() && rows < most; row = indexBelow(row))
        rows += rowHeight(row);
    return std::clamp(rows, least, most) + header()->sizeHint().height() + 2 * frameWidth();
}

/// The row itself when there is none below it.
static QModelIndex lastRowBelow(QModelIndex row, const QAbstractItemModel *model)
{
    while (const int rows = model->rowCount(row))
        row = model->index(rows - 1, 0, row);
    return row;
}

/// The next row in reading order, be it open or not. Invalid behind the last one below the root.
static QModelIndex nextRow(QModelIndex row, const QModelIndex &root, bool forward)
{
    if (!forward && row.row() > 0)
        return lastRowBelow(row.siblingAtRow(row.row() - 1), row.model());
    if (!forward)
        return row.parent() == root ? QModelIndex() : row.parent();
    if (row.model()->rowCount(row) > 0)
        return row.model()->index(0, 0, row);
    while (row != root && !row.siblingAtRow(row.row() + 1).isValid())
        row = row.parent();
    return row == root ? QModelIndex() : row.siblingAtRow(row.row() + 1);
}

QModelIndex ValueTreeView::outermostCell(bool first)
{
    if (model()->rowCount(rootIndex()) == 0)
        return {};
    const QModelIndex row
        = first ? model()->index(0, 0, rootIndex()) : lastRowBelow(rootIndex(), model());
    const QModelIndex cell = row.siblingAtColumn(first ? 0 : header()->count() - 1);
    return cell.flags().testFlag(Qt::ItemIsEditable) ? cell : nextEditableCell(cell, first);
}

QModelIndex ValueTreeView::nextEditableCell(QModelIndex cell, bool forward)
{
    const int lastColumn = header()->count() - 1;
    while (cell.isValid()) {
        if (cell.column() != (forward ? lastColumn : 0))
            cell = cell.siblingAtColumn(cell.column() + (forward ? 1 : -1));
        else
            cell = nextRow(cell.siblingAtColumn(0), rootIndex(), forward)
                       .siblingAtColumn(forward ? 0 : lastColumn);
        if (!cell.flags().testFlag(Qt::ItemIsEditable))
            continue;
        for (QModelIndex row = cell.parent(); row.isValid(); row = row.parent())
            expand(row);
        return cell;
    }
    return {};
}

#include "moc_valuetreeview.cpp"
