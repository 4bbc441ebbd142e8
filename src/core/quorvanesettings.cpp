/*
 * Looks up preferences in the user's INI file at each call, so a changed value counts from the
 * next call on. The readers go through setting(), which opens a store, enters the group and
 * returns the stored value or the given default; they then convert it to a number or a switch.
 */
#include "quorvanesettings.h"

#include <QVariant>

using namespace Qt::StringLiterals;

static QVariant setting(QAnyStringView group, QAnyStringView key, const QVariant &defaultValue)
{
    SettingsStore settings;
    // No endGroup() is needed, since the group ends with this local store.
    settings.beginGroup(group);
    return settings.value(key, defaultValue);
}

// The slash in the organisation name puts the INI file one folder deeper than a plain name would.
SettingsStore::SettingsStore()
    : QSettings(QSettings::IniFormat, QSettings::UserScope, u"velmora/quorvane"_s, u"quorvane"_s)
{}

bool checkBooleanSetting(QAnyStringView group, QAnyStringView key, bool defaultValue)
{
    return setting(group, key, defaultValue).toBool();
}

int QuorvaneSettingsAccess::NodeAccessInfo_Mode()
{
    using namespace QuorvaneSettings;
    // The key needs its namespace here, because the bare name means this method. Text that is no
    // number gives 0, not the default, which stands in only for a missing key.
    return setting(NodeAccessInfo_Group, QuorvaneSettings::NodeAccessInfo_Mode,
                   NodeAccessInfo_Mode_Default)
        .toInt();
}

bool QuorvaneSettingsAccess::NodeAccessInfo_AddDefaultScopes()
{
    using namespace QuorvaneSettings;
    return setting(NodeAccessInfo_Group, NodeAccessInfo_AddDefaultRoles,
                   NodeAccessInfo_AddDefaultRoles_Default)
        .toBool();
}

int QuorvaneSettingsAccess::TypeNameCheck_Type()
{
    using namespace QuorvaneSettings;
    return setting(TypeNameCheck_Group, QuorvaneSettings::TypeNameCheck_Type,
                   TypeNameCheck_Type_Default)
        .toInt();
}

#include "moc_quorvanesettings.cpp"
