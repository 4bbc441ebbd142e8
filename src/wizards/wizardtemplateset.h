#pragma once

#include "wizards/abstractprojectwizard.h"

class ProjectModel;
class ProjectModelNodeModel;
class WizardPageModelVariables;
class WizardPageProjectVariables;
class WizardPageTemplateSet;

/// Changes the template set, the output folder and the variables of a project.
class WizardTemplateSet final : public AbstractProjectWizard
{
    Q_OBJECT

public:
    enum Page : int { TemplateSetPage, ProjectVariablesPage, ModelVariablesPage };

    /// The values, by name, are proposed for project variables that the project lacks.
    WizardTemplateSet(ProjectModel *project, const QMap<QString, QString> &values,
                      QWidget *parent = nullptr);

    [[nodiscard]] QString templateSet() const override;
    [[nodiscard]] QString lastTemplateSet() const override;

    /// Whether the chosen set makes a model a standard one that could be edited until now.
    [[nodiscard]] bool locksModels() const;
    /// After "Finish": gives the project what was chosen. Nothing when the set can't be read.
    void setVariables();

private:
    [[nodiscard]] QList<ProjectModelNodeModel *> modelsOf(const TemplateSetProject &set) const;
    void setStandardModels(const TemplateSetProject &set);

    ProjectModel *m_pProject;
    WizardPageTemplateSet *m_pSetPage;
    WizardPageProjectVariables *m_pProjectVariablesPage;
    WizardPageModelVariables *m_pModelVariablesPage;
};
