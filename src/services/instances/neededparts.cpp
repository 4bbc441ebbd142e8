/*
 * Searches mandatory, unshared parts depth first for a type or its subtypes: needType() and
 * needTypeBelow() call each other until one matches.
 */
#include "neededparts.h"

#include <algorithm>

bool NeededParts::needType(const UaNodeId &typeDefinition)
{
    return ZuVideNode::isTypeOrSubtype(typeDefinition, m_pWanted->nodeId())
        || needTypeBelow(ZuVideNode::findNode(typeDefinition));
}

bool NeededParts::needTypeBelow(ZuVideNode *typeOrDeclaration)
{
    if (!typeOrDeclaration || m_setVisited.contains(typeOrDeclaration))
        return false;
    // Entered before going down, so a type that contains itself, directly or by way of others,
    // does not recurse without end.
    m_setVisited.insert(typeOrDeclaration);
    return std::ranges::any_of(m_places.placeOfCopy(typeOrDeclaration).components(),
                               [this](const DeclaredPlace::Part &part) {
                                   return part.rule == BaseNodeId::Mandatory && !part.isShared
                                       && (needType(part.declaration->typeDefinitionId())
                                           || needTypeBelow(part.declaration));
                               });
}
