/*
 * Translates between absolute paths and the names in a project file, where filenameToWrite() and
 * fileName() are the two directions. Both go through the same table of program folders before they
 * fall back to the folder of the project file.
 */
#include "projectpaths.h"

#include "core/filepaths.h"
#include "documentation/location.h"
#include "project/templates.h"

#include <QDir>
#include <QFileInfo>

#include <array>

using namespace Qt::StringLiterals;

/// The beginning of the name with the folder for which it stands.
static std::array<std::pair<QString, QString>, 3> programFolders()
{
    return { { { u"($MODELS)/"_s, FilePaths::installedModels() },
               { u"($TEMPLATES)/"_s, Templates::defaultTemplatesFolder() },
               { u"($DOCUMENTATIONS)/"_s, NodeDocumentation::Location::currentLocation() } } };
}

ProjectPaths::ProjectPaths(const QString &projectFile)
    : m_strFolder(QFileInfo(projectFile).absolutePath())
{}

QString ProjectPaths::withSuffix(const QString &projectFile)
{
    static constexpr auto suffix = ".tt2pro"_L1;
    return projectFile.endsWith(suffix) ? projectFile : projectFile + suffix;
}

QString ProjectPaths::filenameToWrite(const QString &path) const
{
    // Tried first, so a file below a program folder is written with its placeholder even if the
    // project lies there too.
    for (const auto &[name, folder] : programFolders()) {
        if (const QString rest = FilePaths::pathBelow(folder, path); !rest.isEmpty())
            return name + rest;
    }
    const QString relative = FilePaths::nameFromFolder(m_strFolder, path);
    return relative.startsWith(u'#') ? "./"_L1 + relative : relative; // a comment otherwise
}

QString ProjectPaths::fileName(const QString &name) const
{
    if (name.isEmpty())
        return {};
    for (const auto &[start, folder] : programFolders()) {
        // The placeholder includes its slash, so one is put back: "($MODELS)/a/b.ua" becomes the
        // models folder with "/a/b.ua" behind it.
        if (name.startsWith(start))
            return QDir::cleanPath(folder + u'/' + name.sliced(start.size()));
    }
    return FilePaths::fromFolder(m_strFolder, name);
}
