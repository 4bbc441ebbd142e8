#include "celltree.h"

#include <QGuiApplication>
#include <QKeyEvent>
#include <QMouseEvent>
#include <QScrollArea>

#include <utility>

CellTree::CellTree(QWidget *parent)
    : QTreeView(parent)
{
    // For a click on the selected cell the tree would wait for another one, lose what is typed
    // meanwhile, and then edit whatever is current: by then it may show another node.
    setEditTriggers(EditTriggers(AllEditTriggers).setFlag(SelectedClicked, false));
    connect(this, &QTreeView::clicked, this, &CellTree::sltClicked);
}

void CellTree::sltClicked(const QModelIndex &cell)
{
    const Qt::ItemFlags flags = cell.flags();
    if (cell == currentIndex() && flags.testFlags(Qt::ItemIsEditable | Qt::ItemIsEnabled)
        && !flags.testFlag(Qt::ItemIsUserCheckable) && !isPersistentEditorOpen(cell))
        edit(cell);
}

// Comes with each press, too.
bool CellTree::edit(const QModelIndex &index, EditTrigger trigger, QEvent *event)
{
    const QEvent::Type type = event ? event->type() : QEvent::None;
    if (type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick)
        m_furtherClicks.begin(*static_cast<const QMouseEvent *>(event));
    const bool isEditing = QTreeView::edit(index, trigger, event);
    if (QWidget *editor = isEditing ? indexWidget(index) : nullptr)
        m_furtherClicks.keepFrom(editor);
    return isEditing;
}

/// A form scrolls by itself only to the fields to which its own Tab leads.
static void showInForm(QWidget *cell)
{
    for (QWidget *parent = cell->parentWidget(); parent; parent = parent->parentWidget()) {
        if (auto *area = qobject_cast<QScrollArea *>(parent))
            area->ensureWidgetVisible(cell);
    }
}

void CellTree::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    QTreeView::currentChanged(current, previous);
    const bool isPressed = !hasAutoScroll() || QGuiApplication::mouseButtons() != Qt::NoButton;
    if (QWidget *opened = isPressed ? nullptr : indexWidget(current))
        showInForm(opened);
}

void CellTree::keyboardSearch(const QString & /*text*/) {}

void CellTree::focusInEvent(QFocusEvent *event)
{
    // Else the view opens the first cell for who only comes back from a menu or another program.
    if (!comesByTab(event) && !currentIndex().isValid())
        setCurrentIndex({});
    QTreeView::focusInEvent(event); // looks for one only until there was any
    if (!comesByTab(event) || !model() || currentIndex().flags().testFlag(Qt::ItemIsEnabled))
        return;
    selectionModel()->clear(); // a disabled cell that was clicked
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

void CellTree::inputMethodEvent(QInputMethodEvent *event)
{
    const bool isTaken = !event->commitString().isEmpty();
    const bool wasComposing
        = std::exchange(m_bComposing, !isTaken && !event->preeditString().isEmpty());
    if (m_bComposing)
        viewport()->installEventFilter(this); // before those that close the cell

    // For a text that was not shown while it was composed, the view would only open the cell.
    const bool opens
        = isTaken && !indexWidget(currentIndex()) && edit(currentIndex(), AnyKeyPressed, nullptr);
    if (QWidget *editor = opens ? indexWidget(currentIndex()) : nullptr)
        QCoreApplication::sendEvent(editor, event);
    else
        QTreeView::inputMethodEvent(event);

    QWidget *editor = wasComposing && !m_bComposing ? indexWidget(currentIndex()) : nullptr;
    if (editor && isTaken) {
        editor->setFocus(); // the view does that only for editors that are one field
    } else if (editor) { // given up: what was replaced comes back
        QKeyEvent escape(QEvent::KeyPress, Qt::Key_Escape, Qt::NoModifier);
        QCoreApplication::sendEvent(editor, &escape);
    }
}

// The view keeps the focus while a text is composed on a closed cell, and the input method hands
// the text over when the focus goes. Without that a press elsewhere would leave an empty cell.
bool CellTree::eventFilter(QObject *watched, QEvent *event)
{
    if (watched != viewport() || event->type() != QEvent::MouseButtonPress || !m_bComposing)
        return QTreeView::eventFilter(watched, event);
    if (QWidget *editor = hasFocus() ? indexWidget(currentIndex()) : nullptr) {
        editor->setFocus();
        setFocus(Qt::MouseFocusReason);
    }
    return false;
}

void CellTree::mousePressEvent(QMouseEvent *event)
{
    const QPoint place = event->position().toPoint();
    const QModelIndex pressed = indexAt(place);
    if (!pressed.flags().testFlag(Qt::ItemIsEnabled) && visualRect(pressed).contains(place)) {
        setAutoScroll(false); // as the view does for a press on other cells
        selectionModel()->setCurrentIndex(pressed, QItemSelectionModel::ClearAndSelect);
        setAutoScroll(true);
    }
    QTreeView::mousePressEvent(event);
}

#include "moc_celltree.cpp"
