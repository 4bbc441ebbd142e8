#include "uainformationmodelparent.h"

#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "services/datatypeedit.h"
#include "services/instantiator.h"

namespace {

/// An instance, unless it is a property or part of a type that is locked, or one of the types.
bool canGetParts(ZuVideNode *node, int instances, int types)
{
    const ModelLocking *locking = ModelLocking::createInstace();
    if (node->nodeClass() & instances)
        return !node->isProperty()
            && (!Instantiator::isInstanceDeclaration(node) || locking->canEditNode(node));
    return (node->nodeClass() & types) && locking->canEditModel(node->nodeId().namespaceIndex());
}

} // namespace

UaInformationModelParent::UaInformationModelParent(ZuVideNode *root, ZuVideNode *child,
                                                   const UaNodeId &referenceType,
                                                   quint16 maxNamespaceIndex, QObject *parent)
    : UaInformationModel(root, parent)
    , m_pChild(child)
    , m_referenceType(referenceType)
    , m_iNsIdxNode(maxNamespaceIndex)
{}

void UaInformationModelParent::setCurrentChildNode(ZuVideNode *child)
{
    m_pChild = child;
}

void UaInformationModelParent::setNsIdxNode(quint16 maxNamespaceIndex)
{
    m_iNsIdxNode = maxNamespaceIndex;
}

void UaInformationModelParent::setAllowedParents(const QList<UaNodeId> &parents)
{
    m_lstAllowedParents = parents;
}

Qt::ItemFlags UaInformationModelParent::nodeFlags(ZuVideNode *node) const
{
    const bool isAllowed = node == m_pPresentParent
        || (node->nodeId().namespaceIndex() <= m_iNsIdxNode
            && (m_lstAllowedParents.isEmpty() ? canHoldChild(node)
                                              : m_lstAllowedParents.contains(node->nodeId())));
    return isAllowed ? UaInformationModel::nodeFlags(node) : Qt::NoItemFlags;
}

bool UaInformationModelParent::canHoldChild(ZuVideNode *node) const
{
    if (!m_pChild)
        return false;
    using enum ZuVideNode::NodeClass;
    const int nodeClass = node->nodeClass();
    switch (m_pChild->nodeClass()) {
    case Object:
        if (ZuVideNode::isTypeOrSubtype(m_referenceType, BaseNodeId::HasHistoricalConfiguration))
            return nodeClass & (Object | Variable | View);
        [[fallthrough]];
    case Method:
        return canGetParts(node, Object, ObjectType);
    case Variable:
        return canGetParts(node, Object | Variable, ObjectType | VariableType);
    case ObjectType:
    case VariableType:
    case ReferenceType:
        return nodeClass == m_pChild->nodeClass();
    case DataType:
        return DataTypeEdit::canBeSupertype(node, static_cast<const UaDataType *>(m_pChild.data()));
    case View:
        return nodeClass == Object;
    case NoClass:
        break;
    }
    return false;
}

#include "moc_uainformationmodelparent.cpp"
