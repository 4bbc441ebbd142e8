#pragma once

#include <QtGlobal>

class ZuVideNode;

/// The namespaces in which a node may lie: not below what it uses, not above what uses it.
struct NamespaceBounds
{
    /// As far as the node's parts, subtypes, instances and references tell. For a ReferenceType it
    /// looks at all nodes.
    [[nodiscard]] static NamespaceBounds of(const ZuVideNode *node);
    /// For a node that moves and stays as it is otherwise: its parent, its own types and name, its
    /// copies and the users of a DataType count, too.
    [[nodiscard]] static NamespaceBounds ofUnchanged(const ZuVideNode *node);

    quint16 lowest = 0;
    quint16 highest = 0xFFFF;
};
