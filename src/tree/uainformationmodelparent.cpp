/*
 * Decides which nodes of the tree are offered as parent for a child. isOffered() combines the
 * present parent, the namespace limit and either a given list of parents or, without one, the
 * rules of canHoldChild(). The setters only replace what these checks read.
 */
#include "uainformationmodelparent.h"

#include "nodes/nodeclasses.h"
#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "services/checks/referencerules.h"
#include "services/datatypes/datatypeedit.h"
#include "services/instances/instantiator.h"

namespace {

/// Whether no lock keeps the node from getting parts. Instances get theirs in other models, too.
bool isOpenForParts(ZuVideNode *node)
{
    const ModelLocking *locking = ModelLocking::createInstace();
    // An instance that is no declaration passes whatever the locks say. A declaration needs its
    // own node to be editable, any other node its whole namespace.
    if (node->nodeClass() & NodeClasses::Instances)
        return !Instantiator::isInstanceDeclaration(node) || locking->canEditNode(node);
    return locking->canEditModel(node->nodeId().namespaceIndex());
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

bool UaInformationModelParent::isOffered(ZuVideNode *node) const
{
    // The present parent is offered even beyond the limit. For others the limit also binds the
    // list: with limit 2, a listed node of namespace 3 is left out.
    return node == m_pPresentParent
        || (node->nodeId().namespaceIndex() <= m_iNsIdxNode
            && (m_lstAllowedParents.isEmpty() ? canHoldChild(node)
                                              : m_lstAllowedParents.contains(node->nodeId())));
}

bool UaInformationModelParent::canHoldChild(ZuVideNode *node) const
{
    // Without a child, only the present parent or listed nodes can be offered.
    if (!m_pChild)
        return false;
    using enum ZuVideNode::NodeClass;
    const int nodeClass = node->nodeClass();
    switch (m_pChild->nodeClass()) {
    case Object:
        // Node classes are bits, so one mask tests for three of them. With other reference types
        // an object follows the same component rules as methods and variables.
        if (ZuVideNode::isTypeOrSubtype(m_referenceType, BaseNodeId::HasHistoricalConfiguration))
            return nodeClass & (Object | Variable | View);
        [[fallthrough]];
    case Method:
    case Variable:
        return ReferenceRules::canHaveComponent(node, m_pChild->nodeClass())
            && isOpenForParts(node);
    case ObjectType:
    case VariableType:
    case ReferenceType:
        // These types can only stand below a type of their own class.
        return nodeClass == m_pChild->nodeClass();
    case DataType:
        // The cast relies on the node class just matched by the case.
        return DataTypeEdit::canBeSupertype(node, static_cast<const UaDataType *>(m_pChild.data()));
    case View:
        return nodeClass == Object;
    case NoClass:
        break;
    }
    return false;
}

#include "moc_uainformationmodelparent.cpp"
