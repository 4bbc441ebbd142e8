/*
 * Abstract types lose only the selectable flag; their other flags stay as the base class gives
 * them.
 */
#include "uainformationmodelnonabstract.h"

#include "nodes/zuvidenode.h"

Qt::ItemFlags UaInformationModelNonAbstract::nodeFlags(ZuVideNode *node) const
{
    const Qt::ItemFlags flags = UaInformationModelTypes::nodeFlags(node);
    return node->isAbstract() ? flags & ~Qt::ItemIsSelectable : flags;
}

#include "moc_uainformationmodelnonabstract.cpp"
