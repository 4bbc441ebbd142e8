#pragma once

#include <QObject>

#include <functional>
#include <memory>

class CrashRecovery;
class ModelSaving;
class ProjectModel;
class ProjectModelNodeModel;
class QAction;
class UaInformationModel;
class WindowSettings;

/// Creates, opens, saves and closes the project of the main window. There is one at a time.
class ProjectLifeCycle : public QObject
{
    Q_OBJECT

public:
    /// The window is the parent of the file dialogs.
    ProjectLifeCycle(ModelSaving *saving, CrashRecovery *recovery, WindowSettings *settings,
                     QWidget *window);
    ~ProjectLifeCycle() override;

    /// Null while no project is open.
    [[nodiscard]] ProjectModel *project() const { return m_pProject.get(); }
    /// Null as well when the project has no base model.
    [[nodiscard]] UaInformationModel *informationModel() const { return m_pInformationModel.get(); }

    /// Asked before the models are offered for saving; false keeps the project open.
    void setDocumentsQuestion(const std::function<bool()> &check) { m_checkDocuments = check; }

    /// Another project has to be cleared first.
    bool loadProject(const QString &path);
    /// Closes the open project and opens another one. Nothing happens when the user cancels.
    void checkClearLoad(const QString &path);
    /// False when the user was asked about unsaved models and cancelled; then nothing is closed.
    bool clearProject(bool ask);
    /// Offers to save each modified model. False when the user cancels or a model could not be
    /// saved.
    [[nodiscard]] bool checkAndSaveModels();
    /// The same for one model.
    [[nodiscard]] static bool checkAndSaveModel(ProjectModelNodeModel *model);

    void sltNewProjectWizard();
    /// The short way, without a command: one dialog, then the first model.
    void sltNewProject();
    void sltChangeTemplateSet();
    void sltLoadProject();
    /// Opens the project that the entry of the menu names.
    void sltLoadProjectAction(const QAction *action);
    /// Also when no change was reported.
    bool sltSaveProject();
    void sltSaveProjectAs();
    void saveProjectAs(const QString &path);
    /// Models, then the project.
    bool sltSaveAll();

signals:
    void projectOpened();
    /// Nobody may hold on to nodes or to the project any more.
    void projectClosing();
    /// It has another name, file or place among the recent projects.
    void projectNamed();
    /// A new project has no model yet, and waits for the user to add one.
    void firstModelWanted();
    void projectModified();
    void everythingSaved();
    void statusChanged(const QString &text, int time);

private:
    void openNewProject();
    void openProject();
    void showModel();
    void nameProject(const QString &path);

    ModelSaving *m_pSaving;
    CrashRecovery *m_pRecovery;
    WindowSettings *m_pSettings;
    QWidget *m_pWindow;
    std::function<bool()> m_checkDocuments;
    std::unique_ptr<ProjectModel> m_pProject;
    std::unique_ptr<UaInformationModel> m_pInformationModel;
};
