#pragma once

#include "core/uanodeid.h"

#include <memory>

class Renumbering;
class ZuVideNode;

/// A node that is known by its NodeId and may be loaded later. Asking for it again and again costs
/// nothing while it is missing.
class PendingNode
{
public:
    PendingNode() = default;
    explicit PendingNode(const UaNodeId &nodeId)
        : m_nodeId(nodeId)
    {}

    [[nodiscard]] const UaNodeId &nodeId() const { return m_nodeId; }
    /// Null while the node is not loaded.
    [[nodiscard]] ZuVideNode *find();

    void changeId(const Renumbering &renumbering);

    /// The registry says which NodeId it now holds.
    static void nodeRegistered(const UaNodeId &nodeId);

private:
    UaNodeId m_nodeId;
    /// Set once a node with the NodeId was registered; all who wait for the node share it.
    std::shared_ptr<bool> m_pArrived;
};
