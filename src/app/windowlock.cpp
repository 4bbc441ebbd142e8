/*
 * Holds an exclusive flock on a named file while the object lives. Before it renews or deletes
 * that file, it compares device and inode to see whether the name still leads to the file it has
 * locked.
 */
#include "windowlock.h"

#include <QFile>

#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>
#include <unistd.h>

WindowLock::WindowLock(QByteArray name, int file)
    : m_name(std::move(name))
    , m_iFile(file)
{}

std::unique_ptr<WindowLock> WindowLock::take(const QString &fileName)
{
    const QByteArray name = QFile::encodeName(fileName);
    const int file = ::open(name, O_RDWR | O_CREAT | O_CLOEXEC | O_NOFOLLOW, S_IRUSR | S_IWUSR);
    if (file < 0)
        return nullptr;
    // LOCK_NB makes a second taker fail at once instead of waiting.
    if (::flock(file, LOCK_EX | LOCK_NB) != 0) {
        ::close(file);
        return nullptr;
    }
    std::unique_ptr<WindowLock> lock(new WindowLock(name, file));
    return lock->isInPlace() ? std::move(lock) : nullptr; // its owner may just have deleted it
}

WindowLock::~WindowLock()
{
    // Deleted before the close, while the lock still keeps others from taking this file.
    if (isInPlace())
        ::unlink(m_name);
    ::close(m_iFile);
}

bool WindowLock::renew() const
{
    if (!isInPlace())
        return false;
    ::futimens(m_iFile, nullptr);
    return true;
}

bool WindowLock::isInPlace() const
{
    struct stat own = {};
    struct stat named = {};
    return ::fstat(m_iFile, &own) == 0 && ::lstat(m_name, &named) == 0 && own.st_dev == named.st_dev
        && own.st_ino == named.st_ino;
}
