#include "celltree.h"

#include <QKeyEvent>

void CellTree::keyboardSearch(const QString & /*text*/) {}

void CellTree::focusInEvent(QFocusEvent *event)
{
    QTreeView::focusInEvent(event); // looks for one only until there was any
    if (comesByTab(event) && model() && !currentIndex().isValid())
        selectionModel()->setCurrentIndex(moveCursor(MoveNext, Qt::NoModifier),
                                          QItemSelectionModel::NoUpdate);
}

bool CellTree::comesByTab(const QFocusEvent *event)
{
    return event->reason() == Qt::TabFocusReason || event->reason() == Qt::BacktabFocusReason;
}

void CellTree::keyPressEvent(QKeyEvent *event)
{
    // Else the tree writes the open cell on its way to another, and the rows there may go with
    // that.
    const bool isCursorKey = event->key() >= Qt::Key_Home && event->key() <= Qt::Key_PageDown;
    if (isCursorKey && !hasFocus())
        setFocus();
    QTreeView::keyPressEvent(event);
}

#include "moc_celltree.cpp"
