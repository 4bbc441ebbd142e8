#pragma once

#include "services/instances/declaredplaces.h"

class NodeEdit;

/// How a single instance gains or loses one of the children that are declared for it.
namespace DeclaredChildren {

/// What a node that the user edits may have. A declaration leaves out parts of its type.
[[nodiscard]] QList<DeclaredPlace::Part> offeredTo(const ZuVideNode *instance);
/// The type that wants the child's holder to have it, as its only part of that declaration. Null
/// when the child may go.
[[nodiscard]] ZuVideNode *typeRequiring(const ZuVideNode *child);
/// Asks with the title before a part leaves a holder whose type requires it. The question names
/// both.
[[nodiscard]] bool mayLeaveHolder(const ZuVideNode *child, const QString &title,
                                  const QString &question, const QString &consequence);
/// The aggregated child that stands for the declaration, by its name. Null when there is none.
[[nodiscard]] ZuVideNode *find(const ZuVideNode *instance, const ZuVideNode *declaration);
/// The same, but null for one that belongs to another node, too.
[[nodiscard]] ZuVideNode *findOwn(const ZuVideNode *instance, const ZuVideNode *declaration);

/// With its mandatory parts, unless the instance has a child of that name.
void add(ZuVideNode *instance, const DeclaredPlace::Part &child, NodeEdit &edit);
/// Deletes the aggregated child with what belongs to it. One that belongs to another node only
/// loses the reference.
void remove(ZuVideNode *instance, const ZuVideNode *declaration, NodeEdit &edit);

} // namespace DeclaredChildren
