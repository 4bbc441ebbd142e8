#pragma once

#include "services/edits/enteredwork.h"
#include "services/edits/typeusers.h"
#include "services/models/modifiednamespaces.h"

#include <QCoreApplication>

#include <optional>

class AttributeFollowing;
class PartsThatGo;

/// The deletion of a node by the user. All is decided before anything changes.
///
/// With a node go its model children, its subtypes, its encodings, the copies that were made of it,
/// and the nodes that it holds unless a node that stays holds them, too.
class DeletionPlan
{
    Q_DECLARE_TR_FUNCTIONS(DeletionPlan)

public:
    explicit DeletionPlan(ZuVideNode *node);

    /// A locked model whose file would have to change. Such a plan must not be carried out.
    [[nodiscard]] std::optional<quint16> lockedModel() const;
    /// The sentence that says so; empty when there is none.
    [[nodiscard]] QString refusal() const;
    /// All that will go, the node itself first.
    [[nodiscard]] QList<QPointer<ZuVideNode>> nodes() const { return m_lstNodes + m_lstCopies; }

    /// What the user entered in the copies that go along, and in nodes that stay, but not with all
    /// their values and references.
    [[nodiscard]] EnteredWork lostWork() const;

    /// Moves what uses the types that go to other types, deletes the nodes and marks the models.
    void carryOut();

    // --- After that ---

    /// Instances, variables and structures that had to follow, and the ends of retyped references.
    [[nodiscard]] QList<ZuVideNode *> changedNodes() const;
    /// The nodes that lost a child.
    [[nodiscard]] QList<ZuVideNode *> formerParents() const;

private:
    void noteNeighbours();
    /// Other parts of instances go as well where the node, or the type, was narrower than what
    /// counts without it.
    [[nodiscard]] PartsThatGo partsThatFollow() const;
    // Both return the instances that were looked at.
    QList<QPointer<ZuVideNode>> deleteNodes(AttributeFollowing &following);
    QList<QPointer<ZuVideNode>> updateInstances(AttributeFollowing &following);
    /// The update may join a part that is only organized with its holder again, and copies with it:
    /// these would go, too.
    void releaseAgain();

    QList<QPointer<ZuVideNode>> m_lstNodes;
    /// Not deleted one by one: they go with their declarations, or get others.
    QList<QPointer<ZuVideNode>> m_lstCopies;
    TypeUsers m_users;
    QList<QPointer<ZuVideNode>> m_lstChanged;
    QList<QPointer<ZuVideNode>> m_lstParents;
    ModifiedNamespaceList m_models;
};
