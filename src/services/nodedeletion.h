#pragma once

#include <QList>
#include <QPointer>

class UaReference;
class ZuVideNode;

/// What goes with a node that is deleted.
namespace NodeDeletion {

/// For a target without a model parent. One of a lower or a locked model always stays.
[[nodiscard]] bool mayGoWithHolders(const UaReference *reference);

/// Whether the target is a model child of another node than the source, or held by another as well.
[[nodiscard]] bool belongsElsewhere(const UaReference *reference);

/// Whether the target belongs to the source: as its model child, or because nobody else holds it.
[[nodiscard]] bool goesWithHolder(const UaReference *reference);

/// The node and all that belongs to it.
[[nodiscard]] QList<ZuVideNode *> withChildren(ZuVideNode *node);
/// Deletes these, with the copies that were made of them. The caller marks the models.
void deleteWithChildren(ZuVideNode *node);
/// These alone, and what is nothing without them. Made again, they get their NodeIds back.
void deleteNodes(const QList<QPointer<ZuVideNode>> &nodes);

} // namespace NodeDeletion
