#pragma once

#include <QString>

/// Paths of files that need not exist.
namespace FilePaths {

/// The one path of a file, however its name is written.
[[nodiscard]] QString canonicalPath(const QString &fileName);
/// The file to which links of that name lead in the end, also when it is not there yet.
[[nodiscard]] QString linkEnd(const QString &fileName);

/// The absolute path of a name that counts from a folder. Behind a folder that is a link, "../"
/// leads to where the link ends, for the system and for everybody who opens the folder there.
[[nodiscard]] QString fromFolder(const QString &folder, const QString &name);
/// The name that leads from the folder to the file.
[[nodiscard]] QString nameFromFolder(const QString &folder, const QString &fileName);

/// What comes behind the folder and its slash; empty for files elsewhere.
[[nodiscard]] QString pathBelow(const QString &folder, const QString &fileName);
/// Whether the file is a link that does not end at a file below the folder.
[[nodiscard]] bool isLinkOutOf(const QString &folder, const QString &fileName);

/// The folder of the models that came with the program.
[[nodiscard]] QString installedModels();

} // namespace FilePaths
