#pragma once

#include "nodes/uareference.h"

#include <QList>
#include <QPointer>

class UaQualifiedName;

/// The references of the type or its subtypes that lead from the node to another one, in the order
/// of the node's list. The copy lets the caller add and delete references on the way.
[[nodiscard]] QList<QPointer<UaReference>> forwardReferences(const ZuVideNode *node,
                                                             const UaNodeId &referenceType);
/// Where they lead.
[[nodiscard]] QList<ZuVideNode *> forwardTargets(const ZuVideNode *node,
                                                 const UaNodeId &referenceType);
/// The first of them with that browse name; null when there is none.
[[nodiscard]] ZuVideNode *forwardTarget(const ZuVideNode *node, const UaNodeId &referenceType,
                                        const UaQualifiedName &name);

/// Whether a path of such references leads from the start to the wanted node. A node does not reach
/// itself without a circle.
[[nodiscard]] bool isReachable(const ZuVideNode *wanted, ZuVideNode *start,
                               const UaNodeId &referenceType);
