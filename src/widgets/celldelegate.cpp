/*
 * Connects a table's painting, tool tips and editors with the WrongTexts of its model. Painting
 * and tool tips ask it for the cell's text and fault, and Escape in an editor makes it forget the
 * entry of the current cell. The editor's events pass through eventFilter(), which also decides
 * whether an editor stays open when another program gets the focus.
 */
#include "celldelegate.h"

#include "widgets/fieldstyle.h"
#include "widgets/walkingkeys.h"
#include "widgets/wrongtexts.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QKeyEvent>
#include <QLineEdit>

void CellDelegate::prepare(QWidget *editor, const QString &title)
{
    editor->setAutoFillBackground(true);
    editor->setAccessibleName(title);
    new WalkingKeys(editor);
}

void CellDelegate::initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const
{
    // The base class fills the option from the model first, so that show() can still change it.
    QStyledItemDelegate::initStyleOption(option, index);
    WrongTexts::of(index.model())->show(option, index);
}

bool CellDelegate::helpEvent(QHelpEvent *event, QAbstractItemView *view,
                             const QStyleOptionViewItem &option, const QModelIndex &index)
{
    // An invalid index has no model to ask. The usual tool tip gets its turn only if no fault was
    // shown.
    return (index.isValid() && WrongTexts::of(index.model())->showFault(event, view, index))
        || QStyledItemDelegate::helpEvent(event, view, option, index);
}

/// Who looks something up in another program in the middle of a word goes on typing there. Any
/// other cell closes: a click on it selects all of its text again.
static bool isLeftWithinWord(const QObject *editor, const QEvent *event)
{
    // An active window means that the focus stayed within this application.
    if (event->type() != QEvent::FocusOut || QApplication::activeWindow()
        || static_cast<const QFocusEvent *>(event)->reason() != Qt::ActiveWindowFocusReason)
        return false;
    const auto *box = qobject_cast<const QAbstractSpinBox *>(editor);
    if (box && !box->hasAcceptableInput()) // it takes back what was typed
        return false;
    // A spin box keeps the typed text, and the flag that it was modified, in the line edit inside
    // it.
    const auto *text
        = box ? box->findChild<const QLineEdit *>() : qobject_cast<const QLineEdit *>(editor);
    return text && text->isModified();
}

bool CellDelegate::eventFilter(QObject *editor, QEvent *event)
{
    // The editor still gets the event, but the base class, which would commit and close on it,
    // does not.
    if (isLeftWithinWord(editor, event))
        return false;
    const bool isEscape = event->type() == QEvent::KeyPress
        && static_cast<QKeyEvent *>(event)->matches(QKeySequence::Cancel);
    const QAbstractItemView *view = isEscape ? FieldStyle::tableOf(editor) : nullptr;
    if (view && view->model())
        WrongTexts::of(view->model())->forget(view->currentIndex());
    return QStyledItemDelegate::eventFilter(editor, event);
}
