#pragma once

#include <QString>

/// Writes the numeric NodeIds of a model with their names into a text file.
class NodeIdsExporter
{
public:
    /// False when the file could not be written.
    [[nodiscard]] bool saveNodeIds(const QString &fileName, quint16 namespaceIndex) const;
};
