#include "modelcommands.h"

#include "core/usermessage.h"
#include "dialogs/project/dialogconsistencycheck.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "project/treeviewproject.h"
#include "widgets/waitcursor.h"

ModelCommands::ModelCommands(const TreeViewProject *tree, QObject *parent)
    : QObject(parent)
    , m_pTree(tree)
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
    if (!model || !ModelOutput::mayExport(model)
        || !ModelOutput::mayExportTo(ModelOutput::exportFile(model)))
        return;
    const WaitCursor cursor;
    if (!ModelOutput::exportXml(model))
        tellFailure(model);
}

void ModelCommands::sltExportNodeIds()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && !ModelOutput::exportNodeIds(model))
        tellFailure(model);
}

void ModelCommands::sltCheckConsistency()
{
    if (const ProjectModelNodeModel *model = m_pTree->selectedModel())
        DialogConsistencyCheck(quint16(model->namespaceIndex())).exec();
}

void ModelCommands::sltLockModel()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && ModelLocking::createInstace()->lockModel(quint16(model->namespaceIndex())))
        emit projectModified();
}

void ModelCommands::sltUnlockModel()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && ModelLocking::createInstace()->unlockModel(quint16(model->namespaceIndex())))
        emit projectModified();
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

#include "moc_modelcommands.cpp"
