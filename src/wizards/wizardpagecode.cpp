/*
 * Lays out the inputs with the wizard's output and project paths, and passes over the flags page
 * when there are no project variables to ask for.
 */
#include "wizardpagecode.h"

#include "wizards/wizardproject.h"

WizardPageCode::WizardPageCode(WizardProject *wizard)
    : AbstractTemplateSetPage(wizard)
    , m_pWizard(wizard)
{
    setTitle(tr("Generate Code"));
}

int WizardPageCode::nextId() const
{
    return hasProjectVariables() ? WizardProject::FlagsPage : WizardProject::ExistingModelsPage;
}

void WizardPageCode::enter()
{
    initLayout({}, m_pWizard->outputPath(), m_pWizard->projectPath());
}

#include "moc_wizardpagecode.cpp"
