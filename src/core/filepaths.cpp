/*
 * Turns file names into comparable paths and into names relative to a folder, also for files that
 * do not exist yet. The difficulty is "../" behind a linked folder: cleaning the text leads to the
 * parent of the link, the system to the parent of its target.
 */
#include "filepaths.h"

#include <QCoreApplication>
#include <QDir>
#include <QFile>
#include <QFileInfo>

#include <filesystem>

using namespace Qt::StringLiterals;

QString FilePaths::canonicalPath(const QString &fileName)
{
    const QFileInfo info(fileName);
    const QString canonical = info.canonicalFilePath();
    // Qt gives an empty canonical path for a missing file.
    return canonical.isEmpty() ? QDir::cleanPath(info.absoluteFilePath()) : canonical;
}

QString FilePaths::linkEnd(const QString &fileName)
{
    constexpr int mostLinks = 40; // as many as the system follows
    std::filesystem::path path(QFile::encodeName(fileName).toStdString());
    std::error_code error;
    // A relative target counts from the link's folder: /a/link to ../b/f gives /a/../b/f. An
    // absolute target replaces the path. The limit ends circles of links.
    for (int links = 0; links < mostLinks && std::filesystem::is_symlink(path, error); ++links)
        path = path.parent_path() / std::filesystem::read_symlink(path, error);

    const QFileInfo end(QFile::decodeName(QByteArray::fromStdString(path.native())));
    const QString folder = QFileInfo(end.path()).canonicalFilePath();
    return folder.isEmpty() ? end.filePath() : folder + u'/' + end.fileName();
}

QString FilePaths::fromFolder(const QString &folder, const QString &name)
{
    const QString named = QDir::cleanPath(QDir(folder).absoluteFilePath(name));
    if (!name.startsWith("../"_L1))
        return named;
    const QString real = QDir::cleanPath(canonicalPath(folder) + u'/' + name);
    // With /p/link leading to /q/dir, "../x" is named /p/x but really /q/x. The first is taken
    // only if both are the same file or it alone exists.
    const bool isNamed = canonicalPath(named) == canonicalPath(real)
        || (QFileInfo::exists(named) && !QFileInfo::exists(real));
    return isNamed ? named : real;
}

QString FilePaths::nameFromFolder(const QString &folder, const QString &fileName)
{
    const QString path = QDir::cleanPath(fileName);
    const QString named = QDir(folder).relativeFilePath(path);
    if (!named.startsWith("../"_L1))
        return named;
    const QString realFolder = canonicalPath(folder);
    const QString real = QDir(realFolder).relativeFilePath(path);
    // The name by the written folder is kept only if it also works from the real one and is no
    // longer than the other.
    const bool leadsThere = canonicalPath(realFolder + u'/' + named) == canonicalPath(path);
    return leadsThere && named.size() <= real.size() ? named : real;
}

QString FilePaths::pathBelow(const QString &folder, const QString &fileName)
{
    const QString path = QDir::cleanPath(fileName);
    QString start = QDir::cleanPath(folder);
    // Without the slash, /a/b would also match /a/bc/f.
    if (!start.endsWith(u'/'))
        start += u'/';
    return path.startsWith(start) ? path.sliced(start.size()) : QString();
}

bool FilePaths::isLinkOutOf(const QString &folder, const QString &fileName)
{
    const QFileInfo file(fileName);
    // A broken link has an empty canonical path and so counts as leading out.
    return file.isSymLink() && !file.canonicalFilePath().startsWith(canonicalPath(folder) + u'/');
}

QString FilePaths::installedModels()
{
    return QCoreApplication::applicationDirPath() + "/models"_L1;
}
