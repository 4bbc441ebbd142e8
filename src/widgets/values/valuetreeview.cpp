#include "valuetreeview.h"

#include "widgets/taborder.h"

#include <QApplication>
#include <QHeaderView>
#include <QKeyEvent>

#include <algorithm>
#include <utility>

ValueTreeView::ValueTreeView(QWidget *parent)
    : CellTree(parent)
{
    setEditTriggers(AllEditTriggers);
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

static bool takesText(const QModelIndex &row)
{
    for (int column = 0; column < row.model()->columnCount(row.parent()); ++column) {
        if (row.siblingAtColumn(column).flags().testFlag(Qt::ItemIsEditable))
            return true;
    }
    return false;
}

QModelIndex ValueTreeView::outermostCell(bool first)
{
    // What stands in a list, or a structure of structures, is closed at first.
    for (QModelIndex row = model()->index(0, 0); row.isValid() && !takesText(row);
         row = model()->index(first ? 0 : model()->rowCount(row) - 1, 0, row))
        expand(row);
    const QModelIndex end = moveCursor(first ? MoveHome : MoveEnd, Qt::NoModifier)
                                .siblingAtColumn(first ? 0 : header()->count() - 1);
    return end.flags().testFlag(Qt::ItemIsEditable) ? end : nextEditableCell(end, first);
}

QModelIndex ValueTreeView::nextEditableCell(QModelIndex cell, bool forward) const
{
    const int lastColumn = header()->count() - 1;
    do {
        if (cell.column() != (forward ? lastColumn : 0))
            cell = cell.siblingAtColumn(cell.column() + (forward ? 1 : -1));
        else
            cell = forward ? indexBelow(cell).siblingAtColumn(0)
                           : indexAbove(cell).siblingAtColumn(lastColumn);
    } while (cell.isValid() && !cell.flags().testFlag(Qt::ItemIsEditable));
    return cell;
}

#include "moc_valuetreeview.cpp"
