/*
 * Writes the modified models of the open project to their files, in ascending order of namespace
 * index, so that a model comes after those it builds on. ModifiedNamespaces is the state behind
 * it: modifiedModels() selects by its marks, and markLostModels() sets marks for models whose
 * files have disappeared. A model that was refused is remembered during the run and holds back
 * those that need it, while unrelated ones are still saved.
 */
#include "modelsaving.h"

#include "app/statustime.h"
#include "core/knownfiles.h"
#include "core/trace.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "services/models/modeldependencies.h"
#include "services/models/modifiednamespaces.h"
#include "widgets/waitcursor.h"

#include <functional>

using namespace Qt::StringLiterals;

namespace {

/// Each after those that it builds on.
QList<ProjectModelNodeModel *> modifiedModels()
{
    const ProjectModel *project = ProjectModel::current();
    const ModifiedNamespaces *modified = ModifiedNamespaces::getInstance();
    if (!project || !modified)
        return {};
    QList<ProjectModelNodeModel *> models = project->models();
    // The sign is tested first, because the cast would turn an index of -1 into 65535 and ask
    // about a namespace that is not meant.
    models.removeIf([modified](const ProjectModelNodeModel *model) {
        return model->namespaceIndex() < 0
            || !modified->isNamespaceModified(quint16(model->namespaceIndex()));
    });
    std::ranges::sort(models, {}, &ProjectModelNodeModel::namespaceIndex);
    return models;
}

bool isWritable(const ProjectModelNodeModel *model)
{
    // Needs an open project. The callers here take their models from modifiedModels(), which is
    // empty without one.
    return ProjectModel::current()->isWritableModel(model->namespaceUri());
}

/// For a model whose file is never written. Of a standard model nobody expects that.
void leaveUnsaved(const ProjectModelNodeModel *model)
{
    if (!model->isStandard()) {
        Trace::writeLine(
            u"Model %1 is permanently locked: its file stays as it is."_s.arg(model->fileName()),
            Trace::Error);
    }
    // Takes the mark away although nothing was written; otherwise the model would turn up as
    // modified at each further save.
    ModifiedNamespaces::createInstance()->namespaceSaved(quint16(model->namespaceIndex()));
}

/// A model may name nodes that only the unsaved part of a lower one has.
ModelOutput::Result save(ProjectModelNodeModel *model,
                         const QList<ProjectModelNodeModel *> &refused)
{
    // The dependencies are looked up just when something was refused, as they cannot matter before
    // that.
    const auto required = refused.isEmpty()
        ? QList<quint16>()
        : ModelDependencies::requiredModels(quint16(model->namespaceIndex()));
    for (const ProjectModelNodeModel *other : refused) {
        if (!required.contains(other->namespaceIndex()))
            continue;
        Trace::writeLine(u"Model %1 was not saved: it builds on %2, which was not."_s.arg(
                             model->fileName(), other->fileName()),
                         Trace::Error);
        return ModelOutput::Result::Refused;
    }
    return ModelOutput::saveModelAs(model, ModelOutput::modelFile(model));
}

} // namespace

QList<ProjectModelNodeModel *> ModelSaving::unsavedModels()
{
    QList<ProjectModelNodeModel *> models = modifiedModels();
    models.removeIf(std::not_fn(isWritable));
    return models;
}

void ModelSaving::markLostModels()
{
    const ProjectModel *project = ProjectModel::current();
    // A project file that has changed on disk makes the list of models in the window unreliable,
    // so nothing is marked from it.
    if (!project || KnownFiles::isChanged(project->projectFile())) // it may not list them any more
        return;
    for (const ProjectModelNodeModel *model : project->models()) {
        const auto index = quint16(model->namespaceIndex());
        if (KnownFiles::isGone(model->fileName())
            && ModelLocking::createInstace()->canEditModel(index))
            ModifiedNamespaces::createInstance()->namespaceMofified(index);
    }
}

bool ModelSaving::sltSaveAllModels()
{
    // Has to run before modifiedModels() is called, or models with deleted files would be missing
    // from this save.
    markLostModels();
    emit statusChanged(tr("Saving Model..."), StatusTime::UntilNext);
    const WaitCursor cursor;
    bool isComplete = true;
    QList<ProjectModelNodeModel *> refused;
    for (ProjectModelNodeModel *model : modifiedModels()) {
        if (!isWritable(model)) {
            leaveUnsaved(model);
            continue;
        }
        const ModelOutput::Result result = save(model, refused);
        // A refusal passed on by save() is noted too, so it travels upwards: if 2 is refused, 3
        // builds on 2 and 4 on 3, then neither 3 nor 4 is written.
        if (result == ModelOutput::Result::Refused)
            refused.append(model);
        isComplete = isComplete && result == ModelOutput::Result::Saved;
    }
    emit statusChanged(isComplete ? tr("Finished") : tr("Not everything could be saved."),
                       isComplete ? StatusTime::Short : StatusTime::UntilNext);
    return isComplete;
}

#include "moc_modelsaving.cpp"
