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
    return hasProjectVariables() ? WizardTemplateSet::ProjectVariablesPage
                                 : WizardTemplateSet::ModelVariablesPage;
}

void WizardPageTemplateSet::enter()
{
    const QString output = m_pProject->outputPath();
    initLayout(m_pProject->templateSet(),
               output.isEmpty() ? QFileInfo(m_pProject->projectFile()).path() : output);
}

#include "moc_wizardpagetemplateset.cpp"
