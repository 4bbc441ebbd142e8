#pragma once

#include "app/windowcommands.h"

#include <QCoreApplication>
#include <QList>

class QMainWindow;
class QMenu;

/// Places the commands of the main window in its menu bar, its tool bars and the context menus of
/// its trees.
class WindowMenus
{
    Q_DECLARE_TR_FUNCTIONS(MainWindow)

public:
    WindowMenus(QMainWindow *window, const WindowCommands &commands);

    /// Only for an open project.
    [[nodiscard]] QMenu *projectMenu() const { return m_pProjectMenu; }
    /// Empty; the window fills it.
    [[nodiscard]] QMenu *recentProjects() const { return m_pRecentProjects; }

    // The context menus of the item "Models", of a model and of a node:
    [[nodiscard]] QMenu *modelsMenu() const { return m_pModelsMenu; }
    [[nodiscard]] QMenu *modelMenu() const { return m_pModelMenu; }
    [[nodiscard]] QMenu *nodeMenu() const { return m_pNodeMenu; }

private:
    void createToolBars();
    void createMenuBar();
    void createWindowMenu();
    void createContextMenus();
    void addToolBar(const QString &name, const QString &title, const QList<Command> &commands);
    QMenu *addMenu(const QString &name, const QString &title, const QList<Command> &commands);
    [[nodiscard]] QMenu *createMenu(const QString &title, const QList<Command> &commands) const;
    void addCommands(QWidget *widget, const QList<Command> &commands) const;

    QMainWindow *m_pWindow;
    const WindowCommands &m_commands;
    QMenu *m_pProjectMenu = nullptr;
    QMenu *m_pRecentProjects = nullptr;
    QMenu *m_pModelsMenu = nullptr;
    QMenu *m_pModelMenu = nullptr;
    QMenu *m_pNodeMenu = nullptr;
};
