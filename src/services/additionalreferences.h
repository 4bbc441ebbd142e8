#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"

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
    /// that exists stays; one whose counterpart is missing is left out.
    void addTo(ZuVideNode *instance) const;

private:
    struct Reference
    {
        ZuVideNode *source;
        QPointer<ZuVideNode> target; ///< may be a part of an instance, which can go
        UaNodeId type;
    };

    [[nodiscard]] static QList<Reference> referencesOf(ZuVideNode *node);
    void add(ZuVideNode *instance, ZuVideNode *source, const Reference &reference) const;
    /// Null when the instance has no such node.
    [[nodiscard]] ZuVideNode *counterpart(ZuVideNode *instance, ZuVideNode *declaration) const;

    ZuVideNode *m_pDeclaration;
    QList<const ZuVideNode *> m_lstRoots; ///< the declaration or the type with its supertypes
    QSet<const ZuVideNode *> m_setDeclarations; ///< everything below the roots
    QList<Reference> m_lstRootReferences;
};
