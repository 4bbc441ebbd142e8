/*
 * Builds an icon from the resources at its first request and keeps it in a map for later ones.
 */
#include "sharedicon.h"

#include <QHash>

using namespace Qt::StringLiterals;

QIcon sharedIcon(const QString &name)
{
    static QHash<QString, QIcon> s_mapIcons;
    QIcon &icon = s_mapIcons[name];
    if (icon.isNull())
        icon = QIcon(u":/icons/%1.png"_s.arg(name));
    return icon;
}
