#pragma once

#include "nodes/zuvidenode.h"

/// The type, its supertype, and so on; empty for null. Each comes once, also when a file holds a
/// circle of supertypes.
template <typename Node>
[[nodiscard]] QList<Node *> withSuperTypes(Node *type)
{
    QList<Node *> types;
    for (; type && !types.contains(type); type = type->superType())
        types.append(type);
    return types;
}
