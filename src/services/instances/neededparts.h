#pragma once

#include "services/instances/declaredplaces.h"

/// Goes through the parts that instances cannot do without, at any depth, in search of a type.
class NeededParts
{
public:
    explicit NeededParts(const ZuVideNode *wantedType)
        : m_pWanted(wantedType)
    {}

    /// Whether it is the wanted one, or needs it below.
    [[nodiscard]] bool needType(const UaNodeId &typeDefinition);
    [[nodiscard]] bool needTypeBelow(ZuVideNode *typeOrDeclaration);

private:
    const ZuVideNode *m_pWanted;
    DeclaredPlaces m_places;
    QSet<const ZuVideNode *> m_setVisited;
};
