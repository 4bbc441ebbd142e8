/*
 * Fills the main window's tool bars, menu bar and context menus from lists of commands. The
 * actions come from WindowCommands and are shared: the same one can sit in a menu and a tool bar,
 * so a change of its state shows in both. The constructor does all the work, and it expects the
 * docks to be in the window already. Tool bars and the entries of the menu bar get object names,
 * by which other code can find them.
 */
#include "windowmenus.h"

#include <QDockWidget>
#include <QMainWindow>
#include <QMenu>
#include <QMenuBar>
#include <QToolBar>

using namespace Qt::StringLiterals;

namespace {

using enum Command;

// Stands for a gap in a list of commands. addCommands turns it into a separator and does not look
// up an action for it.
constexpr auto Separator = Command(-1);

// Both ends are included, and the order is that of the enumerators in Command. Moving or inserting
// one there therefore changes the menus built from a range, and the numbers between the ends must
// have no holes.
QList<Command> inOrder(Command first, Command last)
{
    QList<Command> commands;
    for (int command = int(first); command <= int(last); ++command)
        commands.append(Command(command));
    return commands;
}

} // namespace

WindowMenus::WindowMenus(QMainWindow *window, const WindowCommands &commands)
    : m_pWindow(window)
    , m_commands(commands)
{
    // Tool bars come first, because createWindowMenu, called from createMenuBar, finds them by
    // name to offer their toggle actions.
    createToolBars();
    createMenuBar();
    createContextMenus();
}

void WindowMenus::createToolBars()
{
    addToolBar(u"ProjectToolbar"_s, tr("Project Toolbar"),
               { NewProject, OpenProject, SaveAll, SaveProjectAs, Quit });
    addToolBar(u"ApplicationToolbar"_s, tr("Application Toolbar"), { Compile, CancelGeneration });
    addToolBar(u"ViewToolbar"_s, tr("View Toolbar"),
               { ViewModel, ViewTypes, ViewExtensions, Separator, Back, Forward });
}

void WindowMenus::createMenuBar()
{
    QMenu *file
        = addMenu(u"menu_File"_s, tr("&File"),
                  { NewProject, OpenProject, Separator, SaveProjectAs, SaveAll, Separator, Quit });
    m_pRecentProjects = createMenu(tr("Recent Projects"), {});
    // Inserted before the action of Quit, so the submenu stands between the last separator and
    // Quit.
    file->insertMenu(m_commands.action(Quit), m_pRecentProjects);

    addMenu(u"menu_Edit"_s, tr("&Edit"),
            { FindNode, UpdateInstances, RemoveUnreferencedNodes, FindUnreferencedNodes,
              RemoveTypesOfMethods });
    m_pProjectMenu = addMenu(u"menuProject"_s, tr("&Project"),
                             { AddStandardModel, AddExistingModel, AddNewModel, Separator,
                               ProjectSettings, SetOutputPath, OpenOutputPath, Separator,
                               OverwriteFiles, ImportDocumentation });
    createWindowMenu();
    addMenu(u"menuSettings"_s, tr("Settings"), { EditSettings, SelectNamespaces, SelectNodeIds });
    addMenu(u"menuHelp"_s, tr("&Help"),
            { WhatsThis, OpenHandbook, Separator, CheckForUpdates, Separator, About });
}

void WindowMenus::createWindowMenu()
{
    QMenu *menu = addMenu(u"menu_View"_s, tr("&Window"),
                          { ViewModel, ViewTypes, ViewExtensions, Separator });
    // Each name must be the object name of a dock that is already a child of the window, since its
    // toggle action is taken right here.
    for (const QString &name : { u"dwInformationModel"_s, u"dwProject"_s, u"dwErrorWindow"_s,
                                 u"AttributesWidow"_s, u"View"_s })
        menu->addAction(m_pWindow->findChild<QDockWidget *>(name)->toggleViewAction());
    menu->addSeparator();
    for (const QString &name : { u"ProjectToolbar"_s, u"ViewToolbar"_s, u"ApplicationToolbar"_s })
        menu->addAction(m_pWindow->findChild<QToolBar *>(name)->toggleViewAction());
}

void WindowMenus::createContextMenus()
{
    m_pModelsMenu = createMenu(
        tr("Models Menu"),
        { AddStandardModel, AddExistingModel, AddNewModel, ExportModels, EditNodeAccessInfoNames });
    m_pModelMenu = createMenu(tr("Model Menu"), inOrder(Generate, CheckConsistency));
    m_pNodeMenu = createMenu({}, inOrder(AddType, AdditionalReferences));
}

void WindowMenus::addToolBar(const QString &name, const QString &title,
                             const QList<Command> &commands)
{
    QToolBar *toolBar = m_pWindow->addToolBar(title);
    // The name serves findChild in createWindowMenu, and QMainWindow needs it to save and restore
    // the place of the tool bar.
    toolBar->setObjectName(name);
    addCommands(toolBar, commands);
}

QMenu *WindowMenus::addMenu(const QString &name, const QString &title,
                            const QList<Command> &commands)
{
    QMenu *menu = createMenu(title, commands);
    menu->setObjectName(name);
    m_pWindow->menuBar()->addMenu(menu);
    return menu;
}

QMenu *WindowMenus::createMenu(const QString &title, const QList<Command> &commands) const
{
    // The window is the parent and deletes the menu, also a context menu that never enters the
    // menu bar.
    auto *menu = new QMenu(title, m_pWindow);
    menu->setToolTipsVisible(true);
    addCommands(menu, commands);
    return menu;
}

void WindowMenus::addCommands(QWidget *widget, const QList<Command> &commands) const
{
    for (const Command command : commands) {
        if (command == Separator) {
            // Each separator is new and belongs to its widget, unlike the shared actions of the
            // commands.
            auto *separator = new QAction(widget);
            separator->setSeparator(true);
            widget->addAction(separator);
        } else {
            widget->addAction(m_commands.action(command));
        }
    }
}
