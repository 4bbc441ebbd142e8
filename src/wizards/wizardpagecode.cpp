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
    const QString remembered = m_pWizard->outputPath();
    initLayout({}, remembered.isEmpty() ? m_pWizard->projectPath() : remembered);
}

#include "moc_wizardpagecode.cpp"
