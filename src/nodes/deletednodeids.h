#pragma once

#include "nodes/zuvidenode.h"

/// The NodeIds of nodes that were deleted since the project was opened. Files elsewhere may still
/// name them, so no other node gets their numbers.
namespace DeletedNodeIds {

void add(const UaNodeId &id);
[[nodiscard]] bool contains(const UaNodeId &id);

/// Before the nodes are deleted, for when they are made again.
void rememberPlaces(const QList<QPointer<ZuVideNode>> &nodes);
/// A free number for a new node: the one that it had when it was deleted, or the next.
[[nodiscard]] UaNodeId nextNodeId(ZuVideNode::NodeClass nodeClass, quint16 namespaceIndex,
                                  const UaNodeId &parentId, const QString &name);

/// When namespaces get other indexes, or the project is closed.
void clear();

} // namespace DeletedNodeIds
