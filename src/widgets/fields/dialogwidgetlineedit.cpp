/*
 * Emits sigFocus() before the line edit itself handles the focus.
 */
#include "dialogwidgetlineedit.h"

void DialogWidgetLineEdit::focusInEvent(QFocusEvent *event)
{
    emit sigFocus();
    QLineEdit::focusInEvent(event);
}

#include "moc_dialogwidgetlineedit.cpp"
