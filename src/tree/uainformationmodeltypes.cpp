/*
 * Clears the selectable flag on nodes whose class is outside the Types mask; other flags stay as
 * inherited.
 */
#include "uainformationmodeltypes.h"

#include "nodes/nodeclasses.h"

Qt::ItemFlags UaInformationModelTypes::nodeFlags(ZuVideNode *node) const
{
    const Qt::ItemFlags flags = UaInformationModelBrowse::nodeFlags(node);
    return node->nodeClass() & NodeClasses::Types ? flags : flags & ~Qt::ItemIsSelectable;
}

#include "moc_uainformationmodeltypes.cpp"
