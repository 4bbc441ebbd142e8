#include "modelcommands.h"

#include "app/modelsaving.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogconsistencycheck.h"
#include "project/projectmodel.h"
#include "project/treeviewproject.h"

ModelCommands::ModelCommands(const TreeViewProject *tree, ModelSaving *saving, QObject *parent)
    : QObject(parent)
    , m_pTree(tree)
    , m_pSaving(saving)
{}

void ModelCommands::sltSetGenerate()
{
    setGenerate(true);
    if (ProjectModel *project = ProjectModel::current())
        project->save();
}

void ModelCommands::sltUnsetGenerate()
{
    setGenerate(false);
}

void ModelCommands::sltSaveXML()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && !m_pSaving->exportXml(model))
        tellFailure(model);
}

void ModelCommands::sltExportNodeIds()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && !m_pSaving->exportNodeIds(model))
        tellFailure(model);
}

void ModelCommands::sltCheckConsistency()
{
    if (const ProjectModelNodeModel *model = m_pTree->selectedModel())
        DialogConsistencyCheck(quint16(model->namespaceIndex())).exec();
}

void ModelCommands::setGenerate(bool generate)
{
    ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    model->setGenerate(generate);
    ProjectModel::current()->setModified(true);
    emit projectModified();
}

void ModelCommands::tellFailure(const ProjectModelNodeModel *model)
{
    UserMessage::showError(tr("Export failed"),
                           tr("The model %1 could not be exported. The Output pane says why.")
                               .arg(model->namespaceUri()));
}
