#include "filepaths.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

using namespace Qt::StringLiterals;

QString FilePaths::canonicalPath(const QString &fileName)
{
    const QFileInfo info(fileName);
    const QString canonical = info.canonicalFilePath();
    return canonical.isEmpty() ? QDir::cleanPath(info.absoluteFilePath()) : canonical;
}

QString FilePaths::pathBelow(const QString &folder, const QString &fileName)
{
    const QString path = QDir::cleanPath(fileName);
    QString start = QDir::cleanPath(folder);
    if (!start.endsWith(u'/'))
        start += u'/';
    return path.startsWith(start) ? path.sliced(start.size()) : QString();
}

bool FilePaths::isLinkOutOf(const QString &folder, const QString &fileName)
{
    const QFileInfo file(fileName);
    return file.isSymLink() && !file.canonicalFilePath().startsWith(canonicalPath(folder) + u'/');
}

QString FilePaths::installedModels()
{
    return QCoreApplication::applicationDirPath() + "/models"_L1;
}
