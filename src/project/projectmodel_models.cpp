/*
 * Keeps the loaded models as rows below m_pModelsNode and the others, with their positions, in
 * m_lstUnloadedModels. The ways to add a loaded model end in insertModel(), which hands over what
 * an unloaded entry of the same file had kept, announces the row to the views and connects the
 * signals. Lookups walk the rows and compare file names or namespace URIs. Locks do not live here
 * but in ModelLocking, under the namespace index, so a model whose index is -1 can't be locked
 * there. m_pDefaultModel is a plain pointer that has to be moved on before its model is deleted.
 */
#include "core/filepaths.h"
#include "core/trace.h"
#include "core/uanodeid.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/templatesetproject.h"
#include "services/models/modifiednamespaces.h"

#include <QDir>
#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

// The models of a project: those of its tree, and those that could not be loaded.

static bool isInstalled(const ProjectModelNodeModel *model)
{
    // The rest of the path is empty when the file does not lie below that folder.
    return !FilePaths::pathBelow(FilePaths::installedModels(), model->fileName()).isEmpty();
}

// The cast relies on m_pModelsNode having no children but ProjectModelNodeModel. The list is a new
// one, so callers may filter it or change the tree while they walk it.
QList<ProjectModelNodeModel *> ProjectModel::models() const
{
    QList<ProjectModelNodeModel *> models;
    for (ProjectModelNode *node : m_pModelsNode->children())
        models.append(static_cast<ProjectModelNodeModel *>(node));
    return models;
}

QList<ProjectModelNodeModel *> ProjectModel::generators() const
{
    QList<ProjectModelNodeModel *> marked = models();
    marked.removeIf([](const ProjectModelNodeModel *model) { return !model->generate(); });
    return marked;
}

// Compares the names as they are stored, so another spelling of the same path is not found;
// listedModel() compares canonical paths instead.
ProjectModelNodeModel *ProjectModel::modelNode(const QString &fileName) const
{
    for (ProjectModelNodeModel *model : models()) {
        if (model->fileName() == fileName)
            return model;
    }
    return nullptr;
}

ProjectModelNodeModel *ProjectModel::modelOfUri(const QString &uri) const
{
    // A model without a namespace has an empty URI too and would be found here.
    if (uri.isEmpty())
        return nullptr;
    for (ProjectModelNode *node : m_pModelsNode->children()) {
        auto *model = static_cast<ProjectModelNodeModel *>(node);
        if (model->namespaceUri() == uri)
            return model;
    }
    return nullptr;
}

// Goes from the index to the URI and compares that. The cast turns -1 into 65535.
ProjectModelNodeModel *ProjectModel::modelOfNamespace(int namespaceIndex) const
{
    return modelOfUri(UaNodeId::namespaceUri(quint16(namespaceIndex)));
}

QString ProjectModel::modelFile(const QString &uri) const
{
    const ProjectModelNodeModel *model = modelOfUri(uri);
    return model ? model->fileName() : QString();
}

bool ProjectModel::isModel(const ProjectModelNode *node)
{
    return node && node->type() == ProjectModelNode::Model;
}

// Takes ownership in any case: when a row already has the file name, the new model is destroyed
// and the result is null.
ProjectModelNodeModel *ProjectModel::insertModel(int row,
                                                 std::unique_ptr<ProjectModelNodeModel> model)
{
    // Files ending in ".bsd" are exempt and may be listed more than once.
    if (!model->fileName().endsWith(".bsd"_L1) && modelNode(model->fileName())) {
        Trace::writeLine(u"Model %1 already existing"_s.arg(model->fileName()), Trace::Info);
        return nullptr;
    }
    // Has to come before the loop below, which then finds the values taken over and adds just the
    // names that are still without one.
    takeOverUnloaded(model.get());
    for (const TemplateSetVariable &variable : std::as_const(m_lstVariables)) {
        if (model->variables().value(variable.name).isEmpty())
            model->addVariable(variable.name, {});
    }

    // With three rows, -1 becomes 0 and 7 becomes 3, which appends.
    row = qBound(0, row, int(m_pModelsNode->children().size()));
    // The child list may change only between the begin and the end call, or the views lose track
    // of their rows.
    beginInsertRows(indexOf(m_pModelsNode), row, row);
    // From here on the tree owns the model: insert() makes the folder its QObject parent.
    ProjectModelNodeModel *inserted = model.release();
    m_pModelsNode->insert(row, inserted);
    endInsertRows();
    connect(inserted, &ProjectModelNode::changed, this, [=, this] { emitChanged(inserted); });
    connect(inserted, &ProjectModelNodeModel::variablesChanged, this,
            [this] { m_bModified = true; });

    // Makes the new model the default one unless it is standard, so that flag has to be set before
    // the insertion.
    modelSelected(inserted);
    m_bModified = true;
    return inserted;
}

ProjectModelNodeModel *ProjectModel::addModel(std::unique_ptr<ProjectModelNodeModel> model)
{
    return insertModel(int(m_pModelsNode->children().size()), std::move(model));
}

// The row in front of the first model with a higher index. With the indexes 1, 2 and 4, namespace
// 3 gives row 2 and namespace 4 gives row 3, the end. Models with -1 never count as higher.
int ProjectModel::rowForNamespace(int namespaceIndex) const
{
    const QList<ProjectModelNodeModel *> rows = models();
    const auto higher = std::ranges::find_if(rows, [=](const ProjectModelNodeModel *model) {
        return model->namespaceIndex() > namespaceIndex;
    });
    return int(higher - rows.begin());
}

ProjectModelNodeModel *
ProjectModel::insertStandardModel(int row, std::unique_ptr<ProjectModelNodeModel> model)
{
    // Set before the insertion, as modelSelected() would otherwise make this the default model.
    model->setStandard(true);
    ProjectModelNodeModel *inserted = insertModel(row, std::move(model));
    // Null means that the file was listed already. An index of -1 must not reach the cast, which
    // would lock namespace 65535.
    if (inserted && inserted->namespaceIndex() >= 0)
        ModelLocking::createInstace()->setPermanentlyLockedModel(
            quint16(inserted->namespaceIndex()));
    return inserted;
}

ProjectModelNodeModel *ProjectModel::addStandardModel(std::unique_ptr<ProjectModelNodeModel> model)
{
    return insertStandardModel(int(m_pModelsNode->children().size()), std::move(model));
}

void ProjectModel::toStandardModel(ProjectModelNodeModel *model)
{
    if (model->isStandard())
        return;
    model->setStandard(true);
    if (model->namespaceIndex() >= 0)
        ModelLocking::createInstace()->setPermanentlyLockedModel(quint16(model->namespaceIndex()));
    if (m_pDefaultModel == model)
        chooseDefaultModel();
}

// Brings the flags of the loaded models in line with the given names, which must be spelled as the
// models store them.
void ProjectModel::setStandardModels(const QStringList &fileNames)
{
    for (ProjectModelNodeModel *model : models()) {
        const auto index = quint16(model->namespaceIndex());
        if (!fileNames.contains(model->fileName())) {
            // Standard models are never saved, so one with unsaved changes is not turned into one
            // here.
            model->setStandard(false);
        } else if (!model->isStandard()
                   && !ModifiedNamespaces::createInstance()->isNamespaceModified(index)) {
            toStandardModel(model);
            emit ModelLocking::createInstace()->lockingChanged(index); // for the open document
        }
    }
}

bool ProjectModel::isInstalledModel(const ProjectModelNodeModel *model)
{
    return model->isStandard() || isInstalled(model);
}

// Goes by the folder alone: a standard model that lies elsewhere is left as it is.
void ProjectModel::lockInstalledModel(const ProjectModelNodeModel *model)
{
    const int index = model->namespaceIndex();
    if (index < 0 || !isInstalled(model))
        return;
    ModelLocking::createInstace()->lockModel(quint16(index));
    ModelLocking::createInstace()->setPermanentlyLockedModel(quint16(index));
}

void ProjectModel::lockIncompleteModel(ProjectModelNodeModel *model)
{
    if (!model->isIncomplete())
        return;
    ModelLocking *locking = ModelLocking::createInstace();
    const auto index = quint16(model->namespaceIndex());
    // Has to be noted before lockModel(). For an incomplete model isLocked() answers with this
    // flag, which would otherwise report the forced lock as the user's own.
    model->setLocked(locking->lockedModels().contains(index));
    locking->lockModel(index);
    locking->setPermanentlyLockedModel(index);
    Trace::writeLine(tr("Model %1 is locked until the project is opened again: models that it "
                        "builds on could not be loaded.")
                         .arg(model->fileName()),
                     Trace::Error);
}

void ProjectModel::removeModel(ProjectModelNodeModel *model)
{
    // The row must be read while the model still has its parent; without one, row() gives 0.
    const int row = model->row();
    beginRemoveRows(indexOf(m_pModelsNode), row, row);
    m_pModelsNode->remove(model);
    endRemoveRows();
    // The prefixes hold plain pointers, which would dangle once the model is deleted.
    for (Documentation &documentation : m_lstDocumentations)
        documentation.prefixes.removeIf(
            [=](const std::pair<const QString &, ProjectModelNodeModel *&> &entry) {
                return entry.second == model;
            });
    if (m_pDefaultModel == model) {
        // Cleared first because chooseDefaultModel() leaves the pointer alone when no model
        // qualifies. The model is out of the tree by now and can't be chosen again.
        m_pDefaultModel = nullptr;
        chooseDefaultModel();
    }
    // remove() took the parent away, so nothing else deletes the model.
    delete model;
    m_bModified = true;
}

// The project owns the model. The returned pointer stays valid while the list grows, until
// takeOverUnloaded() erases the entry.
ProjectModelNodeModel *ProjectModel::addUnloadedModel(int position,
                                                      std::unique_ptr<ProjectModelNodeModel> model)
{
    m_lstUnloadedModels.push_back({ .position = position, .model = std::move(model) });
    return m_lstUnloadedModels.back().model.get();
}

// Positions count in the full list: with A and C loaded and B unloaded at 1, the result is A, B,
// C. The entries have to be stored by ascending position for this to come out right; a position
// behind the end appends.
QList<ProjectModelNodeModel *> ProjectModel::listedModels() const
{
    QList<ProjectModelNodeModel *> listed = models();
    for (const UnloadedModel &unloaded : m_lstUnloadedModels)
        listed.insert(qMin<qsizetype>(unloaded.position, listed.size()), unloaded.model.get());
    return listed;
}

// Finds unloaded models too, and compares canonical paths on both sides.
ProjectModelNodeModel *ProjectModel::listedModel(const QString &path) const
{
    const QString file = FilePaths::canonicalPath(path);
    for (ProjectModelNodeModel *model : listedModels()) {
        if (FilePaths::canonicalPath(model->fileName()) == file)
            return model;
    }
    return nullptr;
}

// The folder of the first loaded model that is neither standard nor installed, or else that of the
// project file.
QString ProjectModel::ownModelsFolder() const
{
    for (const ProjectModelNodeModel *model : models()) {
        if (!isInstalledModel(model))
            return QFileInfo(model->fileName()).absolutePath();
    }
    return QFileInfo(m_strProjectFile).absolutePath();
}

// Moves the settings of the unloaded entry with the same stored file name to the model that
// replaces it. Without such an entry nothing happens.
void ProjectModel::takeOverUnloaded(ProjectModelNodeModel *model)
{
    const auto unloaded
        = std::ranges::find(m_lstUnloadedModels, model->fileName(),
                            [](const UnloadedModel &entry) { return entry.model->fileName(); });
    if (unloaded == m_lstUnloadedModels.end())
        return;
    const ProjectModelNodeModel *old = unloaded->model.get();
    model->setColor(old->color());
    model->setGenerate(old->generate());
    // The unloaded model had the lock as a flag of its own; now that there is an index, it moves
    // to ModelLocking.
    if (old->isLocked() && model->namespaceIndex() >= 0)
        ModelLocking::createInstace()->lockModel(quint16(model->namespaceIndex()));
    // A value kept by the old entry replaces one that the model already has under that name.
    for (auto variable = old->variables().begin(); variable != old->variables().end(); ++variable)
        model->addVariable(variable.key(), variable.value());
    for (Documentation &documentation : m_lstDocumentations) {
        // The reference to the pointer lets the assignment change the stored prefix itself.
        for (ProjectModelNodeModel *&prefix : documentation.prefixes) {
            if (prefix == old)
                prefix = model;
        }
    }
    // Destroys the old model, so it has to stay behind all that reads it or replaces pointers to
    // it.
    m_lstUnloadedModels.erase(unloaded);
}

bool ProjectModel::isStandardModel(const QString &fileName) const
{
    const ProjectModelNodeModel *model = modelNode(fileName);
    return model && model->isStandard();
}

// Asks the template set first, which also knows files that are not in the project yet, and falls
// back to the flag of the listed model. The variables are touched only when the set has some at
// the position of the file.
bool ProjectModel::isStandardModel(const QString &fileName, QMap<QString, QString> &variables) const
{
    const TemplateSetProject *set = templateSetProject();
    if (!set)
        return isStandardModel(fileName);
    const QString path = FilePaths::canonicalPath(fileName);
    for (qsizetype i = 0; i < set->standardModels.size(); ++i) {
        if (FilePaths::canonicalPath(set->absoluteFilename(set->standardModels.at(i))) != path)
            continue;
        // The two lists belong together by position, but the variables may be the shorter one.
        if (i < set->defaultVariables.size())
            variables = set->defaultVariables.at(i);
        return true;
    }
    return isStandardModel(fileName);
}

bool ProjectModel::isStandardModelUri(const QString &uri)
{
    const ProjectModel *project = current();
    const ProjectModelNodeModel *model = project ? project->modelOfUri(uri) : nullptr;
    return model && model->isStandard();
}

bool ProjectModel::isStandardNamespace(int namespaceIndex)
{
    return isStandardModelUri(UaNodeId::namespaceUri(quint16(namespaceIndex)));
}

// A URI that no loaded model has counts as writable.
bool ProjectModel::isWritableModel(const QString &uri) const
{
    const ProjectModelNodeModel *model = modelOfUri(uri);
    if (!model)
        return true;
    const bool isLockedForGood = ModelLocking::createInstace()->permanentlyLockedModels().contains(
        model->namespaceIndex());
    return !model->isStandard() && !model->isIncomplete() && !isLockedForGood;
}

// 0 stands for no project, no default model or one without a namespace, whose -1 is raised to 0.
quint16 ProjectModel::defaultNamespaceIndex()
{
    const ProjectModel *project = current();
    const ProjectModelNodeModel *model = project ? project->m_pDefaultModel : nullptr;
    return model ? quint16(qMax(0, model->namespaceIndex())) : 0;
}

void ProjectModel::modelSelected(const ProjectModelNodeModel *model)
{
    if (!model->isStandard())
        m_pDefaultModel = model;
}

/// The one with the highest namespace index, which may refer to all others.
void ProjectModel::chooseDefaultModel()
{
    // Starting at -1 leaves out models without a namespace. With the indexes 2, 5 and 3, where 5
    // is standard, the one with 3 is chosen.
    int highest = -1;
    for (const ProjectModelNodeModel *model : models()) {
        if (model->isStandard() || model->namespaceIndex() <= highest)
            continue;
        highest = model->namespaceIndex();
        m_pDefaultModel = model;
    }
}

// Takes the last part of the URI in lower case, in the folder of the given file: "/models/base.ua"
// and a URI ending in "/Pumps/" give "/models/pumps.ua". Whether that file exists is not checked.
QString ProjectModel::guessFilenameForNamespace(const QString &filePath,
                                                const QString &namespaceUri)
{
    const QStringList segments = namespaceUri.split(u'/', Qt::SkipEmptyParts);
    const QString name
        = segments.isEmpty() ? u"additionalmodel1"_s : segments.constLast().toLower();
    return QFileInfo(QDir::cleanPath(QFileInfo(filePath).absoluteFilePath())).path() + u'/' + name
        + ".ua"_L1;
}

QColor ProjectModel::color(int namespaceIndex)
{
    const ProjectModel *project = current();
    const ProjectModelNodeModel *model
        = project ? project->modelOfNamespace(namespaceIndex) : nullptr;
    return model ? model->color() : QColor(Qt::blue);
}

void ProjectModel::setColor(int namespaceIndex, const QColor &color)
{
    if (ProjectModelNodeModel *model = modelOfNamespace(namespaceIndex)) {
        model->setColor(color);
        // The model's own setColor() emits nothing, so the change has to be noted here.
        m_bModified = true;
    }
}
