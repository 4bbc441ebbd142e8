#include "modellocking.h"

#include "nodes/leaders.h"
#include "nodes/nodeclasses.h"
#include "nodes/nodesofmodel.h"
#include "nodes/uadatatype.h"
#include "project/projectmodel.h"
#include "project/projectupdate.h"
#include "services/models/modifiednamespaces.h"
#include "services/values/nameddatatypes.h"

#include <algorithm>
#include <set>

ModelLocking *ModelLocking::s_pInstance = nullptr;

namespace {

/// Lets the indexes of a list follow namespaces that moved up or down from one index on.
void moveIndexes(QList<quint16> &indexes, quint16 first, int distance)
{
    for (quint16 &index : indexes) {
        if (index >= first)
            index = quint16(index + distance);
    }
}

void addWithSuperTypes(const UaNodeId &typeId, std::set<UaNodeId> &ids)
{
    UaNodeId id = typeId;
    while (!id.isNull() && ids.insert(id).second) {
        const ZuVideNode *type = ZuVideNode::findNode(id);
        const ZuVideNode *superType = type ? type->superType() : nullptr;
        id = superType ? superType->nodeId() : UaNodeId();
    }
}

/// With what a value of the type holds: the types of its fields, also of the inherited ones.
void addWithFields(const UaNodeId &dataTypeId, std::set<UaNodeId> &ids)
{
    QList<UaNodeId> open{ dataTypeId };
    while (!open.isEmpty()) {
        const UaNodeId id = open.takeLast();
        const auto *type = UaDataType::findDataType(id);
        if (id.isNull() || !ids.insert(id).second || !type || !type->isStructure())
            continue;
        open += namedDataTypes(type);
        if (const ZuVideNode *supertype = type->superType())
            open.append(supertype->nodeId());
    }
}

void addUsedNodes(const ZuVideNode *node, std::set<UaNodeId> &ids)
{
    for (const ZuVideNode *leader : leadersOf(node))
        ids.insert(leader->nodeId());
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference)
            ids.insert(reference->referenceType());
    }
    if (node->nodeClass() & NodeClasses::Instances)
        addWithSuperTypes(node->typeDefinitionId(), ids);
    if ((node->nodeClass() & NodeClasses::Values)
        && node->dataTypeId().namespaceIndex() <= node->nodeId().namespaceIndex())
        addWithFields(node->dataTypeId(), ids);
    if (node->nodeClass() == ZuVideNode::DataType) {
        for (const UaNodeId &id : namedDataTypes(node))
            addWithFields(id, ids);
    }
}

/// Models may name nodes of a model that the project lacks.
bool hasModel(quint16 namespaceIndex)
{
    const ProjectModel *project = ProjectModel::current();
    return !project || project->modelOfNamespace(namespaceIndex);
}

} // namespace

ModelLocking::ModelLocking()
{
    connect(ProjectUpdate::createInstance(), &ProjectUpdate::modelRemoved, this,
            &ModelLocking::sltModelRemoved);
    connect(ProjectUpdate::createInstance(), &ProjectUpdate::modelInserted, this,
            &ModelLocking::sltModelAdded);
}

ModelLocking *ModelLocking::createInstace()
{
    if (!s_pInstance)
        s_pInstance = new ModelLocking;
    return s_pInstance;
}

void ModelLocking::deleteInstance()
{
    delete s_pInstance;
    s_pInstance = nullptr;
}

bool ModelLocking::canLockModel(quint16 namespaceIndex) const
{
    return !m_lstLockedModels.contains(namespaceIndex)
        && !m_lstPermanentlyLockedModels.contains(namespaceIndex);
}

bool ModelLocking::canUnlockModel(quint16 namespaceIndex) const
{
    return m_lstLockedModels.contains(namespaceIndex)
        && !m_lstPermanentlyLockedModels.contains(namespaceIndex);
}

bool ModelLocking::canEditModel(quint16 namespaceIndex) const
{
    return canLockModel(namespaceIndex);
}

bool ModelLocking::takesNewNodes(quint16 namespaceIndex) const
{
    return canEditModel(namespaceIndex) && hasModel(namespaceIndex);
}

bool ModelLocking::isLocked(quint16 namespaceIndex) const
{
    return m_lstLockedModels.contains(namespaceIndex)
        || ProjectModel::isStandardNamespace(namespaceIndex);
}

std::optional<quint16> ModelLocking::firstLocked(const QList<quint16> &namespaceIndexes) const
{
    for (const quint16 index : namespaceIndexes) {
        if (!canEditModel(index))
            return index;
    }
    return std::nullopt;
}

bool ModelLocking::allModelsLocked() const
{
    return allModelsLockedWithEqualOrHigherNamespace(1);
}

bool ModelLocking::allModelsLockedWithEqualOrHigherNamespace(quint16 namespaceIndex) const
{
    for (int index = namespaceIndex; index < UaNodeId::namespaceNumber(); ++index) {
        if (hasModel(quint16(index)) && !isLocked(quint16(index)))
            return false;
    }
    return true;
}

void ModelLocking::setPermanentlyLockedModel(quint16 namespaceIndex)
{
    if (!m_lstPermanentlyLockedModels.contains(namespaceIndex))
        m_lstPermanentlyLockedModels.append(namespaceIndex);
}

void ModelLocking::removePermanentLock(quint16 namespaceIndex)
{
    m_lstPermanentlyLockedModels.removeOne(namespaceIndex);
}

bool ModelLocking::lockModel(quint16 namespaceIndex)
{
    if (!canLockModel(namespaceIndex))
        return false;
    m_lstLockedModels.append(namespaceIndex);
    m_bUsedNodesValid = false;
    emit modelLocked(namespaceIndex);
    emit lockingChanged(namespaceIndex);
    return true;
}

bool ModelLocking::unlockModel(quint16 namespaceIndex)
{
    if (!canUnlockModel(namespaceIndex))
        return false;
    m_lstLockedModels.removeOne(namespaceIndex);
    m_bUsedNodesValid = false;
    emit modelUnlocked(namespaceIndex);
    emit lockingChanged(namespaceIndex);
    return true;
}

bool ModelLocking::canEditNode(ZuVideNode *node) const
{
    return canLockModel(node->nodeId().namespaceIndex()) && !hasDependeciesToLockedModels(node);
}

std::optional<quint16> ModelLocking::lockedModelUsing(const ZuVideNode *node) const
{
    // Only models with higher indexes build on this one. Mostly there are none.
    const quint16 own = node->nodeId().namespaceIndex();
    if (std::ranges::none_of(m_lstLockedModels, [=](quint16 locked) { return locked > own; }))
        return std::nullopt;
    const std::map<UaNodeId, quint16> &used = usedNodes();
    const auto found = used.find(node->nodeId());
    return found == used.end() ? std::nullopt : std::optional(found->second);
}

void ModelLocking::prepare() const
{
    if (!m_lstLockedModels.isEmpty())
        (void)usedNodes();
}

bool ModelLocking::hasEditableModelBelowLocked() const
{
    const quint16 highest = *std::ranges::max_element(m_lstLockedModels);
    for (quint16 index = 0; index < highest; ++index) {
        if (!isLocked(index))
            return true;
    }
    return false;
}

/// Also through other declarations, and through the fields of structures. Only an edit below a
/// locked model can change that.
const std::map<UaNodeId, quint16> &ModelLocking::usedNodes() const
{
    const quint32 revision = ModifiedNamespaces::createInstance()->revision();
    if (m_bUsedNodesValid && (m_iUsedNodesRevision == revision || !hasEditableModelBelowLocked()))
        return m_mapUsedNodes;
    m_mapUsedNodes.clear();
    for (const quint16 locked : m_lstLockedModels) {
        std::set<UaNodeId> used;
        for (const ZuVideNode *node : nodesOfModel(locked))
            addUsedNodes(node, used);
        for (const UaNodeId &id : used)
            m_mapUsedNodes.emplace(id, locked);
    }
    m_iUsedNodesRevision = revision;
    m_bUsedNodesValid = true;
    return m_mapUsedNodes;
}

void ModelLocking::sltModelRemoved(quint16 namespaceIndex)
{
    for (QList<quint16> *indexes : { &m_lstLockedModels, &m_lstPermanentlyLockedModels }) {
        indexes->removeAll(namespaceIndex);
        moveIndexes(*indexes, namespaceIndex, -1);
    }
    m_bUsedNodesValid = false;
}

void ModelLocking::sltModelAdded(quint16 namespaceIndex)
{
    for (QList<quint16> *indexes : { &m_lstLockedModels, &m_lstPermanentlyLockedModels })
        moveIndexes(*indexes, namespaceIndex, 1);
    m_bUsedNodesValid = false;
}

#include "moc_modellocking.cpp"
