#include "nodeicon.h"

#include "nodes/zuvidenode.h"

#include <QPixmapCache>

using namespace Qt::StringLiterals;

QIcon nodeIcon(const ZuVideNode *node)
{
    const bool isProperty = node->nodeClass() == ZuVideNode::Variable && node->isProperty();
    const QString name
        = isProperty ? u"property"_s : ZuVideNode::nodeClassToString(node->nodeClass()).toLower();
    const QString file = u":/icons/%1.png"_s.arg(name);
    QPixmap pixmap;
    if (!QPixmapCache::find(file, &pixmap)) {
        pixmap.load(file);
        QPixmapCache::insert(file, pixmap);
    }
    return pixmap;
}
