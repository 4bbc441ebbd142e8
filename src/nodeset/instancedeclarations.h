#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"

#include <QHash>
#include <QList>
#include <QMap>

class ZuVideNode;

/// Finds the node of a type from which each instance was made. Files don't tell it.
///
/// Everywhere else `DeclaredPlaces` answers that. It builds on the links that are made here: a part
/// with a name of its own stands at the place of the placeholder to which its link leads. Without
/// links only its type can tell.
///
/// For one walk over nodes that don't change: it remembers what it learned about them.
class InstanceDeclarations
{
public:
    /// Links the instance to its declaration, if one is loaded. What stands directly below a type
    /// is a declaration itself.
    void addInstanceDeclarationReference(ZuVideNode *node);

private:
    struct Children
    {
        QMap<UaQualifiedName, ZuVideNode *> byName;
        QList<ZuVideNode *> placeholders;
    };

    /// The node and the instances above it. A type at the top is none of them.
    [[nodiscard]] static QList<ZuVideNode *> pathToTop(ZuVideNode *node);
    /// The one of the name in the type or its nearest supertype.
    [[nodiscard]] ZuVideNode *declarationInType(ZuVideNode *type, const UaQualifiedName &name);
    /// One that the part may fill.
    [[nodiscard]] ZuVideNode *placeholderInType(ZuVideNode *type, const ZuVideNode *part);

    [[nodiscard]] UaNodeId typeDefinition(const ZuVideNode *node);
    /// The type first.
    [[nodiscard]] const QList<ZuVideNode *> &withSuperTypes(ZuVideNode *type);
    /// The first one of the name; null when there is none.
    [[nodiscard]] ZuVideNode *findChild(ZuVideNode *parent, const UaQualifiedName &name);
    [[nodiscard]] const Children &childrenOf(ZuVideNode *parent);

    QHash<const ZuVideNode *, UaNodeId> m_mapTypeDefinitions;
    QHash<const ZuVideNode *, QList<ZuVideNode *>> m_mapSuperTypes;
    QHash<const ZuVideNode *, Children> m_mapChildren;
};
