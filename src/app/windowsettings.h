#pragma once

#include "app/viewsettings.h"

#include <QStringList>

class QMainWindow;

/// What the window remembers from one start to the next.
class WindowSettings
{
public:
    /// Also restores the size of the window and the places of its docks and tool bars. It finds
    /// them by their object names.
    void read(QMainWindow *window);
    void write(const QMainWindow *window) const;

    /// Most recent first.
    [[nodiscard]] const QStringList &recentProjects() const { return m_lstRecentProjects; }
    /// Puts the project in front; the oldest gives way when there are too many.
    void addRecentProject(const QString &path);
    /// Forgets projects whose file is gone.
    void dropMissingProjects();

    QString lastModelFile;
    QString lastProjectFile;
    // The docks of each central view. A form shows the attributes itself, and needs the width.
    ViewSettings modelView;
    ViewSettings typesView = ViewSettings::withoutDocks();
    ViewSettings extensionsView = ViewSettings::withoutDocks();
    ViewSettings templatesView;

private:
    QStringList m_lstRecentProjects;
};
