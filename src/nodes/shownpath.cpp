/*
 * Climbs the model parents and prepends each display name, as in Objects/Server/ServerStatus.
 */
#include "shownpath.h"

#include "nodes/zuvidenode.h"

QString shownPath(const ZuVideNode *node)
{
    QString path = node->displayName().text();
    for (const ZuVideNode *parent = node->modelParent(); parent; parent = parent->modelParent())
        path.prepend(parent->displayName().text() + u'/');
    return path;
}
