/*
 * Keeps copies of unsaved models in a folder of one window, with a list that tells which file each
 * copy belongs to and what that file's hash was. After a crash, restore() puts each copy back
 * where that overwrites nothing unknown, and otherwise renames it so that it is kept but not
 * offered again. The list is written by hand in the format of QSettings and read back through
 * QSettings, so both sides have to agree on keys and quoting.
 */
#include "recoveryfolder.h"

#include "core/knownfiles.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "modelfiles/abstractimporter.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QSettings>

#include <algorithm>
#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

// Written by writeList() and read by project() and listedCopies(). A list left by an earlier run
// is read with these names, so a renamed key would lose its entries.
constexpr auto projectKey = "CurrentProject"_L1;
constexpr auto modelsKey = "Models"_L1;
constexpr auto sourcesKey = "Sources"_L1;
constexpr auto hashesKey = "SourceHashes"_L1;

/// False for what another user has put there, or a link to somewhere else.
bool makePrivateFolder(const QString &path)
{
    // mkdir() fails when the folder exists from an earlier start, so its result is not looked at.
    // What counts is what lstat() then finds, and that does not follow a link.
    const QByteArray name = QFile::encodeName(path);
    struct stat status = {};
    ::mkdir(name, S_IRWXU);
    return ::lstat(name, &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == ::geteuid()
        && ::chmod(name, S_IRWXU) == 0;
}

/// That of the model in the file; empty when there is none.
QString namespaceOf(const QString &fileName)
{
    QString uri;
    QStringList otherUris;
    if (const auto reader = AbstractImporter::createReader(fileName))
        reader->readNamespaceUris(fileName, uri, otherUris);
    return uri;
}

/// Whether the copy may take the place of its file: that is as the window knew it.
bool fitsFile(const QString &copyFile, const RecoveryFolder::Copy &copy)
{
    const QString uri = namespaceOf(copyFile);
    // An empty sourceHash skips the comparison of namespaces, and the current hash then has to be
    // empty too.
    return !uri.isEmpty() && KnownFiles::currentHash(copy.source) == copy.sourceHash
        && (copy.sourceHash.isEmpty() || namespaceOf(copy.source) == uri);
}

/// A list as QSettings reads it.
QByteArray listEntry(QLatin1StringView key, const QStringList &texts)
{
    QByteArrayList quoted;
    for (QString text : texts) {
        // Backslashes go first: otherwise those added before the quotes would be doubled as well.
        // The text a"b becomes "a\"b" and C:\x becomes "C:\\x".
        text.replace(u'\\', "\\\\"_L1).replace(u'"', "\\\""_L1);
        // QSettings takes a leading @ as the mark of a special type, and a doubled one as a plain
        // @.
        quoted.append((text.startsWith(u'@') ? "\"@" : "\"") + text.toUtf8() + '"');
    }
    return key.data() + ("=" + quoted.join(", ")) + '\n';
}

} // namespace

RecoveryFolder::RecoveryFolder(const QString &path)
    : m_strPath(path)
    , m_strListFile(path + "restore.ini"_L1)
    , m_strLockFile(path + "window.lock"_L1)
{}

QString RecoveryFolder::root()
{
    // The second name carries the user id, as in "-1000", for when another user already owns the
    // first.
    for (const QString &name : { u"/velmora"_s, u"/velmora-%1"_s.arg(::geteuid()) }) {
        const QString folder = QDir::tempPath() + name;
        if (makePrivateFolder(folder) && makePrivateFolder(folder + "/quorvane"_L1))
            return folder + "/quorvane/"_L1;
    }
    return {};
}

std::unique_ptr<WindowLock> RecoveryFolder::lock() const
{
    std::unique_ptr<WindowLock> lock = WindowLock::take(m_strLockFile);
    // QSettings would wait half a minute for the lock that it had just made when the crash came.
    if (lock)
        QFile::remove(m_strListFile + ".lock"_L1);
    return lock;
}

bool RecoveryFolder::wasLocked() const
{
    return QFile::exists(m_strLockFile);
}

bool RecoveryFolder::renew(const QList<Copy> &copies) const
{
    const auto renewFile = [](const QString &fileName) {
        // Null for the times sets both to the present moment.
        return ::utimensat(AT_FDCWD, QFile::encodeName(fileName), nullptr, 0) == 0;
    };
    return copies.isEmpty()
        || (renewFile(m_strListFile) && std::ranges::all_of(copies, [&](const Copy &copy) {
                return renewFile(m_strPath + copy.name);
            }));
}

void RecoveryFolder::dropSavedCopies() const
{
    for (const Copy &copy : listedCopies()) {
        const QString file = m_strPath + copy.name;
        // Equal hashes mean that the file already has what the copy holds. The entry stays in the
        // list, but listedCopies() leaves it out once the copy is gone.
        if (KnownFiles::currentHash(copy.source) == KnownFiles::currentHash(file))
            QFile::remove(file);
    }
}

bool RecoveryFolder::hasCopies() const
{
    return !copyNames().isEmpty();
}

QStringList RecoveryFolder::restore(QStringList &restoredFiles) const
{
    QStringList places;
    for (const Copy &copy : listedCopies()) {
        places.append(restore(copy));
        if (places.constLast().isEmpty())
            restoredFiles.append(copy.source);
    }
    // Restored copies are deleted and those set aside no longer end in ".ua", so neither is found
    // here again.
    for (const QString &name : copyNames()) // the list lacks them
        places.append(setAside({ .name = name, .source = name, .sourceHash = {} }));
    places.removeAll(QString());
    return places;
}

void RecoveryFolder::clear() const
{
    QDir folder(m_strPath);
    // Files ending in ".unrestored" match none of these patterns and stay for the user.
    for (const QString &name :
         folder.entryList({ u"*.ua"_s, u"*.tt2pro"_s, u"unfinished"_s, u"*.new"_s }, QDir::Files))
        folder.remove(name);
    QFile::remove(m_strListFile);
}

QString RecoveryFolder::project() const
{
    return QSettings(m_strListFile, QSettings::IniFormat)
        .value("Project/"_L1 + projectKey)
        .toString();
}

QString RecoveryFolder::writeList(const QString &project, const QList<Copy> &copies) const
{
    QStringList names;
    QStringList sources;
    QStringList hashes;
    for (const Copy &copy : copies) {
        names.append(copy.name);
        sources.append(copy.source);
        // Written as hexadecimal digits, since the raw bytes would not survive as text. The three
        // lists belong together by position.
        hashes.append(QString::fromLatin1(copy.sourceHash.toHex()));
    }
    // QSettings would not tell that the disk is full.
    return saveWithoutWaiting(m_strListFile,
                              "[Project]\n" + listEntry(projectKey, { project }) + "\n[Models]\n"
                                  + listEntry(modelsKey, names) + listEntry(sourcesKey, sources)
                                  + listEntry(hashesKey, hashes));
}

QStringList RecoveryFolder::copyNames() const
{
    return QDir(m_strPath).entryList({ u"*.ua"_s }, QDir::Files);
}

/// Those that are there.
QList<RecoveryFolder::Copy> RecoveryFolder::listedCopies() const
{
    QSettings list(m_strListFile, QSettings::IniFormat);
    list.beginGroup("Models"_L1);
    const QStringList names = list.value(modelsKey).toStringList();
    const QStringList sources = list.value(sourcesKey).toStringList();
    const QStringList hashes = list.value(hashesKey).toStringList();
    QList<Copy> copies;
    // Names and sources of different length cannot be paired, so nothing is taken from such a
    // list. A missing hash only gives an empty one.
    for (qsizetype i = 0; i < names.size() && names.size() == sources.size(); ++i) {
        if (QFile::exists(m_strPath + names.at(i)))
            copies.append({ .name = names.at(i),
                            .source = sources.at(i),
                            .sourceHash = QByteArray::fromHex(hashes.value(i).toLatin1()) });
    }
    return copies;
}

/// Returns an empty text when the project has the changes again, else where they are.
QString RecoveryFolder::restore(const Copy &copy) const
{
    const bool isNodeSet = !copy.source.endsWith(".ua"_L1, Qt::CaseInsensitive); // it stays one
    // For "Plant.xml" the target is "Plant.restored.ua" beside it; for "Plant.ua" it is that file
    // itself.
    const QString target = isNodeSet
        ? copy.source.left(copy.source.lastIndexOf(u'.')) + ".restored.ua"_L1
        : copy.source;
    QFile file(m_strPath + copy.name);
    // A node set file is not overwritten, so its hash does not matter: the copy has to be readable
    // as a model and the target has to be free.
    const bool fits = isNodeSet ? !namespaceOf(file.fileName()).isEmpty() && !QFile::exists(target)
                                : fitsFile(file.fileName(), copy);
    if (!fits || !file.open(QIODevice::ReadOnly) || !saveFile(target, file.readAll()).isEmpty())
        return setAside(copy);
    // Only after the target has been written, so that the changes exist in one place at least.
    file.remove();
    Trace::writeLine(u"Restored: "_s + target, Trace::Info);
    // The project still lists the node set file without the changes, so the caller has to learn
    // where they are.
    return isNodeSet ? target : QString();
}

/// Under a name that no start offers again, which is returned.
QString RecoveryFolder::setAside(const Copy &copy) const
{
    const QString time = QDateTime::currentDateTime().toString(u"yyyyMMdd-hhmmsszzz"_s);
    // "m1.ua" becomes "m1.ua.", the time and ".unrestored", which the pattern "*.ua" does not
    // match. The time, down to milliseconds, keeps it apart from earlier ones.
    const QString kept = u"%1%2.%3.unrestored"_s.arg(m_strPath, copy.name, time);
    // If renaming fails, the copy stays under its old name and that path is returned.
    if (!QFile::rename(m_strPath + copy.name, kept))
        return m_strPath + copy.name;
    Trace::writeLine(
        u"Unsaved changes of %1 were not restored. They are kept in %2."_s.arg(copy.source, kept),
        Trace::Error);
    return kept;
}
