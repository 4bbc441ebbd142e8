#include "linepaste.h"

#include <QContextMenuEvent>
#include <QGuiApplication>
#include <QLineEdit>
#include <QMenu>

void LinePaste::watch(QWidget *widget)
{
    if (qobject_cast<QLineEdit *>(widget))
        widget->installEventFilter(this);
}

bool LinePaste::eventFilter(QObject *watched, QEvent *event)
{
    auto *field = qobject_cast<QLineEdit *>(watched);
    if (!field || field->isReadOnly())
        return false;
    switch (event->type()) {
    case QEvent::KeyPress:
        return static_cast<QKeyEvent *>(event)->matches(QKeySequence::Paste)
            && pasteShortened(field, QClipboard::Clipboard);
    case QEvent::MouseButtonRelease:
        return static_cast<QMouseEvent *>(event)->button() == Qt::MiddleButton
            && pasteShortened(field, QClipboard::Selection);
    case QEvent::ContextMenu:
        if (field->contextMenuPolicy() != Qt::DefaultContextMenu) // a box around it has its own
            return false;
        openMenu(field, static_cast<QContextMenuEvent *>(event)->globalPos());
        return true;
    default:
        return false;
    }
}

bool LinePaste::pasteShortened(QLineEdit *field, QClipboard::Mode mode)
{
    const QString text = QGuiApplication::clipboard()->text(mode);
    qsizetype size = text.size();
    while (size > 0 && (text.at(size - 1) == u'\n' || text.at(size - 1) == u'\r'))
        --size;
    if (size == text.size())
        return false;
    field->insert(text.first(size));
    return true;
}

/// The usual one, but for what its "Paste" does.
void LinePaste::openMenu(QLineEdit *field, const QPoint &position)
{
    QMenu *menu = field->createStandardContextMenu();
    menu->setAttribute(Qt::WA_DeleteOnClose);
    for (QAction *entry : menu->actions()) {
        if (!entry->text().startsWith(QLineEdit::tr("&Paste")))
            continue;
        disconnect(entry, &QAction::triggered, nullptr, nullptr);
        connect(entry, &QAction::triggered, field, [field] {
            if (!pasteShortened(field, QClipboard::Clipboard))
                field->paste();
        });
    }
    menu->popup(position);
}
