#include "taborder.h"

#include <QWidget>

namespace {

struct Part
{
    QWidget *widget;
    Qt::FocusPolicy policy;
    QWidget *proxy;
};

} // namespace

void moveInTabOrder(QWidget *widget, QWidget *before)
{
    QList<Part> parts;
    for (QWidget *part : QList{ widget } + widget->findChildren<QWidget *>()) {
        if (part->window() == before->window())
            parts.append({ part, part->focusPolicy(), part->focusProxy() });
    }

    // setTabOrder() moves only widgets that take the focus themselves. One that it left behind
    // would still lead to its proxy, and the Tab key would go round in a part of the form.
    QWidget *last = before;
    for (const Part &part : std::as_const(parts)) {
        part.widget->setFocusProxy(nullptr);
        part.widget->setFocusPolicy(Qt::TabFocus);
        QWidget::setTabOrder(std::exchange(last, part.widget), part.widget);
    }
    QWidget::setTabOrder(last, before);

    for (const Part &part : std::as_const(parts))
        part.widget->setFocusPolicy(part.policy);
    for (const Part &part : std::as_const(parts))
        part.widget->setFocusProxy(part.proxy);
}

bool hasFurtherField(const QWidget *editor, const QWidget *field, bool forward)
{
    const auto step = forward ? &QWidget::nextInFocusChain : &QWidget::previousInFocusChain;
    for (const QWidget *next = (field->*step)(); editor->isAncestorOf(next);
         next = (next->*step)()) {
        if ((next->focusPolicy() & Qt::TabFocus) && !next->focusProxy() && next->isVisible()
            && next->isEnabled() && next != editor)
            return true;
    }
    return false;
}
