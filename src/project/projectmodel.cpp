/*
 * Holds the data of the open project and presents its nodes to Qt views as a tree with one column.
 * Setters raise a modified flag; write() compares the project's text with the one last read or
 * written and clears the flag once the file is saved. Signals about locks, namespaces and removed
 * models arrive with at most a namespace index, which is resolved to a node before the views are
 * told. The constructor registers the object as the current project, and static lookups go through
 * that registration.
 */
#include "projectmodel.h"

#include "core/knownfiles.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "project/modellocking.h"
#include "project/projectupdate.h"
#include "project/projectwriter.h"
#include "project/templatesetproject.h"
#include "services/models/modifiednamespaces.h"

using namespace Qt::StringLiterals;

/// For looking a variable up: the name decides.
static TemplateSetVariable variableNamed(const QString &name)
{
    return { name, {}, {}, TemplateSetVariable::String };
}

ProjectModel::ProjectModel(QObject *parent)
    : QAbstractItemModel(parent)
    , m_pRootNode(std::make_unique<ProjectModelNode>(tr("Root"), ProjectModelNode::Root,
                                                     u"projectfolder"_s))
    , m_pModelsNode(new ProjectModelNode(tr("Models"), ProjectModelNode::Models, u"treefolder"_s))
    , m_pTemplatesNode(
          new ProjectModelNode(tr("Templates"), ProjectModelNode::Templates, u"templateset"_s))
{
    // The lambda copies the folder pointer, because the loop variable is gone when the signal
    // arrives.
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
    // Another project may have become the current one in the meantime; its registration must
    // survive the end of this one.
    if (OpenProject::current() == this)
        setCurrent(nullptr);
}

ProjectModel *ProjectModel::current()
{
    // Also null when the open project is of another class than this one.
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
    // The same URI again neither marks the project as modified nor sends the signal.
    if (uri == m_strDefaultExtensionNamespace)
        return;
    m_strDefaultExtensionNamespace = uri;
    m_bModified = true;
    emit defaultNamespaceChanged(uri);
}

bool ProjectModel::write()
{
    // The comparison also finds changes that did not raise the flag. It has to come before the
    // check of the file on disk, which lets a foreign change stand only if the project has none of
    // its own.
    const QString content = ProjectWriter(this).text();
    m_bModified = m_bModified || content != m_strWritten;
    if (!m_bModified && KnownFiles::isChanged(m_strProjectFile))
        return true;
    // The flag stays raised here, so a later save() tries again.
    if (!KnownFiles::mayReplace(m_strProjectFile))
        return false;
    const QString error = ProjectWriter::writeProject(m_strProjectFile, content);
    // After a failure the old text is kept for comparison, and real changes still count as
    // unsaved.
    if (error.isEmpty()) {
        m_strWritten = content;
        m_bModified = false;
    }
    if (!m_bModified) // else only the file's form is not the usual one
        return true;
    const QString text = tr("The project file %1 could not be saved.").arg(m_strProjectFile);
    Trace::writeLine(text + u' ' + error, Trace::Error);
    UserMessage{ .kind = UserMessage::Kind::Error,
                 .title = tr("Output error"),
                 .text = text,
                 .informativeText = error }
        .show();
    return false;
}

void ProjectModel::setUnchanged()
{
    // The reference is the text that the writer would produce now, not the bytes of the file. A
    // file in an unusual form thus does not make the project look modified.
    m_strWritten = ProjectWriter(this).text();
    m_bModified = false;
}

// --- The template set ---

void ProjectModel::setTemplateSet(const QString &path)
{
    m_strTemplateSet = path;
    m_bModified = true;
    // The path must be set before this call, which reads the file that m_strTemplateSet names. A
    // set that can't be read leaves the folder without a name.
    const TemplateSetProject *set = templateSetProject();
    m_pTemplatesNode->setDisplayName(set ? set->name : QString());
}

void ProjectModel::useTemplateSet(const TemplateSetProject &set)
{
    setDefaultTemplate(set.absoluteFilename(set.masterTemplate));
    setVariables(set.modelVariables);
    setDescription(set.description);
    // This comes last: it reads through the cache again, and a set obtained from
    // templateSetProject() is only valid until that next call.
    setTemplateSet(set.fileName);
}

const TemplateSetProject *ProjectModel::templateSetProject() const
{
    return m_templateSet.read(m_strTemplateSet);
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

void ProjectModel::addNewVariables()
{
    const TemplateSetProject *set = templateSetProject();
    if (!set)
        return;
    // Only adds: variables that the set no longer declares stay in the project.
    for (const TemplateSetVariable &variable : set->modelVariables) {
        if (!m_lstVariables.contains(variable))
            addVariable(variable);
    }
}

QString ProjectModel::variableValue(const QString &name, int namespaceIndex)
{
    const ProjectModel *project = current();
    return project ? project->modelVariable(name, namespaceIndex) : QString();
}

QString ProjectModel::modelVariable(const QString &name, int namespaceIndex) const
{
    const ProjectModelNodeModel *model = modelOfNamespace(namespaceIndex);
    // An empty text can mean that the namespace has no model or that the model lacks the variable.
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
    // find() inserts nothing, so a name that the project lacks does not become a variable without
    // a proper declaration.
    const auto variable = m_mapProjectVariables.find(variableNamed(name));
    if (variable != m_mapProjectVariables.end())
        *variable = value;
    m_bModified = true;
}

QString ProjectModel::projectVariable(const QString &name) const
{
    return projectVariable(variableNamed(name));
}

QString ProjectModel::projectVariable(const TemplateSetVariable &variable) const
{
    // The project's own value wins, even an empty one. Only when the variable is missing there
    // does the undeclared one of that name count, and a name found in neither gives an empty text.
    return m_mapProjectVariables.value(variable, m_mapUndeclaredVariables.value(variable.name));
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
    // No value differs from a stored 0: after setStartingNodeId(1, 0) class 1 gives 0, while a
    // class that was never set gives nullopt.
    return own == m_mapStartingNodeIds.cend() ? std::nullopt : std::optional(*own);
}

// --- Documentation files ---

void ProjectModel::addDocumentation(const Documentation &documentation)
{
    // Models are compared by pointer. The same file with other prefixes becomes an entry of its
    // own.
    if (m_lstDocumentations.contains(documentation))
        return;
    m_lstDocumentations.append(documentation);
    m_bModified = true;
}

void ProjectModel::addDocumentation(const QString &file, const QMap<QString, quint16> &prefixes)
{
    Documentation documentation{ .file = file, .prefixes = {} };
    for (auto prefix = prefixes.begin(); prefix != prefixes.end(); ++prefix) {
        // Indexes are turned into models at once, since they can shift later. Prefixes without a
        // model are dropped: of a = 2 and b = 5, only a stays if namespace 5 has no model.
        if (ProjectModelNodeModel *model = modelOfNamespace(prefix.value()))
            documentation.prefixes.insert(prefix.key(), model);
    }
    addDocumentation(documentation);
}

// --- The tree ---

ProjectModelNode *ProjectModel::node(const QModelIndex &index)
{
    // Works because indexOf() and index() store the node in each index they create. An invalid
    // index gives null, so callers check that first.
    return static_cast<ProjectModelNode *>(index.internalPointer());
}

QModelIndex ProjectModel::indexOf(const ProjectModelNode *node) const
{
    // The row is asked from the node each time, so the index fits the tree as it is now.
    return createIndex(node->row(), 0, node);
}

QModelIndex ProjectModel::index(int row, int column, const QModelIndex &parent) const
{
    // Checks against rowCount() and columnCount(), which keeps the access to the children below
    // within range.
    if (!hasIndex(row, column, parent))
        return {};
    // The root node is an item that views can show: it is row 0 below the invalid index, and the
    // two folders are its children.
    return createIndex(row, column,
                       parent.isValid() ? node(parent)->children().at(row) : m_pRootNode.get());
}

QModelIndex ProjectModel::parent(const QModelIndex &index) const
{
    const ProjectModelNode *parent = index.isValid() ? node(index)->parentNode() : nullptr;
    // An invalid index tells Qt that the item stands at the top level.
    return parent ? indexOf(parent) : QModelIndex();
}

int ProjectModel::rowCount(const QModelIndex &parent) const
{
    // The 1 is the root node, the only item at the top; index() relies on the same rule.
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
    // One index as both corners limits the change to this row. Without a list of roles, views
    // refresh the text as well as the icon.
    emit dataChanged(index, index);
}

void ProjectModel::sltLockingChanged(quint16 namespaceIndex)
{
    sltModelChanged(namespaceIndex);
    m_bModified = true; // the project file lists the locks
}

void ProjectModel::sltModelChanged(quint16 namespaceIndex)
{
    // Namespaces without a model have no row, so there is nothing to refresh.
    if (const ProjectModelNodeModel *model = modelOfNamespace(namespaceIndex))
        emitChanged(model);
}

/// The URI has left the table by now, and other models may have got the index.
void ProjectModel::sltModelRemoved()
{
    // The loop runs over a list of its own, so removing models from the tree does not disturb it.
    // A negative index marks a model whose URI is no longer in the table; looking it up by the
    // removed index could hit a different model.
    for (ProjectModelNodeModel *model : models()) {
        if (model->namespaceIndex() < 0)
            removeModel(model);
    }
}

#include "moc_projectmodel.cpp"
