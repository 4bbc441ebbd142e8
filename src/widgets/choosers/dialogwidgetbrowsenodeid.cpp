/*
 * Puts a NodeId field and a browse button in one row. The field alone holds the value, and the
 * getters and setters pass straight through to it. The button runs a modal dialog whose signNode
 * ends in setNodeId(), so a picked node replaces the content just as a call from outside does.
 */
#include "dialogwidgetbrowsenodeid.h"

#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogbrowsenode.h"
#include "widgets/fields/dialogwidgetnodeid.h"
#include "widgets/fieldstyle.h"

#include <QPushButton>

DialogWidgetBrowseNodeId::DialogWidgetBrowseNodeId(ZuVideNode *root, QWidget *parent)
    : QWidget(parent)
    , m_pRootNode(root)
    , m_pNodeId(new DialogWidgetNodeId)
{
    QPushButton *button = FieldStyle::newDialogButton();
    connect(button, &QPushButton::clicked, this, &DialogWidgetBrowseNodeId::sltButtonClicked);
    FieldStyle::layOutRow(this, { m_pNodeId, button });
    setFocusProxy(m_pNodeId);
}

UaNodeId DialogWidgetBrowseNodeId::nodeId() const
{
    return m_pNodeId->nodeId();
}

void DialogWidgetBrowseNodeId::setNodeId(const UaNodeId &id)
{
    m_pNodeId->setNodeId(id);
}

void DialogWidgetBrowseNodeId::removeNodeId()
{
    m_pNodeId->removeNodeId();
}

quint16 DialogWidgetBrowseNodeId::namespaceIndex() const
{
    return m_pNodeId->namespaceIndex();
}

void DialogWidgetBrowseNodeId::setNamespaceIndex(quint16 namespaceIndex)
{
    m_pNodeId->setNamespaceIndex(namespaceIndex);
}

void DialogWidgetBrowseNodeId::sltButtonClicked()
{
    // The limit is 65535, the greatest quint16, so it is as wide as it can be.
    DialogBrowseNode dialog(m_pRootNode, std::numeric_limits<quint16>::max(), this);
    connect(&dialog, &DialogBrowseNode::signNode, this, &DialogWidgetBrowseNodeId::setNodeId);
    dialog.exec();
}

#include "moc_dialogwidgetbrowsenodeid.cpp"
