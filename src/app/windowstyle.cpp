/*
 * A proxy style that adjusts what the base style yields: it mixes softer colors for disabled and
 * placeholder text, lightens the outline of check boxes and radio buttons on dark palettes, and
 * fades disabled icons. When a widget is polished, it is also handed to three helper members, and
 * tips and boxes get this style as their event filter. That filter hides tips under the mouse and
 * keeps the wheel from changing boxes.
 */
#include "windowstyle.h"

#include <QAbstractSpinBox>
#include <QComboBox>
#include <QEvent>
#include <QPainter>
#include <QStyleOption>

// The copy gives the result the size and pixel ratio of the original. It must be cleared before
// drawing, or the faint picture would land on the full one and change nothing.
static QPixmap faded(const QPixmap &pixmap)
{
    constexpr qreal opacity = 0.55;
    QPixmap result = pixmap;
    result.fill(Qt::transparent);
    QPainter painter(&result);
    painter.setOpacity(opacity);
    painter.drawPixmap(0, 0, pixmap);
    painter.end();
    return result;
}

// Whole numbers, rounded down: 0 and 255 give 127. Alpha is not carried over, so the result is
// opaque.
static QColor halfway(const QColor &a, const QColor &b)
{
    return { (a.red() + b.red()) / 2, (a.green() + b.green()) / 2, (a.blue() + b.blue()) / 2 };
}

static bool isDark(const QPalette &palette)
{
    return palette.window().color().lightness() < palette.windowText().color().lightness();
}

void WindowStyle::polish(QPalette &palette)
{
    QProxyStyle::polish(palette);
    for (const auto role : { QPalette::Text, QPalette::ButtonText, QPalette::WindowText }) {
        // Mixed from the Active colors, which this loop does not change, so that a second pass
        // does not fade the text further.
        palette.setColor(QPalette::Disabled, role,
                         halfway(palette.color(QPalette::Active, role),
                                 palette.color(QPalette::Active, QPalette::Window)));
    }
    palette.setColor(QPalette::PlaceholderText,
                     halfway(palette.color(QPalette::Active, QPalette::Text),
                             palette.color(QPalette::Active, QPalette::Base)));
}

void WindowStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option,
                                QPainter *painter, const QWidget *widget) const
{
    const auto *button = qstyleoption_cast<const QStyleOptionButton *>(option);
    const bool isTickable = element == PE_IndicatorCheckBox || element == PE_IndicatorRadioButton;
    // The cast yields null for a null option or another type, so it is tested before the palette
    // is read.
    if (!button || !isTickable || !isDark(option->palette))
        return QProxyStyle::drawPrimitive(element, option, painter, widget);
    QStyleOptionButton lighter = *button; // the outline is a shade of the window's color
    // A factor of 130 divides the brightness by 1.3: white text at 255 gives an outline color of
    // about 196.
    lighter.palette.setBrush(QPalette::Window, option->palette.windowText().color().darker(130));
    QProxyStyle::drawPrimitive(element, &lighter, painter, widget);
}

QPixmap WindowStyle::generatedIconPixmap(QIcon::Mode mode, const QPixmap &pixmap,
                                         const QStyleOption *option) const
{
    // Selected icons keep their own colors, as the base style is not asked to alter them.
    if (mode == QIcon::Selected)
        return pixmap;
    const QPixmap generated = QProxyStyle::generatedIconPixmap(mode, pixmap, option);
    return mode == QIcon::Disabled ? faded(generated) : generated;
}

static bool isTip(const QObject *widget)
{
    // Compared by name, because the class of tool tips is private to Qt.
    return widget->inherits("QTipLabel");
}

void WindowStyle::polish(QWidget *widget)
{
    QProxyStyle::polish(widget);
    m_entrySearch.watch(widget);
    m_linePaste.watch(widget);
    m_numberClick.watch(widget);
    if (isTip(widget))
        widget->installEventFilter(this);
    if (!qobject_cast<QComboBox *>(widget) && !qobject_cast<QAbstractSpinBox *>(widget))
        return;
    // StrongFocus still accepts Tab and clicks, but turning the wheel over a box no longer gives
    // it the focus.
    if (widget->focusPolicy() == Qt::WheelFocus)
        widget->setFocusPolicy(Qt::StrongFocus);
    widget->installEventFilter(this);
}

/// Of boxes and tips. A click on a tip is meant for what that covers: were it lost, the next
/// letters would go into the cell that was chosen before.
bool WindowStyle::eventFilter(QObject *box, QEvent *event)
{
    if (event->type() == QEvent::Enter && isTip(box))
        static_cast<QWidget *>(box)->hide();
    // Returning true below keeps the wheel from the box itself, even when it has the focus.
    if (event->type() != QEvent::Wheel)
        return QProxyStyle::eventFilter(box, event);
    event->ignore(); // goes on to the widgets around the box
    return true;
}

#include "moc_windowstyle.cpp"
