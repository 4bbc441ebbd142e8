/*
 * Holds what the project keeps for a model and works out the rest on demand. The first namespace
 * URI leads to the index, and the index to the lock and the unsaved changes in their shared
 * registries. An index of -1 skips those registries.
 */
#include "projectmodelnodemodel.h"

#include "core/sharedicon.h"
#include "core/uanodeid.h"
#include "project/modellocking.h"
#include "services/models/modifiednamespaces.h"

using namespace Qt::StringLiterals;

ProjectModelNodeModel::ProjectModelNodeModel(const QString &displayName, const QString &fileName,
                                             const QString &namespaceUri)
    : ProjectModelNode(displayName, Model)
    , m_strFileName(fileName)
    , m_lstNamespaceUris(namespaceUri)
{}

QString ProjectModelNodeModel::displayName() const
{
    const int index = namespaceIndex();
    const bool isModified
        = index >= 0 && ModifiedNamespaces::createInstance()->isNamespaceModified(quint16(index));
    return ProjectModelNode::displayName() + (isModified ? u"*"_s : QString());
}

QIcon ProjectModelNodeModel::icon() const
{
    // The mark for code generation hides whether the model is locked.
    if (m_bGenerate)
        return sharedIcon(u"gear"_s);
    const int index = namespaceIndex();
    const bool isLocked = index >= 0 && ModelLocking::createInstace()->isLocked(quint16(index));
    return sharedIcon(isLocked ? u"encrypted"_s : u"file"_s);
}

void ProjectModelNodeModel::setNamespaceUri(const QString &uri)
{
    // Removing the URI first avoids duplicates: A, then B, then A again gives "A, B". The list
    // never gets empty, which namespaceUri() relies on.
    m_lstNamespaceUris.removeOne(uri);
    m_lstNamespaceUris.prepend(uri);
}

int ProjectModelNodeModel::namespaceIndex() const
{
    return namespaceUri().isEmpty() ? -1 : UaNodeId::namespaceIndex(namespaceUri());
}

QString ProjectModelNodeModel::lostReferencesObstacle() const
{
    return m_bLostReferences
        ? tr("When the project was opened, it lacked models that %1 builds on. "
             "Open the project again once it has them.")
              .arg(fileName())
        : QString();
}

void ProjectModelNodeModel::setGenerate(bool generate)
{
    m_bGenerate = generate;
    emit changed();
}

void ProjectModelNodeModel::addVariable(const QString &name, const QString &value)
{
    m_mapVariables.insert(name, value);
    emit variablesChanged();
}

// Emits variablesChanged() once for every entry, not once for the whole map.
void ProjectModelNodeModel::addVariables(const QMap<QString, QString> &variables)
{
    for (const auto &[name, value] : variables.asKeyValueRange())
        addVariable(name, value);
}

void ProjectModelNodeModel::clearVariables()
{
    m_mapVariables.clear();
    emit variablesChanged();
}

void ProjectModelNodeModel::setStandard(bool standard)
{
    m_bStandard = standard;
    emit changed();
}

bool ProjectModelNodeModel::isLocked() const
{
    const int index = namespaceIndex();
    // Without an index there is nothing to look up, and for an incomplete model the registry holds
    // the forced lock. In both cases the flag tells what the user wanted.
    if (index < 0 || isIncomplete())
        return m_bLocked;
    return ModelLocking::createInstace()->lockedModels().contains(quint16(index));
}

#include "moc_projectmodelnodemodel.cpp"
