/*
 * Fills the project variables page from the project itself and falls back on the values handed to
 * the constructor.
 */
#include "wizardpageprojectvariables.h"

#include "project/projectmodel.h"

WizardPageProjectVariables::WizardPageProjectVariables(const ProjectModel *project,
                                                       const QMap<QString, QString> &values,
                                                       AbstractProjectWizard *wizard)
    : WizardPageFlags(wizard)
    , m_pProject(project)
    , m_mapValues(values)
{
    setTitle(tr("Set Project Variables"));
}

QString WizardPageProjectVariables::initialValue(const TemplateSetVariable &variable) const
{
    const QString value = m_pProject->projectVariable(variable);
    // An empty value counts as lacking; a name that is in neither place gives an empty string.
    return value.isEmpty() ? m_mapValues.value(variable.name) : value;
}

#include "moc_wizardpageprojectvariables.cpp"
