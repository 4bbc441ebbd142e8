/*
 * An event filter on line edits notes where a left double click lands and, when the button is
 * released, widens the selection to the whole number there. It waits for the release because a
 * filter sees an event before the field does, so a selection made at the double click would be
 * replaced by the field's own. Both events still go on to the field.
 */
#include "numberclick.h"

#include <QApplication>
#include <QLineEdit>
#include <QMouseEvent>
#include <QRegularExpression>

#include <algorithm>
#include <utility>

using namespace Qt::StringLiterals;

void NumberClick::watch(QWidget *widget)
{
    if (qobject_cast<QLineEdit *>(widget))
        widget->installEventFilter(this);
}

static bool isNumber(const QString &text)
{
    bool isNumber = false;
    text.toDouble(&isNumber);
    return isNumber;
}

/// The one at the place, in a field that holds one or several, and nothing else.
static void selectNumber(QLineEdit *field, int place)
{
    static const QRegularExpression separator(u"[\\s,;]"_s);
    const QString text = field->text();
    if (!std::ranges::all_of(text.split(separator, Qt::SkipEmptyParts), isNumber))
        return;
    // In "1.5, -20" with place 6, the last separator in front is at 4 and none follows, so begin
    // is 5 and size is 8 - 5 = 3: "-20".
    const qsizetype begin = text.first(place).lastIndexOf(separator) + 1;
    const qsizetype end = text.indexOf(separator, place);
    const qsizetype size = (end < 0 ? text.size() : end) - begin;
    if (size > 0) // none between two separators
        field->setSelection(int(begin), int(size));
}

bool NumberClick::eventFilter(QObject *watched, QEvent *event)
{
    const bool isRelease = event->type() == QEvent::MouseButtonRelease;
    if (!isRelease && event->type() != QEvent::MouseButtonDblClick)
        return false;
    auto *field = qobject_cast<QLineEdit *>(watched);
    const auto *click = static_cast<const QMouseEvent *>(event);
    const QPoint place = click->position().toPoint();
    if (!isRelease) {
        m_pClicked = click->button() == Qt::LeftButton ? field : nullptr;
        m_place = place;
        return false;
    }
    const bool isDrag = (place - m_place).manhattanLength() >= QApplication::startDragDistance();
    // The exchange forgets the click at the release. The test of field is needed because two null
    // pointers would compare equal.
    const bool isDoubleClick = std::exchange(m_pClicked, nullptr) == field && field && !isDrag;
    if (isDoubleClick && field->hasSelectedText()) // none when something was typed since
        selectNumber(field, field->cursorPositionAt(m_place));
    return false;
}
