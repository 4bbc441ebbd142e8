/*
 * Takes the icon's name from the node class in lower case; properties, which are variables too,
 * are told apart first.
 */
#include "nodeicon.h"

#include "core/sharedicon.h"
#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

QIcon nodeIcon(const ZuVideNode *node)
{
    const bool isProperty = node->nodeClass() == ZuVideNode::Variable && node->isProperty();
    const QString name
        = isProperty ? u"property"_s : ZuVideNode::nodeClassToString(node->nodeClass()).toLower();
    return sharedIcon(name);
}
