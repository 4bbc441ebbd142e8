#pragma once

#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "services/models/modifiednamespaces.h"

#include <optional>

/// Whether the file that holds the node may change.
[[nodiscard]] inline bool isInEditableModel(const ZuVideNode *node)
{
    return ModelLocking::createInstace()->canEditModel(node->nodeId().namespaceIndex());
}

/// The highest model that may get new nodes. None when all are locked.
[[nodiscard]] inline std::optional<quint16> highestEditableModel()
{
    for (int index = UaNodeId::namespaceNumber() - 1; index >= 0; --index) {
        if (ModelLocking::createInstace()->takesNewNodes(quint16(index)))
            return quint16(index);
    }
    return std::nullopt;
}

/// Where the copy of a declaration lies, for a parent of that model: a lower model than that of the
/// declaration could not hold its names and types. Marks it when the parent's file does not have
/// the copy. None when it is locked.
[[nodiscard]] inline std::optional<quint16> claimModelForCopy(const ZuVideNode *declaration,
                                                              quint16 parentModel)
{
    const quint16 model = declaration->nodeId().namespaceIndex();
    if (model <= parentModel)
        return parentModel;
    if (!isInEditableModel(declaration))
        return std::nullopt;
    ModifiedNamespaces::createInstance()->namespaceMofified(model);
    return model;
}
