#pragma once

#include "nodes/nodeclasses.h"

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

/// Whether the node is a type or, by model parents, stands below one.
[[nodiscard]] inline bool standsInType(const ZuVideNode *node)
{
    while (node && !(node->nodeClass() & NodeClasses::Types))
        node = node->modelParent();
    return node != nullptr;
}
