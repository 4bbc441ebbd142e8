#pragma once

#include <QByteArray>
#include <QString>

/// Replaces a file, or makes it, once all its content is on the disk; until then the old file stays
/// whole. A file that has the content already keeps its time, so nothing is built anew from it.
/// Returns what went wrong, else an empty text.
///
/// All files of the user go through here: QSaveFile::commit() alone reports success, and replaces
/// the old file by a cut one, when the end of the content did not fit on the disk.
[[nodiscard]] QString saveFile(const QString &fileName, const QByteArray &content);
/// The same for recovery copies. It does not wait for the disk, which takes longer than a frame:
/// the content outlives the program, but not always the system.
[[nodiscard]] QString saveWithoutWaiting(const QString &fileName, const QByteArray &content);
/// False also for a file that is not there.
[[nodiscard]] bool hasContent(const QString &fileName, const QByteArray &content);
