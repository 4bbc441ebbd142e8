#pragma once

#include "wizards/abstracttemplatesetpage.h"

class WizardProject;

/// Asks which code a new project generates, and where.
class WizardPageCode final : public AbstractTemplateSetPage
{
    Q_OBJECT

public:
    explicit WizardPageCode(WizardProject *wizard);

    [[nodiscard]] int nextId() const override;

private:
    void enter() override;

    const WizardProject *m_pWizard;
};
