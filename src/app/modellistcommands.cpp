/*
 * Carries out the commands that change which models a project has, or how their nodes are
 * numbered. ModelListQuestions decides whether a removal, renumbering or new reading may go on,
 * then ProjectUpdate or ModelUpdate does the work on the model selected in the tree. Open
 * documents are checked before the models change, and a failed check ends the command. Others
 * learn of the result through signals, which are sent once the change is made.
 */
#include "modellistcommands.h"

#include "app/modellistquestions.h"
#include "app/modelsaving.h"
#include "app/nodedocuments.h"
#include "app/projectlifecycle.h"
#include "core/filepaths.h"
#include "core/quorvanesettings.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogaddexistingmodel.h"
#include "dialogs/project/dialogaddmodel.h"
#include "dialogs/project/dialogcompress.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/projectupdate.h"
#include "project/treeviewproject.h"
#include "services/models/modifiednamespaces.h"
#include "widgets/waitcursor.h"

#include <QFileDialog>

using namespace Qt::StringLiterals;

ModelListCommands::ModelListCommands(TreeViewProject *tree, ProjectLifeCycle *lifeCycle,
                                     NodeDocuments *documents, QWidget *window)
    : QObject(window)
    , m_pTree(tree)
    , m_pLifeCycle(lifeCycle)
    , m_pDocuments(documents)
    , m_pWindow(window)
{}

// The signal follows whatever change() did, a cancelled dialog included, because change() returns
// nothing. Receivers can't take it as proof that the models differ.
void ModelListCommands::updateModelsInProject(const std::function<void()> &change)
{
    if (!m_pDocuments->checkDocuments())
        return;
    change();
    emit projectModified();
}

void ModelListCommands::sltAddStandardModel()
{
    updateModelsInProject([this] {
        addExistingModel(FilePaths::installedModels(),
                         tr("Add a model that is provided by Quorvane."));
    });
}

void ModelListCommands::sltAddExistingModel()
{
    updateModelsInProject([this] {
        addExistingModel(m_pLifeCycle->project()->ownModelsFolder(),
                         tr("Add an existing user defined model."));
    });
}

void ModelListCommands::addExistingModel(const QString &startFolder, const QString &description)
{
    DialogAddExistingModel dialog(m_pLifeCycle->project(), startFolder, m_pWindow);
    dialog.setDescription(description);
    if (dialog.exec() != QDialog::Accepted)
        return;
    selectModelForNewNodes();
    afterAddExistingModel();
}

/// The last one that was added gets them, unless it is locked.
void ModelListCommands::selectModelForNewNodes()
{
    ProjectModel *project = m_pLifeCycle->project();
    // Read right after a dialog has added a model, when the default index is that of the new one.
    // If that model is locked, the tree keeps its selection and the project is told of it again.
    const quint16 added = ProjectModel::defaultNamespaceIndex();
    if (ModelLocking::createInstace()->canEditModel(added))
        m_pTree->selectModel(project->modelOfNamespace(added));
    else if (const ProjectModelNodeModel *selected = m_pTree->selectedModel())
        project->modelSelected(selected);
}

void ModelListCommands::afterAddExistingModel()
{
    // Saving comes first because a project without the base model is loaded from its file below,
    // which has to name the added model by then. If saving failed, nothing is loaded.
    const bool isSaved = m_pLifeCycle->sltSaveProject();
    if (m_pLifeCycle->informationModel())
        emit modelAdded();
    else if (isSaved) // the base model was missing, so nothing is shown yet
        m_pLifeCycle->checkClearLoad(m_pLifeCycle->project()->projectFile());
}

void ModelListCommands::sltAddNewModel()
{
    updateModelsInProject([this] { addNewModel(); });
}

void ModelListCommands::addNewModel()
{
    if (!m_pLifeCycle->informationModel()) {
        UserMessage::showWarning(tr("Cannot add model."),
                                 tr("Every project needs the base model."));
        return;
    }
    if (DialogAddModel(m_pLifeCycle->project(), m_pWindow).exec() != QDialog::Accepted)
        return;
    selectModelForNewNodes();
    m_pLifeCycle->sltSaveAll();
}

void ModelListCommands::sltRemoveModel()
{
    ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    // An edit that is applied now may make another model use this one.
    if (m_pDocuments->checkDocuments()
        && ModelListQuestions::mayRemove(quint16(model->namespaceIndex())))
        updateModelsInProject([this, model] { removeModel(model); });
}

void ModelListCommands::removeModel(ProjectModelNodeModel *model)
{
    // A false result ends the removal before anything has changed.
    if (ModelSaving::unsavedModels().contains(model) && !ProjectLifeCycle::checkAndSaveModel(model))
        return;
    const WaitCursor cursor;
    // Taken before the removal: the calls below work with the number, and the pointer isn't used
    // after them.
    const auto index = quint16(model->namespaceIndex());
    ModifiedNamespaces::createInstance()->namespaceSaved(index); // or its changes are given up
    emit nodesChanged(ProjectUpdate::createInstance()->removeModel(index));
}

void ModelListCommands::sltCompress()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    const auto index = quint16(model->namespaceIndex());
    if (ModelListQuestions::mayCompress(index))
        updateModelsInProject([this, index] { compress(index); });
}

void ModelListCommands::compress(quint16 index)
{
    DialogCompress dialog(index, m_pWindow);
    if (dialog.exec() != QDialog::Accepted)
        return;
    const WaitCursor cursor;
    ModelUpdate::compressModel(index, dialog.startingIdentifier(), dialog.gapsHandling());
}

void ModelListCommands::sltExternalUpdate()
{
    // The tests stop at the first that fails. checkDocuments() has to come before
    // modelsToReload(), since an edit that is applied now can add to the unsaved models that are
    // looked for there.
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model || !ModelListQuestions::mayUpdate(model) || !m_pDocuments->checkDocuments())
        return;
    const auto index = quint16(model->namespaceIndex());
    const QList<quint16> dependent = ModelListQuestions::modelsToReload(index);
    // This may already save dependent models, and they stay saved if no file is chosen afterwards.
    if (!ModelListQuestions::mayReload(index, dependent))
        return;
    if (const QString fileName = externalModelFilename(model); !fileName.isEmpty())
        reload(index, fileName, dependent);
}

void ModelListCommands::reload(quint16 index, const QString &fileName,
                               const QList<quint16> &dependent)
{
    const WaitCursor cursor;
    // A QPointer turns null once its node is deleted, which reading anew can do. The NodeId is
    // copied beforehand because the node can't be asked for it any more.
    const QPointer selected = m_pDocuments->selectedNode();
    const UaNodeId selectedId = selected ? selected->nodeId() : UaNodeId();
    emit nodesChanged(
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(index, fileName, dependent));
    emit projectModified();
    // A selected node that survived needs no successor. Otherwise its NodeId is looked up, and if
    // no node has it now, no signal is sent.
    if (ZuVideNode *successor = selected ? nullptr : ZuVideNode::findNode(selectedId))
        emit selectedNodeReplaced(successor);
}

/// Starts with the file that was chosen for the model the last time.
QString ModelListCommands::externalModelFilename(const ProjectModelNodeModel *model) const
{
    SettingsStore settings;
    settings.beginGroup(QuorvaneSettings::ExternalUpdate_Group);
    settings.beginGroup(model->namespaceUri());
    const QString former
        = settings.value(QuorvaneSettings::ExternalUpdate_Filename, model->fileName()).toString();
    const QString fileName = QFileDialog::getOpenFileName(m_pWindow, tr("Select model"), former,
                                                          tr("Model Files") + " (*.ua *.xml)"_L1);
    // An empty name means that the dialog was cancelled; the former path is kept then.
    if (!fileName.isEmpty())
        settings.setValue(QuorvaneSettings::ExternalUpdate_Filename, fileName);
    return fileName;
}

#include "moc_modellistcommands.cpp"
