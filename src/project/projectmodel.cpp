#include "projectmodel.h"

#include "core/filepaths.h"
#include "core/trace.h"
#include "core/uanodeid.h"
#include "core/usermessage.h"
#include "project/modellocking.h"
#include "project/projectwriter.h"
#include "project/templatesetproject.h"
#include "project/templatesetprojectreader.h"
#include "services/modifiednamespaces.h"
#include "services/projectupdate.h"

#include <QCoreApplication>
#include <QDir>
#include <QFileInfo>

using namespace Qt::StringLiterals;

/// For looking a variable up: the name decides.
static TemplateSetVariable variableNamed(const QString &name)
{
    return { name, {}, {}, TemplateSetVariable::String };
}

ProjectModel::ProjectModel(QObject *parent)
    : QAbstractItemModel(parent)
    , m_pRootNode(std::make_unique<ProjectModelNode>(tr("Root"), ProjectModelNode::Root,
                                                     u":/icons/projectfolder.png"_s))
    , m_pModelsNode(
          new ProjectModelNode(tr("Models"), ProjectModelNode::Models, u":/icons/treefolder.png"_s))
    , m_pTemplatesNode(new ProjectModelNode(tr("Templates"), ProjectModelNode::Templates,
                                            u":/icons/templateset.png"_s))
{
    for (ProjectModelNode *folder : { m_pModelsNode, m_pTemplatesNode }) {
        m_pRootNode->add(folder);
        connect(folder, &ProjectModelNode::changed, this, [=, this] { emitChanged(folder); });
    }
    connect(m_pRootNode.get(), &ProjectModelNode::changed, this,
            [this] { emitChanged(m_pRootNode.get()); });

    // The locks come first: they have followed their namespaces when this model tells the views.
    connect(ModelLocking::createInstace(), &ModelLocking::lockingChanged, this,
            &ProjectModel::sltLockingChanged);
    connect(ModifiedNamespaces::createInstance(), &ModifiedNamespaces::modificationStateChanged,
            this, &ProjectModel::sltModelChanged);
    connect(ProjectUpdate::createInstance(), &ProjectUpdate::modelRemoved, this,
            &ProjectModel::sltModelRemoved);
    setCurrent(this);
}

ProjectModel::~ProjectModel()
{
    if (OpenProject::current() == this)
        setCurrent(nullptr);
}

ProjectModel *ProjectModel::current()
{
    return dynamic_cast<ProjectModel *>(OpenProject::current());
}

// --- The project ---

void ProjectModel::setName(const QString &name)
{
    m_strName = name;
    m_pRootNode->setDisplayName(name);
    m_bModified = true;
}

void ProjectModel::setProjectFile(const QString &path)
{
    m_strProjectFile = path;
    m_bModified = true;
}

void ProjectModel::setOutputPath(const QString &path)
{
    m_strOutputPath = path;
    m_bModified = true;
}

void ProjectModel::setDefaultExtensionNamespace(const QString &uri)
{
    if (uri == m_strDefaultExtensionNamespace)
        return;
    m_strDefaultExtensionNamespace = uri;
    m_bModified = true;
    emit defaultNamespaceChanged(uri);
}

bool ProjectModel::save()
{
    if (!m_bModified)
        return true;
    const QString error = ProjectWriter(this).writeProject();
    if (error.isEmpty()) {
        m_bModified = false;
        return true;
    }
    const QString text = tr("The project file %1 could not be saved.").arg(m_strProjectFile);
    Trace::writeLine(text + u' ' + error, Trace::Error);
    UserMessage{ .kind = UserMessage::Kind::Error,
                 .title = tr("Output error"),
                 .text = text,
                 .informativeText = error }
        .show();
    return false;
}

// --- The template set ---

void ProjectModel::setTemplateSet(const QString &path)
{
    m_strTemplateSet = path;
    m_bModified = true;
    const TemplateSetProject *set = templateSetProject();
    m_pTemplatesNode->setDisplayName(set ? set->name : QString());
}

const TemplateSetProject *ProjectModel::templateSetProject() const
{
    const QFileInfo file(m_strTemplateSet);
    if (m_templateSet.path != m_strTemplateSet || m_templateSet.time != file.lastModified()
        || m_templateSet.size != file.size()) {
        m_templateSet
            = { .path = m_strTemplateSet,
                .time = file.lastModified(),
                .size = file.size(),
                .set = TemplateSetProjectReader().readTemplateSetProject(m_strTemplateSet) };
    }
    return m_templateSet.set.get();
}

void ProjectModel::setDefaultTemplate(const QString &path)
{
    m_strDefaultTemplate = path;
    m_bModified = true;
}

void ProjectModel::setCheckedTemplateVersion(int version)
{
    m_iCheckedTemplateVersion = version;
    m_bModified = true;
}

// --- Models ---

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
    if (uri.isEmpty())
        return nullptr;
    for (ProjectModelNode *node : m_pModelsNode->children()) {
        auto *model = static_cast<ProjectModelNodeModel *>(node);
        if (model->namespaceUri() == uri)
            return model;
    }
    return nullptr;
}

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

ProjectModelNodeModel *ProjectModel::insertModel(int row,
                                                 std::unique_ptr<ProjectModelNodeModel> model)
{
    if (!model->fileName().endsWith(".bsd"_L1) && modelNode(model->fileName())) {
        Trace::writeLine(u"Model %1 already existing"_s.arg(model->fileName()), Trace::Info);
        return nullptr;
    }
    takeOverUnloaded(model.get());
    for (const TemplateSetVariable &variable : std::as_const(m_lstVariables)) {
        if (model->variables().value(variable.name).isEmpty())
            model->addVariable(variable.name, {});
    }

    row = qBound(0, row, int(m_pModelsNode->children().size()));
    beginInsertRows(indexOf(m_pModelsNode), row, row);
    ProjectModelNodeModel *inserted = model.release();
    m_pModelsNode->insert(row, inserted);
    endInsertRows();
    connect(inserted, &ProjectModelNode::changed, this, [=, this] { emitChanged(inserted); });

    modelSelected(inserted);
    m_bModified = true;
    return inserted;
}

ProjectModelNodeModel *ProjectModel::addModel(std::unique_ptr<ProjectModelNodeModel> model)
{
    return insertModel(int(m_pModelsNode->children().size()), std::move(model));
}

ProjectModelNodeModel *
ProjectModel::insertStandardModel(int row, std::unique_ptr<ProjectModelNodeModel> model)
{
    model->setStandard(true);
    ProjectModelNodeModel *inserted = insertModel(row, std::move(model));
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

void ProjectModel::setStandardModels(const QStringList &fileNames)
{
    for (ProjectModelNodeModel *model : models()) {
        if (fileNames.contains(model->fileName()))
            toStandardModel(model);
        else
            model->setStandard(false);
    }
}

void ProjectModel::lockInstalledModel(const ProjectModelNodeModel *model)
{
    const QString folder = QCoreApplication::applicationDirPath() + "/models"_L1;
    const int index = model->namespaceIndex();
    if (index < 0 || FilePaths::pathBelow(folder, model->fileName()).isEmpty())
        return;
    ModelLocking::createInstace()->lockModel(quint16(index));
    ModelLocking::createInstace()->setPermanentlyLockedModel(quint16(index));
}

void ProjectModel::removeModel(ProjectModelNodeModel *model)
{
    const int row = model->row();
    beginRemoveRows(indexOf(m_pModelsNode), row, row);
    m_pModelsNode->remove(model);
    endRemoveRows();
    for (Documentation &documentation : m_lstDocumentations)
        documentation.prefixes.removeIf(
            [=](const std::pair<const QString &, ProjectModelNodeModel *&> &entry) {
                return entry.second == model;
            });
    if (m_pDefaultModel == model) {
        m_pDefaultModel = nullptr;
        chooseDefaultModel();
    }
    delete model;
    m_bModified = true;
}

ProjectModelNodeModel *ProjectModel::addUnloadedModel(int position,
                                                      std::unique_ptr<ProjectModelNodeModel> model)
{
    m_lstUnloadedModels.push_back({ .position = position, .model = std::move(model) });
    return m_lstUnloadedModels.back().model.get();
}

QList<ProjectModelNodeModel *> ProjectModel::listedModels() const
{
    QList<ProjectModelNodeModel *> listed = models();
    for (const UnloadedModel &unloaded : m_lstUnloadedModels)
        listed.insert(qMin<qsizetype>(unloaded.position, listed.size()), unloaded.model.get());
    return listed;
}

bool ProjectModel::isModelFile(const QString &path) const
{
    const QString file = FilePaths::canonicalPath(path);
    return std::ranges::any_of(listedModels(), [&](const ProjectModelNodeModel *model) {
        return FilePaths::canonicalPath(model->fileName()) == file;
    });
}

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
    if (old->isLocked() && model->namespaceIndex() >= 0)
        ModelLocking::createInstace()->lockModel(quint16(model->namespaceIndex()));
    for (auto variable = old->variables().begin(); variable != old->variables().end(); ++variable)
        model->addVariable(variable.key(), variable.value());
    for (Documentation &documentation : m_lstDocumentations) {
        for (ProjectModelNodeModel *&prefix : documentation.prefixes) {
            if (prefix == old)
                prefix = model;
        }
    }
    m_lstUnloadedModels.erase(unloaded);
}

bool ProjectModel::isStandardModel(const QString &fileName) const
{
    const ProjectModelNodeModel *model = modelNode(fileName);
    return model && model->isStandard();
}

bool ProjectModel::isStandardModel(const QString &fileName, QMap<QString, QString> &variables) const
{
    if (isStandardModel(fileName))
        return true;
    const TemplateSetProject *set = templateSetProject();
    if (!set)
        return false;
    const QString path = FilePaths::canonicalPath(fileName);
    for (qsizetype i = 0; i < set->standardModels.size(); ++i) {
        if (FilePaths::canonicalPath(set->absoluteFilename(set->standardModels.at(i))) != path)
            continue;
        if (i < set->defaultVariables.size())
            variables = set->defaultVariables.at(i);
        return true;
    }
    return false;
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

bool ProjectModel::isWritableModel(const QString &uri) const
{
    const ProjectModelNodeModel *model = modelOfUri(uri);
    if (!model)
        return true;
    const bool isInstalled = ModelLocking::createInstace()->permanentlyLockedModels().contains(
        model->namespaceIndex());
    return !model->isStandard() && !model->isIncomplete() && !isInstalled;
}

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
    int highest = -1;
    for (const ProjectModelNodeModel *model : models()) {
        if (model->isStandard() || model->namespaceIndex() <= highest)
            continue;
        highest = model->namespaceIndex();
        m_pDefaultModel = model;
    }
}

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
        m_bModified = true;
    }
}

// --- Variables for the templates ---

void ProjectModel::setVariables(const QList<TemplateSetVariable> &variables)
{
    m_lstVariables = variables;
    m_bModified = true;
}

void ProjectModel::addVariable(const TemplateSetVariable &variable)
{
    m_lstVariables.append(variable);
    m_bModified = true;
}

QString ProjectModel::modelVariable(const QString &name, int namespaceIndex) const
{
    const ProjectModelNodeModel *model = modelOfNamespace(namespaceIndex);
    return model ? model->variables().value(name) : QString();
}

void ProjectModel::setProjectVariables(const QMap<TemplateSetVariable, QString> &variables)
{
    m_mapProjectVariables = variables;
    m_bModified = true;
}

void ProjectModel::addProjectVariable(const TemplateSetVariable &variable, const QString &value)
{
    m_mapProjectVariables.insert(variable, value);
    m_bModified = true;
}

void ProjectModel::addProjectVariable(const QString &name, const QString &value)
{
    const auto variable = m_mapProjectVariables.find(variableNamed(name));
    if (variable != m_mapProjectVariables.end())
        *variable = value;
    m_bModified = true;
}

QString ProjectModel::projectVariable(const QString &name) const
{
    return m_mapProjectVariables.value(variableNamed(name));
}

// --- Numbers of new nodes ---

void ProjectModel::setStartingNodeId(int nodeClass, quint32 identifier)
{
    m_mapStartingNodeIds.insert(nodeClass, identifier);
    m_bModified = true;
}

std::optional<quint32> ProjectModel::ownStartingNodeId(int nodeClass) const
{
    const auto own = m_mapStartingNodeIds.constFind(nodeClass);
    return own == m_mapStartingNodeIds.cend() ? std::nullopt : std::optional(*own);
}

// --- Documentation files ---

void ProjectModel::addDocumentation(const Documentation &documentation)
{
    if (m_lstDocumentations.contains(documentation))
        return;
    m_lstDocumentations.append(documentation);
    m_bModified = true;
}

void ProjectModel::addDocumentation(const QString &file, const QMap<QString, quint16> &prefixes)
{
    Documentation documentation{ .file = file, .prefixes = {} };
    for (auto prefix = prefixes.begin(); prefix != prefixes.end(); ++prefix) {
        if (ProjectModelNodeModel *model = modelOfNamespace(prefix.value()))
            documentation.prefixes.insert(prefix.key(), model);
    }
    addDocumentation(documentation);
}

// --- The tree ---

ProjectModelNode *ProjectModel::node(const QModelIndex &index)
{
    return static_cast<ProjectModelNode *>(index.internalPointer());
}

QModelIndex ProjectModel::indexOf(const ProjectModelNode *node) const
{
    return createIndex(node->row(), 0, node);
}

QModelIndex ProjectModel::index(int row, int column, const QModelIndex &parent) const
{
    if (!hasIndex(row, column, parent))
        return {};
    return createIndex(row, column,
                       parent.isValid() ? node(parent)->children().at(row) : m_pRootNode.get());
}

QModelIndex ProjectModel::parent(const QModelIndex &index) const
{
    const ProjectModelNode *parent = index.isValid() ? node(index)->parentNode() : nullptr;
    return parent ? indexOf(parent) : QModelIndex();
}

int ProjectModel::rowCount(const QModelIndex &parent) const
{
    return parent.isValid() ? int(node(parent)->children().size()) : 1;
}

int ProjectModel::columnCount(const QModelIndex & /*parent*/) const
{
    return 1;
}

QVariant ProjectModel::data(const QModelIndex &index, int role) const
{
    if (!index.isValid())
        return {};
    switch (role) {
    case Qt::DisplayRole:
    case Qt::EditRole:
        return node(index)->displayName();
    case Qt::DecorationRole:
        return node(index)->icon();
    default:
        return {};
    }
}

QVariant ProjectModel::headerData(int section, Qt::Orientation orientation, int role) const
{
    if (section != 0 || orientation != Qt::Horizontal || role != Qt::DisplayRole)
        return {};
    return tr("Item");
}

void ProjectModel::emitChanged(const ProjectModelNode *node)
{
    const QModelIndex index = indexOf(node);
    emit dataChanged(index, index);
}

void ProjectModel::sltLockingChanged(quint16 namespaceIndex)
{
    sltModelChanged(namespaceIndex);
    m_bModified = true; // the project file lists the locks
}

void ProjectModel::sltModelChanged(quint16 namespaceIndex)
{
    if (const ProjectModelNodeModel *model = modelOfNamespace(namespaceIndex))
        emitChanged(model);
}

/// The URI has left the table by now, and other models may have got the index.
void ProjectModel::sltModelRemoved()
{
    for (ProjectModelNodeModel *model : models()) {
        if (model->namespaceIndex() < 0)
            removeModel(model);
    }
}
