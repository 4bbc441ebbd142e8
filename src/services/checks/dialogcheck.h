#pragma once

#include "core/uanodeid.h"

#include <QString>

class UaReference;
class ZuVideNode;

/// Decides whether the user may create a reference, and creates it.
class DialogCheck
{
public:
    /// Empty when the reference was created, else the reason why not.
    [[nodiscard]] static QString checkReference(ZuVideNode *source, ZuVideNode *target,
                                                const UaNodeId &referenceTypeId);
    /// Deletes the reference and creates one of the new type; after a refusal one of the old type.
    [[nodiscard]] static QString modifyReference(UaReference *reference,
                                                 const UaNodeId &newReferenceTypeId);

    /// Whether the node classes and types of the ends fit. The text gets the reason why not.
    [[nodiscard]] static bool isReferenceTypePossible(const ZuVideNode *source,
                                                      const ZuVideNode *target,
                                                      const UaNodeId &referenceTypeId,
                                                      QString &text);
    /// False when the reference would close a circle of HasChild references.
    [[nodiscard]] static bool isHierarchicalReferenceAllowed(ZuVideNode *source, ZuVideNode *target,
                                                             const UaNodeId &referenceTypeId);
};
