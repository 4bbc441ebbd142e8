/*
 * Keeps the documentation folder in the settings and falls back to a folder near the program.
 */
#include "location.h"

#include "core/quorvanesettings.h"

#include <QCoreApplication>
#include <QDir>

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

constexpr QLatin1StringView g_strGroup("DocumentationNs0");
constexpr QLatin1StringView g_strKey("Location");

QString withSlash(const QString &path)
{
    return path.endsWith(u'/') ? path : path + u'/';
}

} // namespace

QString Location::defaultLocation()
{
    // From "/opt/app/bin" this gives "/opt/opc_doc"; cleanPath() drops the final slash.
    return QDir::cleanPath(QCoreApplication::applicationDirPath() + "/../../opc_doc/"_L1);
}

QString Location::currentLocation()
{
    SettingsStore settings;
    settings.beginGroup(g_strGroup);
    // Also covers the default, which comes without a slash.
    return withSlash(settings.value(g_strKey, defaultLocation()).toString());
}

void Location::setCurrentLocation(const QString &path)
{
    SettingsStore settings;
    settings.beginGroup(g_strGroup);
    // The slash is added last, since cleanPath() would remove it again.
    settings.setValue(g_strKey, withSlash(QDir::cleanPath(path)));
}

} // namespace NodeDocumentation
