#pragma once

#include "wizards/wizardpageflags.h"

class ProjectModel;

/// The variables of an existing project, with the values that they have.
class WizardPageProjectVariables final : public WizardPageFlags
{
    Q_OBJECT

public:
    /// The values, by name, stand in for those that the project lacks.
    WizardPageProjectVariables(const ProjectModel *project, const QMap<QString, QString> &values,
                               AbstractProjectWizard *wizard);

private:
    [[nodiscard]] QString initialValue(const TemplateSetVariable &variable) const override;

    const ProjectModel *m_pProject;
    QMap<QString, QString> m_mapValues;
};
