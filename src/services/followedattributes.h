#pragma once

#include "nodes/zuvidenode.h"
#include "services/variableshape.h"

/// The attributes that followers take over from their declarations, but for the names.
struct FollowedAttributes
{
    [[nodiscard]] static FollowedAttributes of(const ZuVideNode *node);
    /// What the node has without attributes of its own: those of its declaration, but for value,
    /// type, rule and reference. A method's arguments are no value of its own.
    [[nodiscard]] static FollowedAttributes declaredFor(const ZuVideNode *node);
    /// All but type, rule and reference.
    void writeTo(ZuVideNode *node) const;
    /// Equal, where NaN is the same as NaN.
    [[nodiscard]] bool isSameAs(const FollowedAttributes &other) const;

    UaNodeId referenceType; ///< by which its model parent has it
    UaNodeId typeDefinition;
    UaNodeId modellingRule;
    UaLocalizedText description;
    quint32 writeMask = 0;
    quint32 userWriteMask = 0;
    quint8 eventNotifier = 0;
    bool executable = false;
    bool userExecutable = false;

    ValueShape shape;
    UaValue value;
    quint8 accessLevel = 0;
    quint8 userAccessLevel = 0;
    double minimumSamplingInterval = 0.0;
    bool historizing = false;
};
