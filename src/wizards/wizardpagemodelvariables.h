#pragma once

#include "wizards/abstractwizardpage.h"

class ProjectModel;
class WizardModelsWidget;

/// Asks for the variables that the chosen template set wants of each model of a project.
class WizardPageModelVariables final : public AbstractWizardPage
{
    Q_OBJECT

public:
    WizardPageModelVariables(const ProjectModel *project, AbstractProjectWizard *wizard);

    /// For each model of the project, in its order, the values by name.
    [[nodiscard]] QList<QMap<QString, QString>> variables() const;

    [[nodiscard]] bool isComplete() const override;

private:
    void enter() override;
    void markStandardModels(const TemplateSetProject &set);

    const ProjectModel *m_pProject;
    QString m_strTemplateSet; ///< that the page was laid out for
    WizardModelsWidget *m_pList = nullptr;
};
