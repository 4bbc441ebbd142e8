#pragma once

#include "core/uanodeid.h"

#include <QList>
#include <QPointer>
#include <QSet>

class ZuVideNode;

/// What a type, or a declaration, lets its instances refer to beside their own children.
///
/// Good for many instances, as long as the type does not change.
class AdditionalReferences
{
public:
    explicit AdditionalReferences(ZuVideNode *typeOrDeclaration);

    /// The declaration of an Object or Variable, else its type. Null for other nodes.
    [[nodiscard]] static ZuVideNode *originOf(ZuVideNode *node);

    /// References between nodes of the type run between their counterparts in the instance. One
    /// that exists stays; one whose counterpart is missing is left out, and so is one that would
    /// give a node two children of one name.
    void addTo(ZuVideNode *instance) const;

    /// After a type or declaration lost a reference: the instances lose what they got for it,
    /// unless something else that they were made from still has it. Marks the models that change;
    /// locked ones stay. No node goes.
    static void removeFromInstances(ZuVideNode *source, ZuVideNode *target,
                                    const UaNodeId &referenceType);

private:
    struct Reference
    {
        ZuVideNode *source = nullptr;
        QPointer<ZuVideNode> target; ///< may be a part of an instance, which can go
        UaNodeId type;
    };

    [[nodiscard]] static QList<Reference> referencesOf(ZuVideNode *node);
    /// For a node that was made from the source.
    static void add(ZuVideNode *node, const Reference &reference);
    /// Where the reference leads from a node that was made from its source. Null when the instance
    /// has no such node.
    [[nodiscard]] static ZuVideNode *targetFor(ZuVideNode *node, const Reference &reference);
    /// Whether the declaration or the type of the node gives it that reference.
    [[nodiscard]] static bool isGiven(ZuVideNode *node, const ZuVideNode *target,
                                      const UaNodeId &referenceType);

    QSet<const ZuVideNode *> m_setDeclarations; ///< everything below the declaration, or the types
    QList<Reference> m_lstRootReferences;
};
