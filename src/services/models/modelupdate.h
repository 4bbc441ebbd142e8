#pragma once

#include "core/uanodeid.h"

#include <QMap>

#include <optional>

/// Renumbers the nodes of a model. It marks the model, and those that refer to its nodes, as
/// changed.
class ModelUpdate
{
public:
    /// Where the new numbers start.
    enum GapsHandling : int { FromStartIdentifier = 0, FromOne = 1 };

    /// Takes the gaps out of numeric NodeIds: nodes from the start number on get the lowest free
    /// numbers in their order, never a higher one than before.
    static void compressModel(quint16 namespaceIndex, quint32 startIdentifier,
                              GapsHandling gapsHandling);
    static void changeNodeIds(quint16 namespaceIndex, const QMap<UaNodeId, UaNodeId> &newIds);
    /// A locked model whose file would name other nodes after that.
    [[nodiscard]] static std::optional<quint16>
    lockedModelNaming(quint16 namespaceIndex, const QMap<UaNodeId, UaNodeId> &newIds);
};
