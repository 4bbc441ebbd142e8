#pragma once

#include "core/uanodeid.h"

#include <QString>

class ZuVideNode;

/// Decides whether the user may create a reference, and creates it.
class DialogCheck
{
public:
    /// Empty when the reference was created, else the reason why not.
    [[nodiscard]] static QString checkReference(ZuVideNode *source, ZuVideNode *target,
                                                const UaNodeId &referenceTypeId);
};
