#pragma once

#include "core/uanodeid.h"

#include <QList>

class ZuVideNode;

/// The children that a type declares, and how a single instance gains or loses one of them.
namespace DeclaredChildren {

struct Child
{
    ZuVideNode *declaration;
    UaNodeId referenceType; ///< by which its holder has it
};

/// What a type or a declaration aggregates, followed by what its supertypes add. Empty for null.
[[nodiscard]] QList<Child> of(ZuVideNode *holder);
/// The type of a top instance, or the nearest declaration of a node inside one; null when there is
/// none.
[[nodiscard]] ZuVideNode *holderFor(ZuVideNode *instance);

/// The aggregated child that stands for the declaration, by its name. Null when there is none.
[[nodiscard]] ZuVideNode *find(const ZuVideNode *instance, const ZuVideNode *declaration);

// Both mark the models that they change.

/// With its mandatory parts, unless the instance has a child of that name.
void add(ZuVideNode *instance, const Child &child);
/// Deletes the aggregated child with what belongs to it. One that belongs to another node only
/// loses the reference.
void remove(ZuVideNode *instance, const ZuVideNode *declaration);

} // namespace DeclaredChildren
