#pragma once

#include "core/uanodeid.h"

#include <QList>

/// The types that were last chosen below some roots, the most recent first.
class RecentTypes
{
public:
    /// Where a chooser keeps its types, and what it shows before there are any.
    struct Preset
    {
        QString group; ///< of the settings; nothing is kept without one
        QList<UaNodeId> defaults;
        QString browseText;
    };
};
