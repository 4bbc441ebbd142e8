/*
 * Asks for the variables of the models that a project already contains. enter() makes one ticked
 * row for each model and fills it with the project's values, then markStandardModels() overrides
 * the rows whose files belong to the template set. The page can be read through variables() only
 * after it has been entered.
 */
#include "wizardpagemodelvariables.h"

#include "project/projectmodel.h"
#include "wizards/wizardmodelswidget.h"
#include "wizards/wizardwidgetmodelnocheck.h"

#include <QVBoxLayout>

WizardPageModelVariables::WizardPageModelVariables(const ProjectModel *project,
                                                   AbstractProjectWizard *wizard)
    : AbstractWizardPage(wizard)
    , m_pProject(project)
{
    setTitle(tr("Set Model Variables"));
}

QList<QMap<QString, QString>> WizardPageModelVariables::variables() const
{
    QList<QMap<QString, QString>> variables;
    // The rows are in the order of the project's models and offer no removal here, so the result
    // can be matched to the models by position.
    for (const WizardWidgetModel *row : m_pList->models())
        variables.append(row->variables());
    return variables;
}

bool WizardPageModelVariables::isComplete() const
{
    return m_pList && m_pList->isComplete();
}

void WizardPageModelVariables::enter()
{
    // Typed values survive leaving and entering the page as long as the template set is the same.
    if (m_pList && m_strTemplateSet == projectWizard()->templateSet())
        return;
    m_strTemplateSet = projectWizard()->templateSet();
    const TemplateSetProject set = projectWizard()->templateSetProject();
    auto *layout = renewLayout<QVBoxLayout>();
    m_pList = new WizardModelsWidget(set.modelVariables);
    layout->addWidget(m_pList);
    for (const ProjectModelNodeModel *model : m_pProject->models()) {
        auto *row = new WizardWidgetModelNoCheck(set.modelVariables);
        row->setModel(model->fileName());
        row->setChosen(true);
        row->setVariables(model->variables());
        connect(row, &WizardWidgetModel::sigChanged, this, &QWizardPage::completeChanged);
        m_pList->addModel(row);
    }
    markStandardModels(set);
}

/// The values that the set has for them replace those of the project.
void WizardPageModelVariables::markStandardModels(const TemplateSetProject &set)
{
    for (qsizetype i = 0; i < set.standardModels.size(); ++i) {
        const QString path = set.absoluteFilename(set.standardModels.at(i));
        for (WizardWidgetModel *row : m_pList->models()) {
            // Paths that differ only in case count as the same file.
            if (row->filename().compare(path, Qt::CaseInsensitive) != 0)
                continue;
            // The index ties a model to its defaults in the set. The search goes on after a match,
            // so every row with this path is marked.
            row->setStandard(set.defaultVariables.value(i));
        }
    }
}

#include "moc_wizardpagemodelvariables.cpp"
