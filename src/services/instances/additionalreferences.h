#pragma once

#include "nodes/awaitedreferences.h"

#include <QList>
#include <QPointer>

class ModifiedNamespaceList;
class UaReference;
class ZuVideNode;

/// What a type, or a declaration, lets its instances refer to beside their own children.
///
/// Good for many instances, as long as the type does not change.
class AdditionalReferences
{
public:
    struct Reference
    {
        ZuVideNode *source = nullptr;
        QPointer<ZuVideNode> target; ///< may be a part of an instance, which can go
        UaNodeId type;
    };

    explicit AdditionalReferences(ZuVideNode *typeOrDeclaration);

    /// The declaration of an Object or Variable, else its type. Null for other nodes.
    [[nodiscard]] static ZuVideNode *declarationOrTypeOf(ZuVideNode *node);

    /// References between nodes of the type run between their counterparts in the instance. One
    /// that exists stays; one whose counterpart is missing is left out, and so is one that would
    /// give a node two children of one name. The parts get those of their own declarations.
    void addTo(ZuVideNode *instance) const;
    /// For a new override: it refers to what the overridden node refers to, but to the parts of its
    /// own type, and what its type leads to that node leads to it.
    static void completeOverride(ZuVideNode *overriding);
    /// Before an override is deleted: what its type leads to it leads to the overridden node.
    static void releaseOverride(ZuVideNode *overriding);
    /// After a declaration got a reference: what overrides it gets that, too, where it had the same
    /// references of that type. Marks the models that change; locked ones stay.
    static void handOnToOverrides(ZuVideNode *declaration, ZuVideNode *target,
                                  const UaNodeId &referenceType);

    /// Before a type or declaration gets a reference: equal ones that its instances have already
    /// are the user's, and stay when it loses that again. A file does not tell them apart.
    static void keepInInstances(ZuVideNode *source, ZuVideNode *target,
                                const UaNodeId &referenceType);
    /// For an instance that has another type now: it loses what only this one gave it. Marks the
    /// models that change. No node goes.
    void removeFrom(ZuVideNode *instance) const;

    /// For a copy or override whose declaration goes: it follows the other one, and refers to what
    /// that one does where only the former gave it a reference. With null it keeps all. Marks the
    /// models that change.
    static void followOther(ZuVideNode *follower, ZuVideNode *declaration);

    /// Whether the declaration or the type of the node gives it that reference.
    [[nodiscard]] static bool isGiven(ZuVideNode *node, const ZuVideNode *target,
                                      const UaNodeId &referenceType);
    [[nodiscard]] static bool isGiven(const UaReference *reference);
    /// Those that the declaration or the type of the node gives it, and that it does without.
    [[nodiscard]] static QList<Reference> missingIn(ZuVideNode *node);
    /// Whether a declaration could have given the source such a reference: to another part of its
    /// instance, or to what stands below its model.
    [[nodiscard]] static bool mayBeGiven(const UaReference *reference);
    /// Whether the user drew a reference from or to the part of an instance, beside those that its
    /// type, its declaration and that of the other end give. What holds its own parts is not looked
    /// at, nor is a part whose declaration is not known.
    [[nodiscard]] static bool hasOwn(const ZuVideNode *part);

    /// After a type or declaration lost a reference: the instances lose what they got for it,
    /// unless something else that they were made from still has it. Marks the models that change;
    /// locked ones stay. No node goes.
    static void removeFromInstances(ZuVideNode *source, ZuVideNode *target,
                                    const UaNodeId &referenceType);
    /// The same for one that waits for a missing node or type.
    static void removeAwaitedFromInstances(ZuVideNode *source, const AwaitedReference &awaited);
    /// Unless something that the instance is made from still waits for the same.
    static void removeAwaited(ZuVideNode *instance, const AwaitedReference &awaited);
    /// What instances, and what was made from these in turn, have because the type or declaration
    /// has it, beside their own children.
    [[nodiscard]] static QList<Reference> copiesOf(ZuVideNode *typeOrDeclaration);
    /// What instances have because something refers to the declaration, or to a part of it.
    [[nodiscard]] static QList<Reference> copiesLeadingTo(ZuVideNode *declaration);
    /// Removes those of the copies that nothing gives their nodes any more, and returns them. Adds
    /// the models that change; locked ones stay.
    static QList<Reference> removeLost(QList<Reference> copies, ModifiedNamespaceList &changed);
    /// Those that the node has because its declaration or type gives them, beside its children.
    [[nodiscard]] static QList<Reference> givenTo(ZuVideNode *node);
    /// Adds those of one type that the node's declaration and type give it.
    static void restoreOfType(ZuVideNode *node, const UaNodeId &referenceType);

private:
    [[nodiscard]] static QList<Reference> referencesOf(ZuVideNode *node);
    /// Those that the declarations and types have.
    static void addGivenBy(const QList<ZuVideNode *> &givers, ZuVideNode *node);
    /// For a node that was made from the source.
    static void add(ZuVideNode *node, const Reference &reference);
    /// Where the reference leads from a node that was made from its source. Null when the instance
    /// has no such node.
    [[nodiscard]] static ZuVideNode *targetFor(ZuVideNode *node, const Reference &reference);
    /// Takes the references that the type and its subtypes lead to one node to another one, and
    /// marks the models that change. Locked ones stay.
    static void leadToOther(const ZuVideNode *former, ZuVideNode *now, const ZuVideNode *type);
    /// Those that the node has because the giver, which may be null, has them.
    [[nodiscard]] static QList<Reference> givenBy(ZuVideNode *giver, ZuVideNode *node);
    /// removeLost(), and marks the models that change.
    static void removeLostAndMark(const QList<Reference> &copies);
    /// Whether one of the others, which stand beside the declaration, holds instead of it: that
    /// overrides by references of that type what the declaration only repeats.
    [[nodiscard]] static bool isReplaced(ZuVideNode *declaration, const QList<ZuVideNode *> &others,
                                         const UaNodeId &referenceType);
    /// Whether the override has the references of that type which the overridden node has, without
    /// that to one target.
    [[nodiscard]] static bool hasSame(ZuVideNode *overriding, ZuVideNode *overridden,
                                      const UaNodeId &referenceType, const ZuVideNode *but);
    struct Counterpart
    {
        ZuVideNode *instance;
        ZuVideNode *target;
    };
    /// The nodes that were made from the source, with what stands there for the target. Copies
    /// inside types that lack it are passed over: their own copies may have it.
    [[nodiscard]] static QList<Counterpart> counterpartsOf(const Reference &original);
    /// Adds the references that were made for these, and for the added ones.
    [[nodiscard]] static QList<Reference> withCopies(QList<Reference> references);
    /// The declarations of the node, what it overrides, and its types.
    [[nodiscard]] static QList<ZuVideNode *> giversOf(ZuVideNode *node);
    /// Those of one type that the node's declaration and type have.
    [[nodiscard]] static QList<Reference> offeredTo(ZuVideNode *node,
                                                    const UaNodeId &referenceType);

    QList<Reference> m_lstRootReferences;
    QList<AwaitedReference> m_lstAwaited; ///< by the type or declaration itself
};
