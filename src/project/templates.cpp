/*
 * Finds the folders that hold template sets and lists the set files in them. The folder comes from
 * the settings if the user has chosen one, else from the program's configuration. The listing
 * walks a folder tree recursively, and one set of visited folders is shared by the whole walk.
 */
#include "templates.h"

#include "core/quorvanesettings.h"

#include <QCoreApplication>
#include <QDir>
#include <QLoggingCategory>
#include <QRegularExpression>
#include <QSet>

using namespace Qt::StringLiterals;

static constexpr auto lastPathKey = "Templates/LastPath"_L1;

namespace {
Q_LOGGING_CATEGORY(templateWalk, "quorvane.templatesets", QtInfoMsg)
}

static QStringList setsBelow(const QDir &folder, QSet<QString> &visited)
{
    // The canonical path has its links resolved, so a link back to a parent folder is recognised
    // and the recursion ends. It is empty for a folder that doesn't exist, which then yields no
    // files.
    const QString canonical = folder.canonicalPath();
    if (canonical.isEmpty() || visited.contains(canonical))
        return {};
    visited.insert(canonical);
    qCDebug(templateWalk) << "Current dir:" << folder.path();
    QStringList files;
    for (const QString &name : folder.entryList({ u"*.tt2set"_s }, QDir::Files)) {
        qCDebug(templateWalk) << "Adding:" << name;
        files.append(folder.filePath(name));
    }
    for (const QString &name : folder.entryList(QDir::Dirs | QDir::NoDotAndDotDot))
        files += setsBelow(folder.filePath(name), visited);
    return files;
}

QString Templates::defaultTemplatesFolder()
{
    const QString program = QCoreApplication::applicationDirPath();
    const QSettings config(program + "/config/template_config.ini"_L1, QSettings::IniFormat);
    const QString configured = config.value("TemplateSet/DefaultPath"_L1).toString();
    // A missing or relative entry gives the templates folder beside the program.
    return QDir::isAbsolutePath(configured) ? configured : program + "/templates"_L1;
}

QString Templates::lastTemplateFolder()
{
    const SettingsStore settings;
    return settings.contains(lastPathKey) ? settings.value(lastPathKey).toString()
                                          : defaultTemplatesFolder();
}

void Templates::setLastTemplateFolder(const QString &folder)
{
    SettingsStore().setValue(lastPathKey, folder);
}

QStringList Templates::findTemplateSets(const QString &folder)
{
    QSet<QString> visited;
    return setsBelow(folder, visited);
}

bool Templates::isVersionFolder(const QString &name)
{
    // Anchored, so "t12" matches, but "t", "t2a" and "set1" don't.
    static const QRegularExpression pattern(QRegularExpression::anchoredPattern(u"t\\d+"_s));
    return pattern.match(name).hasMatch();
}
