/*
 * Items leave filling and unlisting to their model, which therefore has to outlive them.
 */
#include "uainformationmodelnode.h"

#include "nodes/zuvidenode.h"
#include "tree/uainformationmodel.h"

UaInformationModelNode::UaInformationModelNode(UaInformationModel *model,
                                               UaInformationModelNode *parent, ZuVideNode *node)
    : m_pModel(model)
    , m_pParent(parent)
    , m_pNode(node)
    , m_pKey(node)
{}

UaInformationModelNode::~UaInformationModelNode()
{
    m_pModel->itemDeleted(this);
}

void UaInformationModelNode::populateNode()
{
    m_pModel->populate(this);
}

void UaInformationModelNode::numberChildren(int row)
{
    // Rows before the given one keep their numbers, so a change at row 3 renumbers from 3 on.
    for (; row < int(m_lstChildren.size()); ++row)
        m_lstChildren[row]->m_iRow = row;
}
