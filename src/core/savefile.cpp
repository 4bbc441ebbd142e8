#include "savefile.h"

#include "core/filepaths.h"
#include "core/knownfiles.h"

#include <QFile>
#include <QSaveFile>

#include <array>
#include <cerrno>
#include <cstdio>
#include <sys/stat.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

/// A full disk takes a part first and tells its error with the next part.
bool writeAll(QFileDevice &file, const QByteArray &content)
{
    qsizetype position = 0;
    while (position < content.size()) {
        const qint64 written
            = file.write(content.constData() + position, content.size() - position);
        if (written <= 0)
            return false;
        position += written;
    }
    return file.flush() || file.flush();
}

/// Gives the file the group of the one that it replaces, if the system allows that. With the user's
/// own, colleagues who share the folder could not save it any more.
void keepGroup(const QSaveFile &file)
{
    struct stat former = {};
    struct stat now = {};
    if (::fstat(file.handle(), &now) != 0 || now.st_gid != ::getegid() // the folder gave it one
        || ::stat(QFile::encodeName(file.fileName()), &former) != 0)
        return;
    [[maybe_unused]] const int result = ::fchown(file.handle(), uid_t(-1), former.st_gid);
}

} // namespace

bool hasContent(const QString &fileName, const QByteArray &content)
{
    QFile file(fileName);
    if (file.size() != content.size() || !file.open(QIODevice::ReadOnly | QIODevice::Unbuffered))
        return false;
    // Memory for a whole large file costs more than reading it.
    std::array<char, 64 * 1024> part{};
    QByteArrayView rest = content;
    while (!rest.isEmpty()) {
        const qint64 size = file.read(part.data(), part.size());
        if (size <= 0 || !rest.startsWith(QByteArrayView(part.data(), size)))
            return false;
        rest = rest.sliced(size);
    }
    return true;
}

QString saveFile(const QString &fileName, const QByteArray &content)
{
    if (hasContent(fileName, content)) {
        KnownFiles::remember(fileName, content);
        return {};
    }
    // QSaveFile itself takes a link's "../" for the folder above the link's name.
    QSaveFile file(FilePaths::linkEnd(fileName));
    if (!file.open(QIODevice::WriteOnly) || !writeAll(file, content))
        return file.errorString();
    keepGroup(file);
    // Thin volumes and network drives tell only now that they are full. Some file systems have no
    // sync at all.
    if (fsync(file.handle()) != 0 && errno != EINVAL)
        return qt_error_string(errno);
    if (!file.commit())
        return file.errorString();
    KnownFiles::remember(fileName, content);
    return {};
}

QString saveWithoutWaiting(const QString &fileName, const QByteArray &content)
{
    const QString newName = fileName + ".new"_L1;
    QFile file(newName);
    QString error;
    if (!file.open(QIODevice::WriteOnly) || !writeAll(file, content))
        error = file.errorString();
    file.close();
    if (error.isEmpty()
        && std::rename(QFile::encodeName(newName), QFile::encodeName(fileName)) != 0)
        error = qt_error_string(errno);
    if (!error.isEmpty())
        QFile::remove(newName);
    return error;
}
