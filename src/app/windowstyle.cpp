#include "windowstyle.h"

#include <QPainter>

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
