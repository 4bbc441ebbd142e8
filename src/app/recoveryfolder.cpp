#include "recoveryfolder.h"

#include "core/savefile.h"
#include "core/trace.h"
#include "modelfiles/abstractimporter.h"

#include <QDateTime>
#include <QDir>
#include <QFile>
#include <QLockFile>
#include <QSettings>

#include <sys/stat.h>
#include <unistd.h>

using namespace Qt::StringLiterals;

namespace {

constexpr auto projectKey = "Project/CurrentProject"_L1;
constexpr auto modelsKey = "Models/Models"_L1;
constexpr auto sourcesKey = "Models/Sources"_L1;

/// False for what another user has put there, or a link to somewhere else.
bool makePrivateFolder(const QString &path)
{
    const QByteArray name = QFile::encodeName(path);
    struct stat status = {};
    ::mkdir(name, S_IRWXU);
    return ::lstat(name, &status) == 0 && S_ISDIR(status.st_mode) && status.st_uid == ::geteuid()
        && ::chmod(name, S_IRWXU) == 0;
}

bool isModelFile(const QString &fileName)
{
    QString uri;
    QStringList otherUris;
    if (const auto reader = AbstractImporter::createReader(fileName))
        reader->readNamespaceUris(fileName, uri, otherUris);
    return !uri.isEmpty();
}

bool haveSameContent(const QString &firstName, const QString &secondName)
{
    QFile first(firstName);
    QFile second(secondName);
    return first.open(QIODevice::ReadOnly) && second.open(QIODevice::ReadOnly)
        && first.readAll() == second.readAll();
}

/// False when the copy has to stay because it can't take the place of the file.
bool replaceFile(const QString &fileName, const QString &copy)
{
    QString target = fileName;
    if (!fileName.endsWith(".ua"_L1, Qt::CaseInsensitive)) { // a NodeSet file stays one
        target = fileName.left(fileName.lastIndexOf(u'.')) + ".restored.ua"_L1;
        if (QFile::exists(target))
            return false;
    }
    QFile file(copy);
    if (!QFile::exists(fileName) || !isModelFile(copy) || !file.open(QIODevice::ReadOnly)
        || !saveFile(target, file.readAll()).isEmpty())
        return false;
    Trace::writeLine(u"Restored: "_s + target, Trace::Info);
    if (target != fileName) {
        Trace::writeLine(u"The project still reads %1. \"Update From File...\" with the restored "
                         "file brings the changes back."_s.arg(fileName),
                         Trace::Info);
    }
    return true;
}

} // namespace

RecoveryFolder::RecoveryFolder(const QString &path)
    : m_strPath(path)
    , m_strListFile(path + "restore.ini"_L1)
{}

QString RecoveryFolder::root()
{
    for (const QString &name : { u"/velmora"_s, u"/velmora-%1"_s.arg(::geteuid()) }) {
        const QString folder = QDir::tempPath() + name;
        if (makePrivateFolder(folder) && makePrivateFolder(folder + "/quorvane"_L1))
            return folder + "/quorvane/"_L1;
    }
    return {};
}

std::unique_ptr<QLockFile> RecoveryFolder::lock() const
{
    auto lock = std::make_unique<QLockFile>(m_strPath + "window.lock"_L1);
    lock->setStaleLockTime(0); // a window may be open for days
    if (!lock->tryLock())
        return nullptr;
    // QSettings would wait half a minute for the lock that it had just made when the crash came.
    QFile::remove(m_strListFile + ".lock"_L1);
    return lock;
}

void RecoveryFolder::setOldCopiesAside() const
{
    for (const auto &[name, source] : listedCopies()) {
        const QFileInfo file(source);
        if (haveSameContent(source, m_strPath + name)) // saved at the last moment
            QFile::remove(m_strPath + name);
        else if (file.exists() && file.lastModified() > QFileInfo(m_strPath + name).lastModified())
            setAside(name, source);
    }
}

bool RecoveryFolder::hasCopies() const
{
    return !copies().isEmpty();
}

void RecoveryFolder::restore() const
{
    for (const auto &[name, source] : listedCopies()) {
        if (replaceFile(source, m_strPath + name))
            QFile::remove(m_strPath + name);
        else
            setAside(name, source);
    }
    for (const QString &name : copies())
        setAside(name, name);
}

void RecoveryFolder::clear() const
{
    QDir folder(m_strPath);
    for (const QString &name : folder.entryList({ u"*.ua"_s, u"*.tt2pro"_s }, QDir::Files))
        folder.remove(name);
    QSettings(m_strListFile, QSettings::IniFormat).clear();
}

QString RecoveryFolder::project() const
{
    return QSettings(m_strListFile, QSettings::IniFormat).value(projectKey).toString();
}

void RecoveryFolder::setProject(const QString &fileName) const
{
    QSettings(m_strListFile, QSettings::IniFormat).setValue(projectKey, fileName);
}

void RecoveryFolder::setCopies(const QStringList &names, const QStringList &sources) const
{
    QSettings list(m_strListFile, QSettings::IniFormat);
    list.setValue(modelsKey, names);
    list.setValue(sourcesKey, sources);
}

QStringList RecoveryFolder::copies() const
{
    return QDir(m_strPath).entryList({ u"*.ua"_s }, QDir::Files);
}

/// The copies that are there, with the files that they belong to.
QList<std::pair<QString, QString>> RecoveryFolder::listedCopies() const
{
    const QSettings list(m_strListFile, QSettings::IniFormat);
    const QStringList names = list.value(modelsKey).toStringList();
    const QStringList sources = list.value(sourcesKey).toStringList();
    QList<std::pair<QString, QString>> listed;
    for (qsizetype i = 0; i < names.size() && names.size() == sources.size(); ++i) {
        if (QFile::exists(m_strPath + names.at(i)))
            listed.append({ names.at(i), sources.at(i) });
    }
    return listed;
}

/// Under a name that no start offers again.
void RecoveryFolder::setAside(const QString &name, const QString &source) const
{
    const QString time = QDateTime::currentDateTime().toString(u"yyyyMMdd-hhmmsszzz"_s);
    const QString kept = u"%1%2.%3.unrestored"_s.arg(m_strPath, name, time);
    if (QFile::rename(m_strPath + name, kept))
        Trace::writeLine(
            u"Unsaved changes of %1 were not restored. They are kept in %2."_s.arg(source, kept),
            Trace::Error);
}
