#include "modellistcommands.h"

#include "app/modelsaving.h"
#include "app/nodedocuments.h"
#include "app/projectlifecycle.h"
#include "core/filepaths.h"
#include "core/quorvanesettings.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogaddexistingmodel.h"
#include "dialogs/project/dialogaddmodel.h"
#include "dialogs/project/dialogcompress.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "project/projectupdate.h"
#include "project/treeviewproject.h"
#include "services/modeldependencies.h"
#include "services/modifiednamespaces.h"
#include "widgets/waitcursor.h"

#include <QFileDialog>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

namespace {

enum class Users { All, Locked };

/// False when such users of the model would break. Offers to list them.
bool checkDependencies(quint16 index, const QString &title, Users users)
{
    const auto isLocked
        = [](quint16 user) { return ModelLocking::createInstace()->isLocked(user); };
    if (users == Users::All
            ? !ModelDependencies::isUsedByModelWithHigherNamespace(index)
            : std::ranges::none_of(ModelDependencies::usedByModels(index), isLocked))
        return true;
    const QString reason
        = ModelListCommands::tr("Model is used by other models with higher NamespaceIndex.");
    Trace::writeLine(title + u' ' + reason, Trace::Info);
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = title,
        .text = reason + u' ' + ModelListCommands::tr("Do you want to print the dependencies?"),
        .answers = { Answer::Yes, Answer::No },
        .harmlessAnswer = Answer::No
    };
    if (question.show() == Answer::Yes)
        ModelDependencies::printDependencies(index);
    return false;
}

/// The models whose changes a new reading would lose.
QList<quint16> unsavedAmong(const QList<quint16> &namespaces)
{
    QList<quint16> unsaved;
    for (const ProjectModelNodeModel *model : ModelSaving::unsavedModels()) {
        if (namespaces.contains(model->namespaceIndex()))
            unsaved.append(quint16(model->namespaceIndex()));
    }
    return unsaved;
}

/// A line for each.
QString listOf(const QList<quint16> &namespaces, const QString &line)
{
    QString text;
    for (const quint16 index : namespaces)
        text += u'\n' + line.arg(QString::number(index), UaNodeId::namespaceUri(index));
    return text;
}

bool askWhetherToReload(const QList<quint16> &dependent)
{
    const QString plural = dependent.size() > 1 ? u"s"_s : QString();
    const QString text = ModelListCommands::tr("Model is dependent on model%1").arg(plural)
        + listOf(dependent, u"- %1 (%2)"_s);
    Trace::writeLine(text, Trace::Info);
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = ModelListCommands::tr("Model dependencies"),
        .text = text + u'\n'
            + ModelListCommands::tr("Do you want to update the model und reload the other model%1?")
                  .arg(plural),
        .answers = { Answer::Yes, Answer::No },
        .harmlessAnswer = Answer::Yes
    };
    return question.show() == Answer::Yes;
}

bool askWhetherToSave(const QList<quint16> &unsaved)
{
    const QString plural = unsaved.size() > 1 ? u"s"_s : QString();
    const UserMessage question{ .kind = UserMessage::Kind::Warning,
                                .title = ModelListCommands::tr("Model modified"),
                                .text = ModelListCommands::tr("Modified model%1:").arg(plural)
                                    + listOf(unsaved, u" - Model %1 (%2)"_s) + u'\n'
                                    + ModelListCommands::tr("Do you want to save the changes?"),
                                .answers = { Answer::Yes, Answer::Cancel },
                                .harmlessAnswer = Answer::Yes };
    return question.show() == Answer::Yes;
}

bool save(quint16 index)
{
    const WaitCursor cursor;
    return ModelOutput::saveModel(ProjectModel::current()->modelOfNamespace(index));
}

/// Saving them first could write over the very file that shall be read.
bool askWhetherToDropChanges(quint16 index)
{
    const UserMessage question{ .kind = UserMessage::Kind::Warning,
                                .title = ModelListCommands::tr("Model modified"),
                                .text = ModelListCommands::tr("The model %1 has unsaved changes.")
                                            .arg(UaNodeId::namespaceUri(index)),
                                .informativeText = ModelListCommands::tr(
                                    "Do you want to lose them and read the model from a file?"),
                                .answers = { Answer::Yes, Answer::Cancel },
                                .harmlessAnswer = Answer::Cancel };
    return question.show() == Answer::Yes;
}

/// The models that build on this one are read from their files, too, so their changes are saved.
bool mayReload(quint16 index, const QList<quint16> &dependent)
{
    if (!dependent.isEmpty() && !askWhetherToReload(dependent))
        return false;
    if (!unsavedAmong({ index }).isEmpty() && !askWhetherToDropChanges(index))
        return false;
    const QList<quint16> unsaved = unsavedAmong(dependent);
    return unsaved.isEmpty() || (askWhetherToSave(unsaved) && std::ranges::all_of(unsaved, save));
}

} // namespace

ModelListCommands::ModelListCommands(const TreeViewProject *tree, ProjectLifeCycle *lifeCycle,
                                     NodeDocuments *documents, QWidget *window)
    : QObject(window)
    , m_pTree(tree)
    , m_pLifeCycle(lifeCycle)
    , m_pDocuments(documents)
    , m_pWindow(window)
{}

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
    if (dialog.exec() == QDialog::Accepted)
        afterAddExistingModel();
}

void ModelListCommands::afterAddExistingModel()
{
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
    if (!m_pLifeCycle->informationModel())
        UserMessage::showWarning(tr("Cannot add model."),
                                 tr("Every project needs the base model."));
    else if (DialogAddModel(m_pLifeCycle->project(), m_pWindow).exec() == QDialog::Accepted)
        m_pLifeCycle->sltSaveAll();
}

void ModelListCommands::sltRemoveModel()
{
    ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    const auto index = quint16(model->namespaceIndex());
    if (index == 0) {
        UserMessage::showWarning(tr("Cannot remove model."),
                                 tr("Every project needs the base model."));
        return;
    }
    // An edit that is applied now may make another model use this one.
    if (m_pDocuments->checkDocuments()
        && checkDependencies(index, tr("Cannot remove model."), Users::All))
        updateModelsInProject([this, model] { removeModel(model); });
}

void ModelListCommands::removeModel(ProjectModelNodeModel *model)
{
    if (ModelSaving::unsavedModels().contains(model) && !ProjectLifeCycle::checkAndSaveModel(model))
        return;
    const WaitCursor cursor;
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
    if (checkDependencies(index, tr("Cannot compress model."), Users::Locked))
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
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model || !m_pDocuments->checkDocuments())
        return;
    const auto index = quint16(model->namespaceIndex());
    QList<quint16> dependent;
    if (ModelDependencies::isUsedByModelWithHigherNamespace(index))
        dependent = ModelDependencies::usedByModels(index);
    if (!mayReload(index, dependent))
        return;
    if (const QString fileName = externalModelFilename(model); !fileName.isEmpty())
        reload(index, fileName, dependent);
}

void ModelListCommands::reload(quint16 index, const QString &fileName,
                               const QList<quint16> &dependent)
{
    const WaitCursor cursor;
    const QPointer selected = m_pDocuments->selectedNode();
    const UaNodeId selectedId = selected ? selected->nodeId() : UaNodeId();
    emit nodesChanged(
        ProjectUpdate::createInstance()->updateModelAndReloadHigher(index, fileName, dependent));
    emit projectModified();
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
    if (!fileName.isEmpty())
        settings.setValue(QuorvaneSettings::ExternalUpdate_Filename, fileName);
    return fileName;
}

#include "moc_modellistcommands.cpp"
