#pragma once

#include <QtGlobal>

class UaDataType;
class UaValue;
class ZuVideNode;

/// The namespaces in which a node may lie: not below what it uses, not above what uses it. A node
/// that moves takes its parts along.
struct NamespaceBounds
{
    /// As far as the node's parts, subtypes, instances and references tell. For a ReferenceType it
    /// looks at all nodes.
    [[nodiscard]] static NamespaceBounds of(const ZuVideNode *node);
    /// Also as far as the copies and overrides of the node and its parts tell, and the users of a
    /// DataType.
    [[nodiscard]] static NamespaceBounds withFollowers(const ZuVideNode *node);
    /// For a node that stays as it is otherwise: its parent, its own types and its name count, too.
    [[nodiscard]] static NamespaceBounds ofUnchanged(const ZuVideNode *node);
    /// For one that goes along with what holds it: a name in its own namespace moves, too.
    [[nodiscard]] static NamespaceBounds ofGoingAlong(const ZuVideNode *node);

    /// The lowest one that can store the node's own types, value and name.
    [[nodiscard]] static quint16 lowestFor(const ZuVideNode *node);
    /// For the NodeIds and names in the value.
    [[nodiscard]] static quint16 lowestFor(UaValue value);

    /// The lowest namespace with a variable, argument or field of the type; 0xFFFF without any.
    [[nodiscard]] static quint16 lowestUsing(const UaDataType *type);

    [[nodiscard]] bool contains(quint16 index) const { return index >= lowest && index <= highest; }

    quint16 lowest = 0;
    quint16 highest = 0xFFFF;
};
