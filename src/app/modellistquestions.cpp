/*
 * Decides whether a model may be removed, renumbered or read anew, and asks the user where that
 * costs something. What rules an action out is tested first and explained, so the user confirms
 * only what can be done. ModelDependencies tells which other models are affected, and ModelLocking
 * whether those can be changed. For a new reading, the caller gets the list from modelsToReload()
 * and hands it to mayReload(), which may save models but leaves the reading to the caller.
 */
#include "modellistquestions.h"

#include "app/modelsaving.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "services/models/modeldependencies.h"
#include "widgets/waitcursor.h"

#include <QCoreApplication>

#include <algorithm>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

namespace {

// Looks texts up under one fixed context, which the translations have to use as well. A text
// without a translation comes back unchanged.
QString tr(const char *text)
{
    return QCoreApplication::translate("ModelListQuestions", text);
}

/// Offers to list what uses the model.
void refuseUsed(quint16 index, const QString &title)
{
    const QString reason = tr("Model is used by other models with higher NamespaceIndex.");
    Trace::writeLine(title + u' ' + reason, Trace::Info);
    const UserMessage question{ .kind = UserMessage::Kind::Warning,
                                .title = title,
                                .text
                                = reason + u' ' + tr("Do you want to print the dependencies?"),
                                .answers = { Answer::Yes, Answer::No },
                                .harmlessAnswer = Answer::No };
    // A yes only prints the list; the callers refuse in either case.
    if (question.show() == Answer::Yes)
        ModelDependencies::printDependencies(index);
}

/// For a locked model that would have to change. Nothing lists single references.
void refuseReferred(quint16 locked, const QString &title)
{
    const QString reason
        = tr("The locked model %1 refers to it.").arg(UaNodeId::namespaceUri(locked));
    Trace::writeLine(title + u' ' + reason, Trace::Info);
    UserMessage::showWarning(title, reason);
}

/// Nothing tells to which nodes a model refers that could not be loaded. Null when there is none.
const ProjectModelNodeModel *unloadedModel()
{
    const QList<ProjectModelNodeModel *> listed = ProjectModel::current()->listedModels();
    // An index of -1 marks a model that isn't loaded. The search stops at the first, which is
    // enough to refuse and to name its file.
    const auto unloaded = std::ranges::find(listed, -1, &ProjectModelNodeModel::namespaceIndex);
    return unloaded == listed.end() ? nullptr : *unloaded;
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

// Keeps the order and adds at the end: { 2, 3 } with { 3, 5, 5 } becomes { 2, 3, 5 }. The loop in
// modelsToReload() relies on that, as it walks a list that grows meanwhile.
void addMissing(QList<quint16> &namespaces, const QList<quint16> &added)
{
    for (const quint16 index : added) {
        if (!namespaces.contains(index))
            namespaces.append(index);
    }
}

/// A line for each.
QString listOf(const QList<quint16> &namespaces, const QString &line)
{
    QString text;
    // Each entry starts with a line break, so the text can follow a heading directly. Both values
    // go in with one arg() call, which leaves a percent sign in a URI alone.
    for (const quint16 index : namespaces)
        text += u'\n' + line.arg(QString::number(index), UaNodeId::namespaceUri(index));
    return text;
}

/// The models of which nodes have their names from the model.
QList<quint16> modelsWithNamesIn(quint16 index)
{
    QList<quint16> models;
    // The namespace of the NodeId tells to which model a node belongs, while its BrowseName is in
    // that of another. Many nodes of one model count once.
    for (const ZuVideNode *node : ModelDependencies::nodesWithNamesIn(index))
        addMissing(models, { node->nodeId().namespaceIndex() });
    return models;
}

// At least one list must have entries, or the question would not say what is lost; mayRemove()
// sees to that. A model can be in both.
bool askWhetherToRemove(const QList<quint16> &losers, const QList<quint16> &renamed)
{
    QStringList effects;
    if (!losers.isEmpty())
        effects.append(tr("These models refer to nodes of the model, and would lose these "
                          "references:")
                       + listOf(losers, u"- %1 (%2)"_s));
    if (!renamed.isEmpty())
        effects.append(tr("These models have BrowseNames in its namespace, which would move to "
                          "their own:")
                       + listOf(renamed, u"- %1 (%2)"_s));
    const UserMessage question{ .kind = UserMessage::Kind::Warning,
                                .title = tr("Remove Model"),
                                .text = effects.join(u'\n'),
                                .informativeText = tr("Do you want to remove the model?"),
                                .answers = { Answer::Yes, Answer::No },
                                .harmlessAnswer = Answer::No };
    return question.show() == Answer::Yes;
}

// Yes loses nothing yet: mayReload() asks about unsaved changes separately.
bool askWhetherToReload(const QList<quint16> &dependent)
{
    const QString plural = dependent.size() > 1 ? u"s"_s : QString();
    const QString text
        = tr("Model is dependent on model%1").arg(plural) + listOf(dependent, u"- %1 (%2)"_s);
    Trace::writeLine(text, Trace::Info);
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = tr("Model dependencies"),
        .text = text + u'\n'
            + tr("Do you want to update the model und reload the other model%1?").arg(plural),
        .answers = { Answer::Yes, Answer::No },
        .harmlessAnswer = Answer::Yes
    };
    return question.show() == Answer::Yes;
}

QString listOfUnsaved(const QList<quint16> &unsaved)
{
    return tr("Modified model%1:").arg(unsaved.size() > 1 ? u"s"_s : QString())
        + listOf(unsaved, u" - Model %1 (%2)"_s);
}

// There is no answer for going on without saving: Cancel gives up the whole update.
bool askWhetherToSave(const QList<quint16> &unsaved)
{
    const UserMessage question{ .kind = UserMessage::Kind::Warning,
                                .title = tr("Model modified"),
                                .text = listOfUnsaved(unsaved) + u'\n'
                                    + tr("Do you want to save the changes?"),
                                .answers = { Answer::Yes, Answer::Cancel },
                                .harmlessAnswer = Answer::Yes };
    return question.show() == Answer::Yes;
}

// Here Yes loses work, so Cancel is the harmless answer, the reverse of askWhetherToSave().
bool askWhetherToDropChanges(const QList<quint16> &unsaved)
{
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = tr("Model modified"),
        .text = listOfUnsaved(unsaved),
        .informativeText = unsaved.size() > 1
            ? tr("Do you want to lose all these changes and read the models from files?")
            : tr("Do you want to lose the changes and read the model from a file?"),
        .answers = { Answer::Yes, Answer::Cancel },
        .harmlessAnswer = Answer::Cancel
    };
    return question.show() == Answer::Yes;
}

bool save(quint16 index)
{
    const WaitCursor cursor;
    return ModelOutput::saveModel(ProjectModel::current()->modelOfNamespace(index));
}

} // namespace

bool ModelListQuestions::mayRemove(quint16 index)
{
    const QString title = tr("Cannot remove model.");
    if (index == 0) {
        UserMessage::showWarning(title, tr("Every project needs the base model."));
        return false;
    }
    if (ModelDependencies::isUsedByModelWithHigherNamespace(index)) {
        refuseUsed(index, title);
        return false;
    }
    // Both kinds of models would have to change, one by losing references and the other by
    // renaming, so a locked model in either list forbids the removal. If both lists are empty,
    // nobody is asked.
    const QList<quint16> referring = ModelDependencies::referringModels(index);
    const QList<quint16> renamed = modelsWithNamesIn(index);
    if (const auto locked = ModelLocking::createInstace()->firstLocked(referring + renamed)) {
        refuseReferred(*locked, title);
        return false;
    }
    return (referring.isEmpty() && renamed.isEmpty()) || askWhetherToRemove(referring, renamed);
}

bool ModelListQuestions::mayCompress(quint16 index)
{
    const QString title = tr("Cannot compress model.");
    if (index == 0) {
        UserMessage::showWarning(title, tr("OPC UA itself defines the NodeIds of the base model."));
        return false;
    }
    if (const ProjectModelNodeModel *unloaded = unloadedModel()) {
        UserMessage::showWarning(
            title,
            tr("%1 could not be loaded. It may refer to the NodeIds.").arg(unloaded->fileName()));
        return false;
    }
    const ModelLocking *locking = ModelLocking::createInstace();
    const QList<quint16> users = ModelDependencies::usedByModels(index);
    // Users that can be changed are no obstacle. For a locked one the uses can be listed, while
    // the test further down also covers models that refer to the nodes, and names the locked one.
    if (std::ranges::any_of(users, [=](quint16 user) { return locking->isLocked(user); })) {
        refuseUsed(index, title);
        return false;
    }
    const auto locked = locking->firstLocked(users + ModelDependencies::referringModels(index));
    if (locked)
        refuseReferred(*locked, title);
    return !locked;
}

// An installed model is refused even if it is empty. Another one passes if it is writable, or if
// it has no nodes although it isn't.
bool ModelListQuestions::mayUpdate(const ProjectModelNodeModel *model)
{
    const ProjectModel *project = ProjectModel::current();
    const bool isInstalled = ProjectModel::isInstalledModel(model);
    // One that an earlier attempt has left empty may be filled again.
    if (!isInstalled
        && (project->isWritableModel(model->namespaceUri()) || !hasNodes(model->namespaceIndex())))
        return true;
    UserMessage::showWarning(
        tr("Cannot update model."),
        isInstalled
            ? tr("The model %1 came with the program, and its file always stays as it is. To use a "
                 "newer version, close the project, and name the newer file in the project file "
                 "%2 in place of this one.")
                  .arg(model->fileName(), project->projectFile())
            : tr("The model %1 is locked until the project is opened again: models that it refers "
                 "to are not loaded.")
                  .arg(model->fileName()));
    return false;
}

QList<quint16> ModelListQuestions::modelsToReload(quint16 index)
{
    QList<quint16> models;
    if (ModelDependencies::isUsedByModelWithHigherNamespace(index))
        models = ModelDependencies::usedByModels(index);
    // With unsaved changes go NodeIds that other unsaved models may name, be it in a value.
    QList<quint16> dropped = unsavedAmong({ index });
    // Dropping changes can spread. Say 2 is unsaved and has no users, unsaved 4 refers to 2, and
    // saved 5 uses 4. The first round puts 4 into both lists, the second adds 5 to the models, and
    // the result is { 4, 5 }. The loop ends because addMissing() takes each index only once.
    for (qsizetype i = 0; i < dropped.size(); ++i) {
        addMissing(models, ModelDependencies::usedByModels(dropped.at(i)));
        addMissing(models, unsavedAmong(ModelDependencies::referringModels(dropped.at(i))));
        addMissing(dropped, unsavedAmong(models));
    }
    models.removeOne(index); // some models need each other
    return models;
}

// If 2 is unchanged and 3, which depends on it, is unsaved, 3 is saved first. If 2 itself is
// unsaved, one question names both, and a yes gives up the changes of both.
bool ModelListQuestions::mayReload(quint16 index, const QList<quint16> &dependent)
{
    if (!dependent.isEmpty() && !askWhetherToReload(dependent))
        return false;
    // Saving first could write over the very file that shall be read, or leave files that name
    // nodes by NodeIds that are then dropped.
    if (!unsavedAmong({ index }).isEmpty())
        return askWhetherToDropChanges(unsavedAmong(dependent + QList{ index }));
    const QList<quint16> unsaved = unsavedAmong(dependent);
    // Nothing is saved without a yes. The first save that fails stops the others and makes the
    // result false, so no model is read anew; those saved before it stay saved.
    return unsaved.isEmpty() || (askWhetherToSave(unsaved) && std::ranges::all_of(unsaved, save));
}
