/*
 * Counts the presses that belong to one multiple click, and swallows those after the first before
 * the editor gets them. begin() starts the count at the cell, keepFrom() puts the filter on the
 * parts of the editor, and eventFilter() goes on counting there. A press that does not follow sets
 * the count to 0, and the mouse then works as usual until the next begin().
 */
#include "furtherclicks.h"

#include "widgets/cellcheckbox.h"

#include <QApplication>
#include <QComboBox>
#include <QDateTimeEdit>
#include <QLineEdit>
#include <QMouseEvent>

#include <utility>

void FurtherClicks::begin(const QMouseEvent &press)
{
    m_iClicks = 1;
    m_place = press.globalPosition().toPoint();
    m_iTime = press.timestamp();
}

bool FurtherClicks::follows(const QMouseEvent &press) const
{
    const QPoint way = press.globalPosition().toPoint() - m_place;
    return press.button() == Qt::LeftButton && press.modifiers() == Qt::NoModifier
        && way.manhattanLength() < QApplication::startDragDistance()
        && press.timestamp() - m_iTime < quint64(QApplication::doubleClickInterval());
}

/// Opens its list, takes the tick, or selects the part of a date that was clicked.
static bool takesClicks(const QWidget *field)
{
    if (const auto *box = qobject_cast<const QComboBox *>(field))
        return !box->isEditable() || box->lineEdit()->isReadOnly();
    return qobject_cast<const QDateTimeEdit *>(field) || dynamic_cast<const CellCheckBox *>(field);
}

void FurtherClicks::keepFrom(QWidget *editor)
{
    m_pEditor = editor;
    const QWidget *field = editor;
    while (field->focusProxy())
        field = field->focusProxy();
    QList<QWidget *> parts = editor->findChildren<QWidget *>();
    parts.append(editor);
    for (QWidget *part : std::as_const(parts)) {
        const bool isList = part->window() != editor->window();
        const bool isOfField = part == field || field->isAncestorOf(part);
        const bool hasArrows = qobject_cast<QDateTimeEdit *>(part); // which would change the date
        // Parts beside the field are watched, and parts of it only if it has no use for clicks
        // itself. A date field is watched because of its arrows, but the line edit inside it is
        // not.
        if (!isList && (!isOfField || hasArrows || !takesClicks(field)))
            part->installEventFilter(this);
    }
}

bool FurtherClicks::eventFilter(QObject *part, QEvent *event)
{
    switch (event->type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick: {
        const auto &press = *static_cast<const QMouseEvent *>(event);
        const int clicks = m_iClicks + 1;
        // begin() has set the count to 1. The second and third press make it 2 and 3 and are
        // swallowed; a fourth one reaches the editor.
        if (m_iClicks == 0 || clicks > 3 || !follows(press)) {
            m_iClicks = 0;
            return false;
        }
        // This sets the count back to 1, so the real one has to be stored after it.
        begin(press);
        m_iClicks = clicks;
        // The press has moved the focus, maybe to the locale or namespace beside the text.
        auto *text = qobject_cast<QLineEdit *>(part);
        // The line edit inside a combo or spin box has the box as its proxy. The focus then goes
        // to the editor as if by Tab.
        if (text && !text->focusProxy() && text->focusPolicy() & Qt::TabFocus)
            text->selectAll();
        else if (m_pEditor)
            m_pEditor->setFocus(Qt::TabFocusReason);
        return true;
    }
    case QEvent::MouseMove: // a hand trembles
        return m_iClicks > 0 && static_cast<const QMouseEvent *>(event)->buttons() != Qt::NoButton;
    // The editor did not get the press, so it must not get the release either.
    case QEvent::MouseButtonRelease:
        return m_iClicks > 0;
    default:
        return false;
    }
}
