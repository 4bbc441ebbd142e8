#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

class ZuVideNode;

/// What a variable can hold.
struct ValueShape
{
    [[nodiscard]] static ValueShape of(const ZuVideNode *variable);
    /// Whether a variable or subtype may have this shape where its type or declaration has the
    /// bound. A data type that is not loaded forbids nothing.
    [[nodiscard]] bool fits(const ValueShape &bound) const;
    /// This shape, but for what the bound forbids.
    [[nodiscard]] ValueShape within(const ValueShape &bound) const;

    UaNodeId dataType;
    int valueRank = -1;
    QList<quint32> arrayDimensions; ///< one with the rank

    bool operator==(const ValueShape &other) const = default;
};

/// Gives the variable another shape. Its value is carried over where it keeps its meaning, else the
/// other one takes its place, which may be null; a line tells of a value that is lost.
void reshape(ZuVideNode *variable, const ValueShape &shape, const UaValue &otherwise);

/// Lets a node that follows the declaration give up what contradicts it. All else stays.
void fitToDeclaration(ZuVideNode *node, const ZuVideNode *declaration);
