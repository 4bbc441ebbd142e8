#include "walkingkeys.h"

#include <QAbstractButton>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QCheckBox>
#include <QComboBox>
#include <QKeyEvent>
#include <QLineEdit>
#include <QPushButton>

WalkingKeys::WalkingKeys(QWidget *editor)
    : QObject(editor)
    , m_pEditor(editor)
{
    editor->installEventFilter(this);
    for (QWidget *part : editor->findChildren<QWidget *>()) {
        if (qobject_cast<QComboBox *>(part) || qobject_cast<QAbstractSpinBox *>(part)
            || qobject_cast<QAbstractButton *>(part))
            part->installEventFilter(this);
        // Tab goes from a text to the next cell: a button would lose what is typed there.
        if (qobject_cast<QPushButton *>(part) && qobject_cast<QLineEdit *>(editor->focusProxy()))
            part->setFocusPolicy(Qt::ClickFocus);
    }
}

static bool isForTable(const QObject *field, const QKeyEvent *press)
{
    if (press->modifiers().testFlag(Qt::AltModifier))
        return false;
    switch (press->key()) {
    case Qt::Key_Up:
    case Qt::Key_Down:
    case Qt::Key_PageUp:
    case Qt::Key_PageDown:
        return true;
    case Qt::Key_Return: // opens a list and ticks a box on GNOME
    case Qt::Key_Enter:
        if (qobject_cast<const QCheckBox *>(field))
            return true;
        [[fallthrough]];
    case Qt::Key_Home:
    case Qt::Key_End: {
        const auto *box = qobject_cast<const QComboBox *>(field);
        return box && !box->isEditable();
    }
    default:
        return false;
    }
}

bool WalkingKeys::eventFilter(QObject *watched, QEvent *event)
{
    // The view hands what is composed on a closed cell, such as "é", to the editor itself.
    if (watched == m_pEditor && event->type() == QEvent::InputMethod && m_pEditor->focusProxy()) {
        QCoreApplication::sendEvent(m_pEditor->focusProxy(), event);
        return true;
    }

    // The view takes the focus back only from an editor's first field.
    if (watched == m_pEditor && event->type() == QEvent::Hide && !event->spontaneous()
        && m_pEditor->isAncestorOf(QApplication::focusWidget()))
        m_pEditor->parentWidget()->setFocus();

    if (event->type() != QEvent::KeyPress
        || !isForTable(watched, static_cast<const QKeyEvent *>(event)))
        return false;
    event->ignore(); // for the view: a box would change its value, a button pass the focus on
    return true;
}
