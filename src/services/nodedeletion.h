#pragma once

class UaReference;
class ZuVideNode;

/// What goes with a node that is deleted.
namespace NodeDeletion {

/// Whether the target belongs to the source: as its model child, or because nobody else holds it.
/// A node of a lower or a locked model that is only organized or referenced never does.
[[nodiscard]] bool goesWithHolder(const UaReference *reference);

/// Deletes the node with all that belongs to it. The caller marks the models.
void deleteWithChildren(ZuVideNode *node);

} // namespace NodeDeletion
