/*
 * Starts the settings wizard with the project's present template set and output path, then picks
 * the page that follows.
 */
#include "wizardpagetemplateset.h"

#include "project/projectmodel.h"
#include "wizards/wizardtemplateset.h"

#include <QFileInfo>

WizardPageTemplateSet::WizardPageTemplateSet(const ProjectModel *project,
                                             AbstractProjectWizard *wizard)
    : AbstractTemplateSetPage(wizard)
    , m_pProject(project)
{
    setTitle(tr("Select Template Set and Output Path"));
}

int WizardPageTemplateSet::nextId() const
{
    // Skips the page for project variables when the chosen set has none, so the user doesn't meet
    // an empty page.
    return hasProjectVariables() ? WizardTemplateSet::ProjectVariablesPage
                                 : WizardTemplateSet::ModelVariablesPage;
}

void WizardPageTemplateSet::enter()
{
    initLayout(m_pProject->templateSet(), m_pProject->outputPath(),
               QFileInfo(m_pProject->projectFile()).path());
}

#include "moc_wizardpagetemplateset.cpp"
