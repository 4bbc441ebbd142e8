#pragma once

#include "wizards/abstracttemplatesetpage.h"

class ProjectModel;

/// Asks which code an existing project generates from now on, and where.
class WizardPageTemplateSet final : public AbstractTemplateSetPage
{
    Q_OBJECT

public:
    WizardPageTemplateSet(const ProjectModel *project, AbstractProjectWizard *wizard);

    [[nodiscard]] int nextId() const override;

private:
    void enter() override;

    const ProjectModel *m_pProject;
};
