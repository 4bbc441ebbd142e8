#pragma once

#include <QString>

/// Writes the numeric NodeIds of a model with their names into a text file.
class NodeIdsExporter
{
public:
    /// Whether the file holds such a list, or nothing.
    [[nodiscard]] static bool isOwnExport(const QString &fileName);
    /// False when the file could not be written.
    [[nodiscard]] bool saveNodeIds(const QString &fileName, quint16 namespaceIndex) const;
};
