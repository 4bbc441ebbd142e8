#pragma once

#include "nodes/nodeattributes.h"

struct ValueShape;

/// What followers take over from their declarations, but for the names.
struct FollowedAttributes : NodeAttributes
{
    [[nodiscard]] static FollowedAttributes of(const ZuVideNode *node);
    /// What the node has without attributes of its own: those of its declaration, but for value,
    /// type and reference. Only inside a type it has a rule. A method's arguments are no value of
    /// its own.
    [[nodiscard]] static FollowedAttributes declaredFor(const ZuVideNode *node);
    /// All but type, rule and reference. A value that stays is carried over.
    void writeTo(ZuVideNode *node) const;
    void setShape(const ValueShape &shape);
    /// Where the two differ, but for what no follower takes. NaN is the same as NaN.
    [[nodiscard]] AttributeMask differencesTo(const FollowedAttributes &other) const;
    [[nodiscard]] bool isSameAs(const FollowedAttributes &other) const
    {
        return !differencesTo(other);
    }

    UaNodeId referenceType; ///< by which its model parent has it
    UaNodeId typeDefinition;
    UaNodeId modellingRule;
};
