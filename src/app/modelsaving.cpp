#include "modelsaving.h"

#include "app/statustime.h"
#include "core/trace.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "services/modifiednamespaces.h"
#include "widgets/waitcursor.h"

#include <functional>

using namespace Qt::StringLiterals;

namespace {

QList<ProjectModelNodeModel *> modifiedModels()
{
    const ProjectModel *project = ProjectModel::current();
    const ModifiedNamespaces *modified = ModifiedNamespaces::getInstance();
    if (!project || !modified)
        return {};
    QList<ProjectModelNodeModel *> models = project->models();
    models.removeIf([modified](const ProjectModelNodeModel *model) {
        return model->namespaceIndex() < 0
            || !modified->isNamespaceModified(quint16(model->namespaceIndex()));
    });
    return models;
}

bool isWritable(const ProjectModelNodeModel *model)
{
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
    ModifiedNamespaces::createInstance()->namespaceSaved(quint16(model->namespaceIndex()));
}

} // namespace

QList<ProjectModelNodeModel *> ModelSaving::unsavedModels()
{
    QList<ProjectModelNodeModel *> models = modifiedModels();
    models.removeIf(std::not_fn(isWritable));
    return models;
}

bool ModelSaving::sltSaveAllModels()
{
    emit statusChanged(tr("Saving Model..."), StatusTime::UntilNext);
    const WaitCursor cursor;
    bool isComplete = true;
    for (ProjectModelNodeModel *model : modifiedModels()) {
        if (isWritable(model))
            isComplete = ModelOutput::saveModel(model) && isComplete;
        else
            leaveUnsaved(model);
    }
    emit statusChanged(isComplete ? tr("Finished") : tr("Not everything could be saved."),
                       isComplete ? StatusTime::Short : StatusTime::UntilNext);
    return isComplete;
}

#include "moc_modelsaving.cpp"
