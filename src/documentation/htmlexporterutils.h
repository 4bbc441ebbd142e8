#pragma once

#include <QString>

/// Names and folders of the files that the page export writes.
class HtmlExporterUtils
{
public:
    /// True when the folder exists afterwards. The parent folder must exist.
    static bool createDirectory(const QString &parent, const QString &name);
    /// "machine_config" for "MachineConfig"
    [[nodiscard]] static QString decamelCase(const QString &name);
    /// The name in lower case, without what would lead to another folder.
    [[nodiscard]] static QString fileName(const QString &name);
};
