#pragma once

#include "nodes/zuvidenode.h"

/// A rank that leaves the number of dimensions open (-3, -2 and 0) stays; any other follows the
/// dimensions, if there are some.
[[nodiscard]] inline int rankWithDimensions(int valueRank, const QList<quint32> &dimensions)
{
    const bool isOpen = valueRank == -3 || valueRank == -2 || valueRank == 0;
    return dimensions.isEmpty() || isOpen ? valueRank : int(dimensions.size());
}

/// Sets ValueRank and ArrayDimensions so that they agree.
inline void setRankAndDimensions(ZuVideNode *node, int valueRank, const QList<quint32> &dimensions)
{
    node->setArrayDimensions(dimensions);
    node->setValueRank(rankWithDimensions(valueRank, dimensions));
}
