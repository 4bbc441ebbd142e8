#pragma once

#include <QtGlobal>

/// Takes the gaps out of a model's numeric NodeIds.
class ModelUpdate
{
public:
    /// Where the new numbers start.
    enum GapsHandling : int { FromStartIdentifier = 0, FromOne = 1 };

    /// Nodes from the start number on get the lowest free numbers in their order, never a higher
    /// one than before. Marks the model, and those that refer to its nodes, as changed.
    static void compressModel(quint16 namespaceIndex, quint32 startIdentifier,
                              GapsHandling gapsHandling);
};
