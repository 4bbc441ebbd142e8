#pragma once

#include "core/uanodeid.h"

#include <QHashFunctions>

/// Lets NodeIds be the keys of QHash and QSet.
inline size_t qHash(const UaNodeId &id, size_t seed = 0)
{
    if (id.identifierType() == UaNodeId::Numeric)
        return qHashMulti(seed, id.namespaceIndex(), id.numeric());
    return qHashMulti(seed, id.namespaceIndex(), id.identifierString());
}
