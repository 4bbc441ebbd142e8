#pragma once

#include "nodes/nodechanges.h"

/// Marks the models whose files differ by what happens while it exists, but for locked ones: for
/// changes of references, links and names outside a NodeEdit.
class ChangeMarker
{
public:
    ChangeMarker() = default;
    ~ChangeMarker();
    Q_DISABLE_COPY_MOVE(ChangeMarker)

private:
    NodeChanges m_changes;
};
