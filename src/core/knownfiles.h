#pragma once

#include <QByteArray>
#include <QString>

/// What the files of the user held when the program last read or wrote them. By that it notices
/// when somebody else has changed one.
namespace KnownFiles {

/// For a file that the program reads or writes with that content.
void remember(const QString &fileName, const QByteArray &content);
/// For a file as it is now: one that is going to be read, or that the user agreed to lose.
void remember(const QString &fileName);

/// When nothing that was read is loaded any more.
void forgetAll();

/// Stands for the content that the program knows; empty for other files.
[[nodiscard]] QByteArray knownHash(const QString &fileName);
/// Stands for what the file holds now; empty when it can't be read.
[[nodiscard]] QByteArray currentHash(const QString &fileName);

/// Whether somebody else has changed the file. One that is gone, or that the program does not know,
/// counts as unchanged.
[[nodiscard]] bool isChanged(const QString &fileName);
/// Whether a known file is no longer in its folder. Where that is gone, too, or cannot be written,
/// as the mount point of a drive that is away, the file may come back.
[[nodiscard]] bool isGone(const QString &fileName);
/// Asks before a changed file is replaced.
[[nodiscard]] bool mayReplace(const QString &fileName);
/// Says that the code or an export, whichever was written, lacks what somebody else has changed.
void tellIfChanged(const QString &fileName, const QString &output);

} // namespace KnownFiles
