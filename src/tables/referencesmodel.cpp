#include "referencesmodel.h"

#include "nodes/supertypes.h"
#include "services/instances/instantiator.h"
#include "tables/awaitedreferencenode.h"
#include "tables/referencenodebrowsepath.h"

static const UaNodeId hasCondition(9006, 0);

/// Whether references of the type give a node its place, its type or its rule.
static bool isStructural(const UaNodeId &referenceType)
{
    return ZuVideNode::isTypeOrSubtype(referenceType, BaseNodeId::HasChild)
        || referenceType == BaseNodeId::Organizes || referenceType == BaseNodeId::HasTypeDefinition
        || referenceType == BaseNodeId::HasModelParent
        || referenceType == BaseNodeId::HasModellingRule;
}

ReferencesModel::ReferencesModel(quint16 namespaceIndex, QObject *parent)
    : AbstractNodeDocumentModel(parent)
    , m_iNamespaceIndex(namespaceIndex)
{
    root()->addNode(new ReferenceNode(namespaceIndex));
}

ReferencesModel::ReferencesModel(ZuVideNode *type, quint16 namespaceIndex, QObject *parent)
    : ReferencesModel(namespaceIndex, parent)
{
    for (ZuVideNode *holder : withSuperTypes(type))
        addReferenceFromBase(holder);
}

void ReferencesModel::addReferenceFromBase(ZuVideNode *type)
{
    for (const UaReference *reference : type->outgoingReferences()) {
        const UaNodeId referenceType = reference->referenceType();
        ZuVideNode *target = reference->target();
        if (!target || isStructural(referenceType))
            continue;
        if (!type->isParentOf(target)) {
            if (referenceType == hasCondition)
                addReference(referenceType, target);
        } else if (target->modellingRule() == BaseNodeId::Mandatory) {
            addBeforeEmptyRow(new ReferenceNodeBrowsePath(target,
                                                          ZuVideNode::findNode(referenceType),
                                                          Instantiator::browsePathToRoot(target)));
        }
    }
}

void ReferencesModel::addReference(const UaNodeId &referenceTypeId, ZuVideNode *target)
{
    addBeforeEmptyRow(
        new ReferenceNode(m_iNamespaceIndex, ZuVideNode::findNode(referenceTypeId), target));
}

void ReferencesModel::addBeforeEmptyRow(ReferenceNode *row)
{
    root()->insertNode(row, childrenCount() - 1);
}

void ReferencesModel::addAwaitedReference(const UaNodeId &referenceTypeId, const UaNodeId &targetId)
{
    addBeforeEmptyRow(new AwaitedReferenceNode(m_iNamespaceIndex, referenceTypeId, targetId));
}

QList<ReferenceNode *> ReferencesModel::references() const
{
    QList<ReferenceNode *> rows = children<ReferenceNode>();
    rows.removeIf([](const ReferenceNode *row) { return !row->isComplete(); });
    return rows;
}

void ReferencesModel::addEmptyNode(const QModelIndex & /*index*/)
{
    const auto *last = static_cast<ReferenceNode *>(root()->at(childrenCount() - 1));
    if (last && last->isComplete())
        root()->addNode(new ReferenceNode(m_iNamespaceIndex));
}

QStringList ReferencesModel::columnTitles() const
{
    return { tr("Reference Type"), tr("Target") };
}

QVariant ReferencesModel::data(const QModelIndex &index, int role) const
{
    const auto *row = AbstractModelNode::of<ReferenceNode>(index);
    if (!row)
        return {};
    const int column = index.column();
    if (role == Qt::DisplayRole && column == ReferenceNode::TypeColumn)
        return row->typeText();
    if (role == Qt::DisplayRole && column == ReferenceNode::TargetColumn)
        return row->targetText();
    if (role == Qt::DecorationRole && column == ReferenceNode::RemoveColumn)
        return removeIcon();
    if (role == Qt::ToolTipRole && column == ReferenceNode::RemoveColumn)
        return tr("Remove this reference");
    return {};
}

#include "moc_referencesmodel.cpp"
