#include "windowstyle.h"

#include <QPainter>
#include <QStyleOption>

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
        palette.setColor(QPalette::Disabled, role,
                         halfway(palette.color(QPalette::Active, role),
                                 palette.color(QPalette::Active, QPalette::Window)));
    }
}

void WindowStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option,
                                QPainter *painter, const QWidget *widget) const
{
    const auto *button = qstyleoption_cast<const QStyleOptionButton *>(option);
    const bool isTickable = element == PE_IndicatorCheckBox || element == PE_IndicatorRadioButton;
    if (!button || !isTickable || !isDark(option->palette))
        return QProxyStyle::drawPrimitive(element, option, painter, widget);
    QStyleOptionButton lighter = *button; // the outline is a shade of the window's color
    lighter.palette.setBrush(QPalette::Window, option->palette.windowText().color().darker(130));
    QProxyStyle::drawPrimitive(element, &lighter, painter, widget);
}

QPixmap WindowStyle::generatedIconPixmap(QIcon::Mode mode, const QPixmap &pixmap,
                                         const QStyleOption *option) const
{
    if (mode == QIcon::Selected)
        return pixmap;
    const QPixmap generated = QProxyStyle::generatedIconPixmap(mode, pixmap, option);
    return mode == QIcon::Disabled ? faded(generated) : generated;
}

int WindowStyle::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                           QStyleHintReturn *returnData) const
{
    if (hint == SH_ComboBox_AllowWheelScrolling)
        return 0;
    return QProxyStyle::styleHint(hint, option, widget, returnData);
}

#include "moc_windowstyle.cpp"
