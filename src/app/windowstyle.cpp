#include "windowstyle.h"

QPixmap WindowStyle::generatedIconPixmap(QIcon::Mode mode, const QPixmap &pixmap,
                                         const QStyleOption *option) const
{
    return mode == QIcon::Selected ? pixmap
                                   : QProxyStyle::generatedIconPixmap(mode, pixmap, option);
}
