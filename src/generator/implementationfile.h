#pragma once

#include <QByteArray>
#include <QString>

/// Generated files that people complete by hand.
namespace ImplementationFile {

/// Writes the text. What the file held before stays beside it, under a name that the output tells;
/// where that fails, nothing is replaced. Returns what went wrong, else empty.
[[nodiscard]] QString replace(const QString &fileName, const QByteArray &text);

/// The file that tells of another one in the work folder that it is an implementation file.
[[nodiscard]] QString mark(const QString &workFile);

} // namespace ImplementationFile
