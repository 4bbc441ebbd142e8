/*
 * Declares the main window, which holds the parts of the program as members and joins them by
 * signals and slots. A command goes from m_commands to the object that does its work, and what
 * that object reports comes back to a private slot here or goes straight to another part.
 * connectCommands() reaches through m_menus and most of the part pointers, so these must be set
 * before it runs.
 */
#pragma once

#include "app/messageboxes.h"
#include "app/windowcommands.h"
#include "app/windowmenus.h"
#include "app/windowsettings.h"
#include "project/projectmodel.h"
#include "wizards/wizardtemplatesetchooser.h"

#include <QMainWindow>

class CentralViews;
class ChangePropagation;
class CodeGeneration;
class CrashRecovery;
class ModelSaving;
class NodeDocuments;
class NodeSearch;
class OutputEdit;
class ProjectLifeCycle;
class QDockWidget;
class SelectionViews;
class SmallModelView;
class StatusProgress;
class TreeView;
class TreeViewProject;
class UpdateCheck;

/// The window of the program. It puts the parts together; what the commands do stands in classes of
/// their own.
class MainWindow : public QMainWindow
{
    Q_OBJECT

public:
    explicit MainWindow(QWidget *parent = nullptr);
    // Defined in a source file, because std::unique_ptr can delete a StatusProgress only where
    // that class is complete, and here it is just declared.
    ~MainWindow() override;

    /// Null while no project is open.
    [[nodiscard]] static ProjectModel *currentProject() { return ProjectModel::current(); }

    /// Shows the window, offers what a crash left, and opens the project if one is given.
    void start(const QString &projectFile);

    // A reference into the window, so it must not be kept longer than the window lives.
    [[nodiscard]] const WindowCommands &commands() const { return m_commands; }
    // Null until the part has been created, since the member starts as nullptr; the same holds for
    // centralViews().
    [[nodiscard]] ProjectLifeCycle *lifeCycle() const { return m_pLifeCycle; }
    [[nodiscard]] CentralViews *centralViews() const { return m_pViews; }

    void setModelActionsEnabled(bool enabled);
    void setModelSavingEnabled(bool enabled);
    void setProjectSavingEnabled(bool enabled);

protected:
    void closeEvent(QCloseEvent *event) override;

private:
    QDockWidget *addDock(Qt::DockWidgetArea area, const QString &name, const QString &title,
                         QWidget *widget);
    void createTrees();
    void createDocks();
    void connectParts();

    // Which class does the work of each command: mainwindow_commands.cpp.
    void connectCommands();
    void connectProjectCommands();
    void connectEditCommands();
    void connectHelpCommands();
    void connectDocumentCommands();
    void connectNodeEditCommands();
    void connectModelCommands();
    void connectModelListCommands();
    void connectExportCommands();
    void connectSettingsCommands();

    void updateRecentProjectsMenu();
    void selectFirstNode();
    void afterUpdateModelsInProject();

    void sltProjectOpened();
    void sltProjectClosing();
    void sltProjectNamed();
    void sltModified();
    void sltModelAdded();
    void sltNodesChanged();
    void sltSettingsChanged();
    void sltRecalculateNodeIds();
    void sltSelectNamespacesForTreeView();
    void sltGenerationStarted();
    void sltGenerationFinished();

    MessageBoxes m_messageBoxes;
    // Gets the window while its members are still being built, so its constructor can't rely on
    // the members declared below.
    WizardTemplateSetChooser m_templateSetChooser{ this };
    WindowSettings m_settings;
    WindowCommands m_commands;
    // Empty at first. It must be filled before connectProjectCommands(), which dereferences it
    // without asking.
    std::optional<WindowMenus> m_menus;
    std::unique_ptr<StatusProgress> m_pProgress;

    // These plain pointers delete nothing when the window goes: what they point to needs another
    // owner, such as a Qt parent.
    TreeViewProject *m_pProjectTree = nullptr;
    TreeView *m_pModelTree = nullptr;
    CentralViews *m_pViews = nullptr;
    SelectionViews *m_pSelection = nullptr;
    ChangePropagation *m_pChanges = nullptr;
    NodeDocuments *m_pDocuments = nullptr;
    SmallModelView *m_pOverview = nullptr;
    OutputEdit *m_pOutput = nullptr;
    CrashRecovery *m_pRecovery = nullptr;
    ModelSaving *m_pSaving = nullptr;
    ProjectLifeCycle *m_pLifeCycle = nullptr;
    CodeGeneration *m_pGeneration = nullptr;
    NodeSearch *m_pSearch = nullptr;
    UpdateCheck *m_pUpdateCheck = nullptr;
    bool m_bClosing = false;
};
