#pragma once

#include "services/followedattributes.h"

/// What this session knows of a node's attributes, type, rule and reference, although the node and
/// its declarations don't show it. It holds for each as long as that stays as it was then.
class AttributeMemory
{
public:
    enum Kind {
        Entered, ///< before the declarations said the same
        Outdated, ///< never entered: the declarations were changed elsewhere since
    };

    [[nodiscard]] static AttributeMask of(const ZuVideNode *node, Kind kind,
                                          const FollowedAttributes &own);
    [[nodiscard]] static bool isKnown(const ZuVideNode *node, Kind kind);
    /// In place of what was known.
    static void set(ZuVideNode *node, Kind kind, AttributeMask attributes);
};
