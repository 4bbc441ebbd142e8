#include "celldelegate.h"

#include "widgets/walkingkeys.h"
#include "widgets/wrongtexts.h"

#include <QAbstractItemView>
#include <QKeyEvent>

/// In which the editor stands; null for what is no cell's editor.
static QAbstractItemView *viewOf(const QObject *editor)
{
    const QObject *viewport = editor->parent();
    return viewport ? qobject_cast<QAbstractItemView *>(viewport->parent()) : nullptr;
}

void CellDelegate::prepare(QWidget *editor, const QString &title)
{
    editor->setAutoFillBackground(true);
    editor->setAccessibleName(title);
    new WalkingKeys(editor);
}

void CellDelegate::initStyleOption(QStyleOptionViewItem *option, const QModelIndex &index) const
{
    QStyledItemDelegate::initStyleOption(option, index);
    WrongTexts::of(index.model())->show(option, index);
}

bool CellDelegate::helpEvent(QHelpEvent *event, QAbstractItemView *view,
                             const QStyleOptionViewItem &option, const QModelIndex &index)
{
    return (index.isValid() && WrongTexts::of(index.model())->showFault(event, view, index))
        || QStyledItemDelegate::helpEvent(event, view, option, index);
}

bool CellDelegate::eventFilter(QObject *editor, QEvent *event)
{
    const bool isEscape = event->type() == QEvent::KeyPress
        && static_cast<QKeyEvent *>(event)->matches(QKeySequence::Cancel);
    const QAbstractItemView *view = isEscape ? viewOf(editor) : nullptr;
    if (view && view->model())
        WrongTexts::of(view->model())->forget(view->currentIndex());
    return QStyledItemDelegate::eventFilter(editor, event);
}
