#include "templates.h"

#include "core/quorvanesettings.h"

#include <QCoreApplication>
#include <QDir>

using namespace Qt::StringLiterals;

static constexpr auto lastPathKey = "Templates/LastPath"_L1;

QString Templates::defaultTemplatesFolder()
{
    const QString program = QCoreApplication::applicationDirPath();
    const QSettings config(program + "/config/template_config.ini"_L1, QSettings::IniFormat);
    const QString configured = config.value("TemplateSet/DefaultPath"_L1).toString();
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
