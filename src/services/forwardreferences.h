#pragma once

#include "nodes/uareference.h"

#include <QList>
#include <QPointer>

/// The references of the type or its subtypes that lead from the node to another one, in the order
/// of the node's list. The copy lets the caller add and delete references on the way.
[[nodiscard]] QList<QPointer<UaReference>> forwardReferences(const ZuVideNode *node,
                                                             const UaNodeId &referenceType);
/// Where they lead.
[[nodiscard]] QList<ZuVideNode *> forwardTargets(const ZuVideNode *node,
                                                 const UaNodeId &referenceType);
