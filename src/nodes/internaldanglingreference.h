#pragma once

#include "nodes/internalreference.h"

/// A link of which an end is known by its NodeId only. Once that node is loaded, the first
/// question for it enters the link there too. What files hold waits in AwaitedReferences.
class InternalDanglingReference : public InternalReference
{
public:
    InternalDanglingReference(ZuVideNode *source, const UaNodeId &targetId,
                              InternalReferenceType type);
    InternalDanglingReference(const UaNodeId &sourceId, ZuVideNode *target,
                              InternalReferenceType type);

    [[nodiscard]] ZuVideNode *source() const override;
    [[nodiscard]] ZuVideNode *target() const override;
    [[nodiscard]] UaNodeId sourceNodeId() const override;
    [[nodiscard]] UaNodeId targetNodeId() const override;

    void changePendingIds(const Renumbering &renumbering) override;

private:
    UaNodeId m_sourceId;
    UaNodeId m_targetId;
};
