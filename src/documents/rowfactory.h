#pragma once

#include "services/instances/declaredplaces.h"

#include <set>

class ModelNode;

/// Makes rows for the Children table; the caller owns them.
namespace RowFactory {

/// For the mandatory parts that an instance, or in type mode a declaration, gets from the type and
/// its supertypes, but for those whose names it has.
[[nodiscard]] QList<ModelNode *> fromType(const ZuVideNode *type, quint16 namespaceIndex,
                                          bool typeMode,
                                          const std::set<UaQualifiedName> &names = {});
/// For a part that an instance gets from the declaration.
[[nodiscard]] ModelNode *instanceOf(ZuVideNode *declaration, quint16 namespaceIndex);
/// For a declaration that repeats another one, and keeps its class and name.
[[nodiscard]] ModelNode *repetitionOf(ZuVideNode *declaration, quint16 namespaceIndex);

/// For an existing child of a type or declaration. The children of one share the places.
[[nodiscard]] ModelNode *forDeclaration(ZuVideNode *parent, ZuVideNode *child,
                                        DeclaredPlaces &places);

/// For the existing children of an instance, as far editable as what they stand for allows.
class InstanceParts
{
public:
    /// With another type than its own for an instance that may get that.
    InstanceParts(ZuVideNode *instance, const UaNodeId &typeId);

    [[nodiscard]] ModelNode *rowFor(ZuVideNode *child) const;

private:
    /// Null when the child stands for none.
    [[nodiscard]] ZuVideNode *placeholderOf(const ZuVideNode *child) const;

    DeclaredPlaces m_places;
    const DeclaredPlace &m_place;
    bool m_bOtherType;
    QList<ZuVideNode *> m_lstPlaceholders;
    quint16 m_iNamespaceIndex;
};

} // namespace RowFactory
