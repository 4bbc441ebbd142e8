/*
 * Stores the two dock switches of a central view under a settings group and reads them back. Both
 * functions close the group they open, so the caller's QSettings stays at its level.
 */
#include "viewsettings.h"

using namespace Qt::StringLiterals;

static constexpr auto attributesKey = "AttributesWindow"_L1;
static constexpr auto smallWindowKey = "SmallViewWindow"_L1;

ViewSettings ViewSettings::withoutDocks()
{
    ViewSettings settings;
    settings.setViewAttributes(false);
    settings.setViewSmallWindow(false);
    return settings;
}

void writeViewSettings(QSettings &settings, const QString &group, const ViewSettings &value)
{
    settings.beginGroup(group);
    settings.setValue(attributesKey, value.viewAttributes());
    settings.setValue(smallWindowKey, value.viewSmallWindow());
    settings.endGroup();
}

void readViewSettings(QSettings &settings, const QString &group, ViewSettings &value)
{
    settings.beginGroup(group);
    // The present value serves as the default, which is how a missing key leaves it unchanged.
    value.setViewAttributes(settings.value(attributesKey, value.viewAttributes()).toBool());
    value.setViewSmallWindow(settings.value(smallWindowKey, value.viewSmallWindow()).toBool());
    settings.endGroup();
}
