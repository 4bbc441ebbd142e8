#pragma once

#include <QString>

/// How a project file names other files: below one of the program's folders, or from its own folder
/// on.
class ProjectPaths
{
public:
    explicit ProjectPaths(const QString &projectFile = {});

    /// With ".tt2pro" at the end, once.
    [[nodiscard]] static QString withSuffix(const QString &projectFile);

    [[nodiscard]] QString filenameToWrite(const QString &path) const;
    /// The absolute path of a name in the file; empty for an empty name.
    [[nodiscard]] QString fileName(const QString &name) const;

private:
    QString m_strFolder;
};
