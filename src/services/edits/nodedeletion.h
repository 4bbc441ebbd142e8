#pragma once

#include <QList>
#include <QPointer>
#include <QSet>

class UaReference;
class ZuVideNode;

/// What goes with a node that is deleted.
namespace NodeDeletion {

/// Whether the target is a model child of another node than the source, or held by another as well.
[[nodiscard]] bool belongsElsewhere(const UaReference *reference);

/// Whether the target belongs to the source: as its model child, or because nobody else holds it.
[[nodiscard]] bool goesWithHolder(const UaReference *reference);

/// The nodes, and all that goes when they do: their model children and subtypes, the encodings of
/// data types, and what they hold, unless a node that stays holds it, too. Some may be named that
/// stay in any case. What lies in a lower or a locked model only goes with its model parent.
[[nodiscard]] QList<ZuVideNode *> withChildren(const QList<ZuVideNode *> &nodes,
                                               const QSet<const ZuVideNode *> &staying = {});
/// Deletes these, with the copies that were made of them. The caller marks the models.
void deleteWithChildren(ZuVideNode *node);
/// These alone, and what is nothing without them. Made again, they get their NodeIds back.
void deleteNodes(const QList<QPointer<ZuVideNode>> &nodes);

} // namespace NodeDeletion
