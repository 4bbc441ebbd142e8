#include "modellistcommands.h"

#include "app/modelsaving.h"
#include "app/projectlifecycle.h"
#include "core/quorvanesettings.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "project/projectupdate.h"
#include "project/treeviewproject.h"
#include "services/modeldependencies.h"
#include "services/modifiednamespaces.h"
#include "tree/uainformationmodel.h"
#include "widgets/waitcursor.h"

#include <QFileDialog>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

namespace {

/// Offers to list what uses the model.
void refuseToRemove(quint16 index)
{
    const QString reason
        = ModelListCommands::tr("Model is used by other models with higher NamespaceIndex.");
    Trace::writeLine(u"Cannot remove model. "_s + reason, Trace::Info);
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = ModelListCommands::tr("Cannot remove model."),
        .text = reason + u' ' + ModelListCommands::tr("Do you want to print the dependencies?"),
        .answers = { Answer::Yes, Answer::No },
        .harmlessAnswer = Answer::No
    };
    if (question.show() == Answer::Yes)
        ModelDependencies::printDependencies(index);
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

ModelListCommands::ModelListCommands(const TreeViewProject *tree, const ProjectLifeCycle *lifeCycle,
                                     QWidget *window)
    : QObject(window)
    , m_pTree(tree)
    , m_pLifeCycle(lifeCycle)
    , m_pWindow(window)
{}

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
    if (ModelDependencies::isUsedByModelWithHigherNamespace(index)) {
        refuseToRemove(index);
        return;
    }
    if (ModelSaving::unsavedModels().contains(model) && !ProjectLifeCycle::checkAndSaveModel(model))
        return;
    const WaitCursor cursor;
    ModifiedNamespaces::createInstance()->namespaceSaved(index); // or its changes are given up
    finish(ProjectUpdate::createInstance()->removeModel(index));
}

void ModelListCommands::sltExternalUpdate()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    const auto index = quint16(model->namespaceIndex());
    QList<quint16> dependent;
    if (ModelDependencies::isUsedByModelWithHigherNamespace(index))
        dependent = ModelDependencies::usedByModels(index);
    if (!mayReload(index, dependent))
        return;
    const QString fileName = externalModelFilename(model);
    if (fileName.isEmpty())
        return;
    const WaitCursor cursor;
    finish(ProjectUpdate::createInstance()->updateModelAndReloadHigher(index, fileName, dependent));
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

void ModelListCommands::finish(const QList<UaNodeId> &changedNodes)
{
    if (UaInformationModel *tree = m_pLifeCycle->informationModel()) {
        for (const UaNodeId &node : changedNodes)
            tree->updateNode(node);
    }
    emit projectModified();
}

#include "moc_modellistcommands.cpp"
