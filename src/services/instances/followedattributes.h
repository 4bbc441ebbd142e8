#pragma once

#include "nodes/nodeattributes.h"

struct ValueShape;

/// What followers take over from their declarations, but for the names.
struct FollowedAttributes : NodeAttributes
{
    [[nodiscard]] static FollowedAttributes of(const ZuVideNode *node);
    /// What a node for which this is declared has without attributes of its own, but for value,
    /// type and reference, and for what it may narrow: data type, rank and rule. A method's
    /// arguments are no value of its own.
    [[nodiscard]] FollowedAttributes withoutOwnAttributes(const ZuVideNode *node) const;
    /// Those that followers may take over, with type, rule and reference.
    [[nodiscard]] static AttributeMask all();
    void take(AttributeMask attributes, const FollowedAttributes &from);
    /// All but type, rule and reference. A value that stays is carried over.
    void writeTo(ZuVideNode *node) const;
    void setShape(const ValueShape &shape);
    /// Where the two differ, but for what no follower takes. NaN is the same as NaN.
    [[nodiscard]] AttributeMask differencesTo(const FollowedAttributes &other) const;
    /// Where the node differs from these. Takes no copy of what it has.
    [[nodiscard]] AttributeMask differencesIn(const ZuVideNode *node) const;
    [[nodiscard]] bool isSameAs(const FollowedAttributes &other) const
    {
        return !differencesTo(other);
    }

    UaNodeId referenceType; ///< by which its model parent has it
    UaNodeId typeDefinition;
    UaNodeId modellingRule;
};
