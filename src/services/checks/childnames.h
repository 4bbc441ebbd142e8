#pragma once

#include "nodes/zuvidenode.h"

#include <QCoreApplication>
#include <QMap>
#include <QSet>

#include <optional>

class DeclaredPlace;

/// What an edit makes of a child, or what a new one will be.
struct PlannedChild
{
    /// For a node that stays below its parent, or gets there by the reference type.
    [[nodiscard]] static PlannedChild
    asItIs(const ZuVideNode *node, const UaNodeId &referenceType = BaseNodeId::HasComponent);
    /// The target as it is.
    [[nodiscard]] static PlannedChild of(const UaReference *reference);
    /// Whether it can stand where the declaration is expected: it has its class, and the same or
    /// narrower types.
    [[nodiscard]] bool narrows(const PlannedChild &declaration) const;

    const ZuVideNode *node = nullptr; ///< null for a new one
    const ZuVideNode *declaration = nullptr; ///< from which a new one is made, if there is one
    ZuVideNode::NodeClass nodeClass = ZuVideNode::NoClass;
    UaQualifiedName browseName;
    UaNodeId referenceType; ///< by which the parent holds it
    UaNodeId typeDefinition;
    UaNodeId dataType;
    UaNodeId modellingRule;
    /// Of a Variable. Without one it gets that of its declaration.
    std::optional<int> valueRank = {};
};

/// Tells whether an edit gives a node, or the instances of a type, two aggregated children of one
/// BrowseName, or one that contradicts what is declared under its name. What was so before is no
/// obstacle.
class ChildNames
{
    Q_DECLARE_TR_FUNCTIONS(ChildNames)

public:
    /// The children are all that the parent will have. It is null when it is new itself. The origin
    /// is the supertype that a type will have, or the type of an instance.
    ChildNames(ZuVideNode *parent, ZuVideNode *origin, const QList<PlannedChild> &children);
    /// What the node's place and the origin declare for its children. The node may be null.
    [[nodiscard]] static QMap<UaQualifiedName, ZuVideNode *> declaredFor(const ZuVideNode *node,
                                                                         ZuVideNode *origin);
    /// That of the node as it is; null when there is none.
    [[nodiscard]] static ZuVideNode *typeOrSupertypeOf(const ZuVideNode *node);

    /// For children that are new there, or get other names. The others stay as they are.
    [[nodiscard]] static QString obstacleFor(ZuVideNode *parent,
                                             const QList<PlannedChild> &children);
    /// For an instance that gets another type, and keeps the children that it has.
    [[nodiscard]] static QString obstacleToType(ZuVideNode *instance, const UaNodeId &typeId);
    /// As a sentence; empty when there is none.
    [[nodiscard]] QString obstacle() const;

private:
    using Names = QMap<UaQualifiedName, PlannedChild>;

    [[nodiscard]] bool isNew(const PlannedChild &child) const;
    [[nodiscard]] static bool isRenamed(const PlannedChild &child);
    /// Whether the child never contradicts what is declared for it: a copy gives that up, or goes.
    [[nodiscard]] bool followsDeclaration(const PlannedChild &child,
                                          const ZuVideNode *declaration) const;
    /// Whether the child makes a mandatory part optional.
    [[nodiscard]] bool loosensRule(const PlannedChild &child, const ZuVideNode *declaration) const;
    [[nodiscard]] QString obstacleAmongSiblings() const;
    [[nodiscard]] QString obstacleAbove() const;
    [[nodiscard]] QString obstacleInSubtypes(const Names &names) const;
    /// For one that bears the name of the declaration.
    [[nodiscard]] bool followsByPlace(const ZuVideNode *child,
                                      const PlannedChild &declaration) const;
    [[nodiscard]] bool isRemoved(const ZuVideNode *node) const;
    [[nodiscard]] bool isDeclaredAnyway(const ZuVideNode *child, const DeclaredPlace &place,
                                        const PlannedChild &declaration) const;
    [[nodiscard]] QString obstacleInCopies(const Names &names) const;
    /// What subtypes and instances get under a name that this parent did not declare or inherit.
    [[nodiscard]] Names newDeclarations() const;

    /// Whether a node below the parent is another one than the declaration, and stays under its
    /// name.
    [[nodiscard]] bool isOther(const ZuVideNode *node, const PlannedChild &declaration) const;

    ZuVideNode *m_pParent;
    QList<PlannedChild> m_lstChildren; ///< the aggregated ones
    QSet<const ZuVideNode *> m_setFormerChildren;
    QSet<const ZuVideNode *> m_setRenamed;
    bool m_bChanged;
    QMap<UaQualifiedName, ZuVideNode *> m_mapInherited;
    QMap<UaQualifiedName, ZuVideNode *> m_mapFormerlyInherited;
};
