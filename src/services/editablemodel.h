#pragma once

#include "nodes/zuvidenode.h"
#include "project/modellocking.h"

/// Whether the file that holds the node may change.
[[nodiscard]] inline bool isInEditableModel(const ZuVideNode *node)
{
    return ModelLocking::createInstace()->canEditModel(node->nodeId().namespaceIndex());
}
