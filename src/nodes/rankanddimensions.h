#pragma once

#include "nodes/zuvidenode.h"

/// Sets ValueRank and ArrayDimensions together. A rank that leaves the number of dimensions open
/// (-3, -2 and 0) stays; any other follows the dimensions, if there are some.
inline void setRankAndDimensions(ZuVideNode *node, int valueRank, const QList<quint32> &dimensions)
{
    node->setArrayDimensions(dimensions);
    if (dimensions.isEmpty() || valueRank == -3 || valueRank == -2 || valueRank == 0)
        node->setValueRank(valueRank);
}
