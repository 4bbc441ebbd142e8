#pragma once

#include <QList>

class ZuVideNode;

/// What the context menu of the tree can offer, in the order of its entries.
enum class NodeCommand : int {
    AddType,
    ModifyType,
    ModifyInstanceDeclaration,
    AddInstance,
    ModifyInstance,
    CheckChildren,
    AddReferenceType,
    ModifyReferenceType,
    AddEnumeratedDataType,
    ModifyEnumeratedDataType,
    AddStructuredDataType,
    ModifyStructuredDataType,
    AddUnionDataType,
    ModifyUnionDataType,
    AddOptionSetDataType,
    ModifyOptionSetDataType,
    AddHistoricalConfiguration,
    ModifyHistoricalConfiguration,
    SelectAggregates,
    DeleteNode,
    RecalculateNodeIds,
    AdditionalReferences,
};

/// Those that make sense for the node and that the locks of the models allow.
[[nodiscard]] QList<NodeCommand> commandsFor(ZuVideNode *node);
