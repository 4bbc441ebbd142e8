#pragma once

#include "nodes/zuvidenode.h"

struct PlannedChild;

/// Which nodes a reference may join. What makes references, or offers a place for a node, asks
/// here; what files hold may stay.
namespace ReferenceRules {

enum class Extent {
    Forbidden, ///< what OPC UA rules out
    Unusual, ///< also what official models have here and there
};

/// The node as the end of a reference. That of a planned node tells by its own reference type
/// whether it is a property.
[[nodiscard]] PlannedChild endAt(const ZuVideNode *node);
/// Why the classes and types of the ends do not fit; empty when they do.
[[nodiscard]] QString obstacle(const PlannedChild &source, const PlannedChild &target,
                               const UaNodeId &referenceType, Extent extent = Extent::Forbidden);
[[nodiscard]] bool isProperty(const PlannedChild &end);
/// Whether the node may have components of that class.
[[nodiscard]] bool canHaveComponent(const ZuVideNode *node, ZuVideNode::NodeClass nodeClass);

} // namespace ReferenceRules
