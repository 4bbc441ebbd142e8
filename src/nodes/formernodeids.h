#pragma once

#include "nodes/zuvidenode.h"

/// The NodeIds that nodes gave up since the project was opened: they were deleted, or got others.
/// Files elsewhere may still name them, so no new node gets one, but for what is made again: the
/// same class and name below the same parent. Of what went before that, model files keep the last
/// numbers.
namespace FormerNodeIds {

/// Before the node gives up its NodeId, while it still has its parent and its class.
void remember(const ZuVideNode *node);
/// Of a node without a place that one could know again.
void add(const UaNodeId &id);

/// Whether a new node may have the NodeId.
[[nodiscard]] bool isUnused(const UaNodeId &id);
/// Whether this one may: also when it gave it up itself.
[[nodiscard]] bool isFreeFor(const ZuVideNode *node, const UaNodeId &id);
/// From the start, and behind all numbers that the namespace ever had up to where those of another
/// class start.
[[nodiscard]] quint32 nextNumber(quint32 start, quint16 namespaceIndex);
/// What the model's file has to remember: the last number of each class, where no node has one
/// behind it.
[[nodiscard]] QList<quint32> lastNumbers(quint16 namespaceIndex);

/// The NodeId of what is made again; null when there was no such node, or it is taken.
[[nodiscard]] UaNodeId find(const UaNodeId &parentId, quint16 namespaceIndex,
                            ZuVideNode::NodeClass nodeClass, const QString &name);
/// What the node itself had there last; null when it had nothing there, or that is taken.
[[nodiscard]] UaNodeId findOwn(const ZuVideNode *node, quint16 namespaceIndex);
/// As find(), or the next number for the class.
[[nodiscard]] UaNodeId findOrNext(const UaNodeId &parentId, quint16 namespaceIndex,
                                  ZuVideNode::NodeClass nodeClass, const QString &name);
/// For a node that moves to the namespace.
[[nodiscard]] UaNodeId findOrNext(const ZuVideNode *node, quint16 namespaceIndex);

/// After a node got another NodeId: what was deleted below it belongs there still.
void followParent(const UaNodeId &former, const UaNodeId &now);
/// The same for many at once.
void followParents(const QMap<UaNodeId, UaNodeId> &newIds);
/// Where namespaces got other indexes.
void followNamespaces(const QMap<quint16, quint16> &newIndexes);

/// When the numbers of a model were given anew.
void forget(quint16 namespaceIndex);
/// When the project is closed.
void clear();

} // namespace FormerNodeIds
