/*
 * Works out below which root a node may be placed, shows that part of the address space and
 * returns the picked parent. The constructor has treeFor() turn the node into an Offer, which
 * decides whether the tree in s_pParentTree can serve again or a new one is built. Either way the
 * model is then set to the node at hand, since the tree is shared by successive dialogs. accept()
 * stores the pick, and parentNode() hands it out.
 */
#include "dialogbrowseparent.h"

#include "nodes/uadatatype.h"
#include "project/modellocking.h"
#include "services/checks/parentcheck.h"
#include "services/datatypes/datatypeedit.h"
#include "services/instances/holdingreference.h"
#include "services/instances/instantiator.h"
#include "tree/uainformationmodelparent.h"
#include "widgets/choosers/browsetree.h"

#include <QCoreApplication>

namespace {

/// What a tree was built for, apart from the node itself.
struct Offer
{
    UaNodeId root;
    QList<UaNodeId> allowedParents = {};
    bool isHistoryConfiguration = false;

    bool operator==(const Offer &other) const = default;
};

std::shared_ptr<BrowseTree> s_pParentTree;
Offer s_offer;

// An enumeration or structure is offered only its own branch. A bitfield gets the whole tree of
// data types, but with the option set supertypes as the allowed parents.
Offer offerForDataType(const UaDataType *dataType)
{
    using enum BaseNodeId;
    if (dataType->isEnum())
        return { Enumeration };
    if (dataType->isStructure())
        return { Structure };
    if (dataType->isBitfield())
        return { BaseDataType, DataTypeEdit::optionSetSupertypes() };
    return { BaseDataType };
}

Offer offerFor(ZuVideNode *node)
{
    using enum BaseNodeId;
    // The same class of node gets another root inside a type: a variable there starts at
    // TypesFolder, elsewhere at ObjectsFolder.
    const bool isPartOfType
        = node && (Instantiator::isInstanceDeclaration(node) || belongsToTypesFolder(node));
    switch (node ? node->nodeClass() : ZuVideNode::NoClass) {
    case ZuVideNode::Object:
    case ZuVideNode::Method:
        return { isPartOfType ? BaseObjectType : ObjectsFolder };
    case ZuVideNode::Variable:
        return { isPartOfType ? TypesFolder : ObjectsFolder };
    case ZuVideNode::ObjectType:
        return { BaseObjectType };
    case ZuVideNode::VariableType:
        return { BaseDataVariableType };
    case ZuVideNode::ReferenceType:
        return { References };
    case ZuVideNode::DataType:
        return offerForDataType(static_cast<const UaDataType *>(node));
    case ZuVideNode::View:
    case ZuVideNode::NoClass:
        break;
    }
    return {};
}

/// No parent lies in a higher model than its child. A new node may go to any that can be edited.
quint16 highestParentNamespace(const ZuVideNode *child)
{
    if (child)
        return child->nodeId().namespaceIndex();
    // With four namespaces the search starts at 3; if 3 and 2 cannot be edited but 1 can, the
    // result is 1. Index 0 ends the search without being asked about.
    auto index = quint16(UaNodeId::namespaceNumber() - 1);
    while (index > 0 && !ModelLocking::createInstace()->canEditModel(index))
        --index;
    return index;
}

std::shared_ptr<BrowseTree> treeFor(ZuVideNode *node, const UaNodeId &referenceType, quint16 limit,
                                    const QList<UaNodeId> &allowedSupertypes)
{
    Offer offer = allowedSupertypes.isEmpty()
        ? offerFor(node)
        : Offer{ BaseNodeId::BaseDataType, allowedSupertypes };
    offer.isHistoryConfiguration
        = ZuVideNode::isTypeOrSubtype(referenceType, BaseNodeId::HasHistoricalConfiguration);
    ZuVideNode *root = ZuVideNode::findNode(offer.root);
    if (!s_pParentTree)
        qAddPostRoutine(DialogBrowseParent::clearTreeView); // no widget may outlive the application
    // Equal offers are not enough: the root node itself may have been replaced by another one with
    // the same NodeId.
    if (!s_pParentTree || !s_pParentTree->hasRoot(root) || offer != s_offer) {
        s_offer = offer;
        s_pParentTree = BrowseTree::startingAt({ root }, [&](ZuVideNode *top) {
            return new UaInformationModelParent(top, node, referenceType, limit);
        });
    }
    // A kept model still has the child and limit of the last dialog, so they are set even when
    // nothing was built. The allowed parents are not passed to the constructor, so a new model
    // needs them as well.
    auto *model = static_cast<UaInformationModelParent *>(s_pParentTree->model());
    model->setAllowedParents(offer.allowedParents);
    model->setCurrentChildNode(node);
    model->setNsIdxNode(limit);
    return s_pParentTree;
}

ZuVideNode *presentParent(const ZuVideNode *node)
{
    const UaReference *reference = holdingReference(node);
    return reference ? reference->source() : nullptr;
}

} // namespace

// Without a current node the parent stands in for it when the offer is chosen, but not for the
// limit, which is then that of a new node. A given parent goes before the present one.
DialogBrowseParent::DialogBrowseParent(ZuVideNode *currentNode, ZuVideNode *parentNode,
                                       const UaNodeId &referenceType, QWidget *parent,
                                       const QList<UaNodeId> &allowedSupertypes)
    : AbstractBrowseDialog(treeFor(currentNode ? currentNode : parentNode, referenceType,
                                   highestParentNamespace(currentNode), allowedSupertypes),
                           tr("Browse parent"), parent)
    , m_pCurrentNode(currentNode)
    , m_pParentNode(parentNode || !currentNode ? parentNode : presentParent(currentNode))
{
    // Null is passed on too, so that a kept model forgets the present parent of an earlier node.
    static_cast<UaInformationModelParent *>(tree()->model())
        ->setPresentParent(currentNode ? presentParent(currentNode) : nullptr);
    updateOkButton();
}

ZuVideNode *DialogBrowseParent::parentNode() const
{
    return m_pParentNode;
}

bool DialogBrowseParent::isSelectionAcceptable() const
{
    const ZuVideNode *node = tree()->selectedNode();
    return node && (!m_pCurrentNode || canBeParentOf(node, m_pCurrentNode));
}

void DialogBrowseParent::accept()
{
    // An unsuitable selection leaves the dialog open and m_pParentNode as it was, however accept()
    // was called.
    if (!isSelectionAcceptable())
        return;
    m_pParentNode = tree()->selectedNode();
    QDialog::accept();
}

void DialogBrowseParent::updateTreeView(const ZuVideNode *node)
{
    // There is no tree before the first dialog or after clearTreeView(); a later one is built from
    // the nodes as they are then.
    if (s_pParentTree && node)
        s_pParentTree->model()->updateNode(node->nodeId());
}

void DialogBrowseParent::clearTreeView()
{
    s_pParentTree.reset();
}

#include "moc_dialogbrowseparent.cpp"
