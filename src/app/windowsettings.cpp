/*
 * Carries the window's layout, the docks of its views and the last used files between the settings
 * store and the members. Reading and writing walk the same table of views, so a group name there
 * decides where a view is kept. The list of recent projects goes its own way: write leaves it out,
 * and addRecentProject stores it at once.
 */
#include "windowsettings.h"

#include "core/quorvanesettings.h"

#include <QFile>
#include <QMainWindow>

using namespace Qt::StringLiterals;

static constexpr qsizetype mostRecentProjects = 5;

/// The groups of the central views and what they hold.
static constexpr std::pair<QLatin1StringView, ViewSettings WindowSettings::*> views[]{
    { "Type"_L1, &WindowSettings::typesView },
    { "Model"_L1, &WindowSettings::modelView },
    { "Extensions"_L1, &WindowSettings::extensionsView },
    { "Templates"_L1, &WindowSettings::templatesView },
};

void WindowSettings::read(QMainWindow *window)
{
    SettingsStore settings;
    settings.beginGroup("MainWindow"_L1);
    if (settings.contains("windowState"_L1))
        window->restoreState(settings.value("windowState"_L1).toByteArray());
    if (settings.contains("windowGeometry"_L1))
        window->restoreGeometry(settings.value("windowGeometry"_L1).toByteArray());

    // Nested in MainWindow, so the views lie in MainWindow/DockWidgets.
    settings.beginGroup("DockWidgets"_L1);
    for (const auto &[group, view] : views)
        readViewSettings(settings, group, this->*view);
    // Back to MainWindow, where the keys below are kept.
    settings.endGroup();

    // The present value is the default, so a missing key leaves the member as it was.
    lastModelFile = settings.value("LastModelName"_L1, lastModelFile).toString();
    lastProjectFile = settings.value("LastProject"_L1, lastProjectFile).toString();
    m_lstRecentProjects = settings.value("RecentProjects"_L1).toStringList();
    dropMissingProjects();
}

void WindowSettings::write(const QMainWindow *window) const
{
    SettingsStore settings;
    settings.beginGroup("MainWindow"_L1);
    settings.setValue("windowState"_L1, window->saveState());
    settings.setValue("windowGeometry"_L1, window->saveGeometry());
    settings.setValue("LastFile"_L1, QString());
    settings.setValue("LastModelName"_L1, lastModelFile);
    settings.setValue("LastProject"_L1, lastProjectFile);

    settings.beginGroup("DockWidgets"_L1);
    for (const auto &[group, view] : views)
        writeViewSettings(settings, group, this->*view);
}

/// At once: other windows may have opened projects since, or be closed later.
void WindowSettings::addRecentProject(const QString &path)
{
    SettingsStore settings;
    settings.beginGroup("MainWindow"_L1);
    // Read afresh, so that projects added by other windows are not overwritten with this window's
    // older list.
    m_lstRecentProjects = settings.value("RecentProjects"_L1, m_lstRecentProjects).toStringList();
    dropMissingProjects();
    // A path already listed only moves to the front, so nothing else has to go. With five others
    // listed, a new path pushes out the last one and five remain.
    if (!m_lstRecentProjects.removeOne(path) && m_lstRecentProjects.size() >= mostRecentProjects)
        m_lstRecentProjects.removeLast();
    m_lstRecentProjects.prepend(path);
    settings.setValue("RecentProjects"_L1, m_lstRecentProjects);
}

void WindowSettings::dropMissingProjects()
{
    m_lstRecentProjects.removeIf([](const QString &path) { return !QFile::exists(path); });
}
