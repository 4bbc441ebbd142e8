#pragma once

#include "wizards/abstractprojectwizard.h"
#include "wizards/wizardsettings.h"

#include <functional>
#include <memory>

class ProjectModel;
class WizardPageCode;
class WizardPageExistingModels;
class WizardPageFlags;
class WizardPageNewModel;
class WizardPageProjectName;

/// Asks for everything that a new project needs, and puts it together.
class WizardProject final : public AbstractProjectWizard
{
    Q_OBJECT

public:
    enum Page : int { ProjectNamePage, CodePage, FlagsPage, ExistingModelsPage, NewModelPage };

    /// The function closes the open project, and is false when the user keeps it.
    explicit WizardProject(std::function<bool()> clearProject, QWidget *parent = nullptr);
    /// Remembers what was chosen, after "Cancel" too.
    ~WizardProject() override;

    /// After "Finish": closes the open project and loads the new one, which is not saved yet. Null
    /// when the user keeps the open project, or when loading fails; then nothing stays loaded.
    [[nodiscard]] std::unique_ptr<ProjectModel> projectModel();

    /// Asks before the file of another model is taken.
    void accept() override;

    // --- What a page needs of the others ---

    [[nodiscard]] QString templateSet() const override;
    [[nodiscard]] QString lastTemplateSet() const override { return m_settings.lastTemplateSet; }
    /// That of the last time; may be empty.
    [[nodiscard]] QString outputPath() const { return m_settings.outputPath; }
    /// With a "/" at the end.
    [[nodiscard]] QString projectPath() const;
    [[nodiscard]] int numberOfNonStandardModels() const;
    /// Whether a ticked base model has the namespace.
    [[nodiscard]] bool exists(const QString &namespaceUri) const;
    /// Whether a ticked base model is in that file, or will be once it is converted.
    [[nodiscard]] bool isBaseModelFile(const QString &path) const;

private:
    [[nodiscard]] std::unique_ptr<ProjectModel> createProject() const;
    [[nodiscard]] bool loadBaseModels(ProjectModel *project) const;
    void addNewModel(ProjectModel *project) const;
    void writeSettings();

    std::function<bool()> m_clearProject;
    WizardSettings m_settings;
    WizardPageProjectName *m_pNamePage;
    WizardPageCode *m_pCodePage;
    WizardPageFlags *m_pFlagsPage;
    WizardPageExistingModels *m_pModelsPage;
    WizardPageNewModel *m_pNewModelPage;
};
