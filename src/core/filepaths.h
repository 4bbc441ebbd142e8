#pragma once

#include <QString>

/// Paths of files that need not exist.
namespace FilePaths {

/// The one path of a file, however its name is written.
[[nodiscard]] QString canonicalPath(const QString &fileName);
/// What comes behind the folder and its slash; empty for files elsewhere.
[[nodiscard]] QString pathBelow(const QString &folder, const QString &fileName);
/// Whether the file is a link that does not end at a file below the folder.
[[nodiscard]] bool isLinkOutOf(const QString &folder, const QString &fileName);

/// The folder of the models that came with the program.
[[nodiscard]] QString installedModels();

} // namespace FilePaths
