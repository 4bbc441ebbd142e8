#include "valuetreeview.h"

#include "widgets/taborder.h"

#include <QApplication>
#include <QHeaderView>

#include <algorithm>
#include <utility>

ValueTreeView::ValueTreeView(QWidget *parent)
    : QTreeView(parent)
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

bool ValueTreeView::focusNextPrevChild(bool next)
{
    QWidget *editor = indexWidget(currentIndex());
    const QWidget *field = QApplication::focusWidget();
    if (!editor || !editor->isAncestorOf(field) || hasFurtherField(editor, field, next))
        return QTreeView::focusNextPrevChild(next);

    if (const QModelIndex cell = nextEditableCell(next); cell.isValid()) {
        setCurrentIndex(cell);
        return true;
    }
    setFocus(); // the editor was made last, and so stands at the end of the window's tab order
    closeEditor(editor, QAbstractItemDelegate::NoHint);
    return QTreeView::focusNextPrevChild(next);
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

QModelIndex ValueTreeView::nextEditableCell(bool below) const
{
    QModelIndex cell = currentIndex();
    do {
        cell = below ? indexBelow(cell) : indexAbove(cell);
    } while (cell.isValid() && !cell.flags().testFlag(Qt::ItemIsEditable));
    return cell;
}

#include "moc_valuetreeview.cpp"
