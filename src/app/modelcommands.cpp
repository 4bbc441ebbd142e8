/*
 * Carries out the commands for one model, the one selected in the project tree at the moment of
 * the call; without a selection nothing is changed. Most slots ask the user in a dialog, apply the
 * result and report it by a signal. Changes reach the project file in two ways: saveProject()
 * writes it at once, while reportChange() only marks it as modified and leaves the saving to the
 * user.
 */
#include "modelcommands.h"

#include "app/nodedocuments.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogconsistencycheck.h"
#include "dialogs/project/dialogmodelextensions.h"
#include "dialogs/project/dialogpublishmodel.h"
#include "dialogs/project/dialogrenamemodel.h"
#include "dialogs/project/dialogsetcolor.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/treeviewproject.h"
#include "services/models/modelpublisher.h"
#include "widgets/waitcursor.h"

// Tree and documents are kept as plain pointers and not owned, so they must outlive this object.
// The window is both QObject parent and parent of the dialogs.
ModelCommands::ModelCommands(const TreeViewProject *tree, NodeDocuments *documents, QWidget *window)
    : QObject(window)
    , m_pTree(tree)
    , m_pDocuments(documents)
    , m_pWindow(window)
{}

// Unlike sltUnsetGenerate() this saves the project at once. setGenerate() has marked it as
// modified before.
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

void ModelCommands::sltRenameProjectNode()
{
    ProjectModelNodeModel *model = m_pTree->selectedModel();
    // Index 0 is the namespace of OPC UA itself, which can't be renamed.
    if (!model || model->namespaceIndex() == 0)
        return;
    // Taken before the dialog, which can change the model: afterwards the old URI could no longer
    // be compared.
    const QString oldUri = model->namespaceUri();
    if (DialogRenameModel(ProjectModel::current(), model, m_pWindow).exec() != QDialog::Accepted)
        return;
    saveProject();
    emit modelSettingsChanged();
    if (model->namespaceUri() != oldUri) // a published model is named after its URI
        emit nodeModified(BaseNodeId::Server_Namespaces);
}

void ModelCommands::sltSetColor()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    DialogSetColor dialog(model->color(), m_pWindow);
    if (dialog.exec() != QDialog::Accepted)
        return;
    // Relies on a project being open, since a model is selected in its tree.
    ProjectModel::current()->setColor(model->namespaceIndex(), dialog.color());
    saveProject();
    emit modelSettingsChanged();
}

void ModelCommands::sltPublishModel()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    // Asked before the dialog opens; a no from the documents ends the command with nothing
    // published.
    if (!model || !m_pDocuments->checkDocuments())
        return;
    const auto index = quint16(model->namespaceIndex());
    const auto defaults = ModelPublishSettings::defaultPublishSettings(index);
    DialogPublishModel dialog(ModelPublisher::getSettings(index, defaults), m_pWindow);
    if (dialog.exec() != QDialog::Accepted)
        return;
    const WaitCursor cursor;
    if (!ModelPublisher::publish(index, dialog.settings())) {
        UserMessage::showWarning(
            tr("Publish Model"),
            tr("The model %1 could not be published. The Output pane says why.")
                .arg(model->namespaceUri()));
        return;
    }
    emit nodeModified(BaseNodeId::Server_Namespaces);
}

void ModelCommands::sltModelExtensions()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model
        && DialogModelExtensions(quint16(model->namespaceIndex()), m_pWindow).exec()
            == QDialog::Accepted)
        emit projectModified();
}

void ModelCommands::sltCheckConsistency()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && m_pDocuments->checkDocuments())
        DialogConsistencyCheck(quint16(model->namespaceIndex()), m_pWindow).exec();
}

void ModelCommands::sltLockModel()
{
    // The conditions run from left to right, so the model is locked only after the documents have
    // agreed, and a change is reported only if the locking succeeded. Unlocking doesn't ask the
    // documents.
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && m_pDocuments->checkDocuments()
        && ModelLocking::createInstace()->lockModel(quint16(model->namespaceIndex())))
        reportChange();
}

void ModelCommands::sltUnlockModel()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && ModelLocking::createInstace()->unlockModel(quint16(model->namespaceIndex())))
        reportChange();
}

void ModelCommands::setGenerate(bool generate)
{
    ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    model->setGenerate(generate);
    reportChange();
}

/// Of the project file, which waits to be saved.
void ModelCommands::reportChange()
{
    // Set before the signal, so that receivers already find the project modified.
    ProjectModel::current()->setModified(true);
    emit projectModified();
}

/// What could not be saved waits for the user's next attempt.
void ModelCommands::saveProject()
{
    // Marked first, so that the change counts as unsaved until save() succeeds. After a success no
    // projectModified is sent.
    ProjectModel::current()->setModified(true);
    if (!ProjectModel::current()->save())
        emit projectModified();
}

#include "moc_modelcommands.cpp"
