#pragma once

#include "nodes/zuvidenode.h"

#include <QHash>

/// The nodes as they were at one moment, with what their references say of them. Declarations are
/// found by BrowseNames alone, not by the links that the program keeps.
class AddressSpace
{
public:
    /// Also of a node that is gone.
    using Key = const ZuVideNode *;
    struct Node
    {
        QPointer<ZuVideNode> node; ///< null once it is gone
        UaNodeId id;
        UaQualifiedName name;
        ZuVideNode::NodeClass nodeClass = ZuVideNode::NoClass;
        UaNodeId rule;
        UaNodeId dataType;
        int valueRank = -1;
        UaValue value;
        UaLocalizedText description;
        Key type = nullptr; ///< its type definition
        Key supertype = nullptr;
        QList<Key> holders; ///< the nodes with hierarchical references to it, and its parents
        QList<Key> parents; ///< by aggregating references, and by its ParentNodeId
        QList<Key> parts;
    };

    [[nodiscard]] static AddressSpace now();

    [[nodiscard]] const QHash<Key, Node> &nodes() const { return m_mapNodes; }
    /// An empty one when there was none.
    [[nodiscard]] const Node &at(Key key) const;
    /// "NorthHouse/RoofVent/Position (1:6020)"
    [[nodiscard]] QString path(Key key) const;

    /// The type and its supertypes.
    [[nodiscard]] QList<Key> lineage(Key type) const;
    /// The type that the node is or in which it stands; null outside types.
    [[nodiscard]] Key holdingType(Key key) const;
    /// Those of an instance and of all that it is a part of, with their supertypes.
    [[nodiscard]] QList<Key> typesAbove(Key instance) const;
    /// What declarations, types and supertypes have for the parts of a node or type, the nearest
    /// first, also several of one name.
    [[nodiscard]] QList<Key> declaredParts(Key holder) const;
    /// Those at whose place the node stands, the nearest first: of its BrowseName and NodeClass.
    [[nodiscard]] QList<Key> declarations(Key key) const;

private:
    /// The node, what it is a part of, and so on. The last one may be a type.
    [[nodiscard]] QList<Key> chain(Key key) const;

    QHash<Key, Node> m_mapNodes;
    mutable QHash<Key, QList<Key>> m_mapDeclaredParts;
    mutable QHash<Key, QList<Key>> m_mapDeclarations;
};
