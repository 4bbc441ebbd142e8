#include "hierarchybutton.h"

#include "nodes/zuvidenode.h"

using namespace Qt::StringLiterals;

HierarchyButton::HierarchyButton(ZuVideNode *node, QWidget *parent)
    : QPushButton(node->displayName().text().replace(u'&', "&&"_L1), parent)
    , m_pNode(node)
{
    connect(this, &QPushButton::clicked, this, &HierarchyButton::sltClicked);
}

void HierarchyButton::sltClicked()
{
    if (m_pNode)
        emit sigBaseNode(m_pNode);
}

#include "moc_hierarchybutton.cpp"
