/*
 * Applies a newly chosen template set, output path and variables to an existing project. The pages
 * only collect; the project is changed by setVariables(), which is to be called after the wizard
 * was accepted. Until then lastTemplateSet() still gives the project's old set, and comparing it
 * with the choice tells whether the set is another one, on which the treatment of the standard
 * models depends.
 */
#include "wizardtemplateset.h"

#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "wizards/wizardpagemodelvariables.h"
#include "wizards/wizardpageprojectvariables.h"
#include "wizards/wizardpagetemplateset.h"

#include <algorithm>

WizardTemplateSet::WizardTemplateSet(ProjectModel *project, const QMap<QString, QString> &values,
                                     QWidget *parent)
    : AbstractProjectWizard(parent)
    , m_pProject(project)
    , m_pSetPage(new WizardPageTemplateSet(project, this))
    , m_pProjectVariablesPage(new WizardPageProjectVariables(project, values, this))
    , m_pModelVariablesPage(new WizardPageModelVariables(project, this))
{
    setWindowTitle(tr("Project Settings"));
    setPage(TemplateSetPage, m_pSetPage);
    setPage(ProjectVariablesPage, m_pProjectVariablesPage);
    setPage(ModelVariablesPage, m_pModelVariablesPage);
}

QString WizardTemplateSet::templateSet() const
{
    return m_pSetPage->templateSet();
}

QString WizardTemplateSet::lastTemplateSet() const
{
    return m_pProject->templateSet();
}

bool WizardTemplateSet::locksModels() const
{
    // With an unchanged set the answer is false at once, without a look at the models.
    return templateSet() != lastTemplateSet()
        && std::ranges::any_of(modelsOf(templateSetProject()), [](const auto *model) {
               return ModelLocking::createInstace()->canEditModel(quint16(model->namespaceIndex()));
           });
}

void WizardTemplateSet::setVariables()
{
    const TemplateSetProject set = templateSetProject();
    if (set.fileName.isEmpty())
        return;
    // Must be worked out before the project is given the new set, because lastTemplateSet() asks
    // the project itself.
    const bool isOtherSet = templateSet() != lastTemplateSet();
    if (isOtherSet)
        setStandardModels(set);
    m_pProject->useTemplateSet(set);
    m_pProject->setOutputPath(m_pSetPage->outputPath());
    m_pProject->setProjectVariables(m_pProjectVariablesPage->variables());

    const QList<ProjectModelNodeModel *> models = m_pProject->models();
    const QList<QMap<QString, QString>> variables = m_pModelVariablesPage->variables();
    // Models and variables are matched by position, so the project's models must keep their order
    // from the page up to here. value(i) gives an empty map if the page has no entry for a model.
    for (qsizetype i = 0; i < models.size(); ++i) {
        if (isOtherSet) // else some may be for a colleague's version of the set
            models.at(i)->clearVariables();
        models.at(i)->addVariables(variables.value(i));
    }
}

QList<ProjectModelNodeModel *> WizardTemplateSet::modelsOf(const TemplateSetProject &set) const
{
    QList<ProjectModelNodeModel *> models;
    for (const QString &entry : set.standardModels) {
        // Standard models that the project does not contain are skipped.
        if (ProjectModelNodeModel *model = m_pProject->modelNode(set.absoluteFilename(entry)))
            models.append(model);
    }
    return models;
}

void WizardTemplateSet::setStandardModels(const TemplateSetProject &set)
{
    QStringList files;
    for (ProjectModelNodeModel *model : modelsOf(set)) {
        files.append(model->fileName());
        // Turns generation off for models that are standard in the new set. As this runs only when
        // the set changes, accepting the same set leaves the user's choice alone.
        model->setGenerate(false);
    }
    m_pProject->setStandardModels(files);
}

#include "moc_wizardtemplateset.cpp"
