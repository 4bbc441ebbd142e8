#pragma once

#include "nodes/uareference.h"

/// A reference of which an end is known by its NodeId only. Once that node is loaded, the first
/// question for it enters the reference there too. What files hold waits in AwaitedReferences.
class UaDanglingReference : public UaReference
{
public:
    UaDanglingReference(ZuVideNode *source, const UaNodeId &targetId,
                        const UaNodeId &referenceType);
    UaDanglingReference(const UaNodeId &sourceId, ZuVideNode *target,
                        const UaNodeId &referenceType);
    UaDanglingReference(const UaNodeId &sourceId, const UaNodeId &targetId,
                        const UaNodeId &referenceType);
    ~UaDanglingReference() override;

    ZuVideNode *source() const override;
    ZuVideNode *target() const override;
    [[nodiscard]] UaNodeId sourceNodeId() const override;
    [[nodiscard]] UaNodeId targetNodeId() const override;

    void changePendingIds(const Renumbering &renumbering) override;

private:
    UaNodeId m_sourceId;
    UaNodeId m_targetId;
};
