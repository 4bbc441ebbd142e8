/*
 * Shows the name of a parent in a disabled field and lets a button open DialogBrowseParent. A pick
 * runs from askForParent() through sltBrowse() into setParentNode(), and only then are the signals
 * emitted, so a slot that calls parentNode() already gets the new one.
 */
#include "dialogwidgetparent.h"

#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogbrowseparent.h"
#include "widgets/fieldstyle.h"

#include <QLineEdit>
#include <QPushButton>

DialogWidgetParent::DialogWidgetParent(QWidget *parent)
    : DialogWidgetParent(nullptr, nullptr, {}, parent)
{}

DialogWidgetParent::DialogWidgetParent(ZuVideNode *parentNode, ZuVideNode *currentNode,
                                       const UaNodeId &referenceType, QWidget *parent)
    : QWidget(parent)
    , m_pCurrentNode(currentNode)
    , m_referenceType(referenceType)
    , m_pParentEdit(new QLineEdit)
{
    m_pParentEdit->setEnabled(false);
    QPushButton *button = FieldStyle::newDialogButton();
    connect(button, &QPushButton::clicked, this, &DialogWidgetParent::sltBrowse);
    FieldStyle::layOutRow(this, { m_pParentEdit, button });
    setFocusProxy(button); // the field takes no focus
    setParentNode(parentNode);
}

void DialogWidgetParent::setCurrentNode(ZuVideNode *node)
{
    m_pCurrentNode = node;
}

ZuVideNode *DialogWidgetParent::parentNode() const
{
    return m_pParentNode;
}

void DialogWidgetParent::setParentNode(ZuVideNode *node)
{
    m_pParentNode = node;
    m_pParentEdit->setText(node ? node->displayName().text() : QString());
}

void DialogWidgetParent::sltSetReferenceType(const UaNodeId &referenceType)
{
    m_referenceType = referenceType;
}

void DialogWidgetParent::sltBrowse()
{
    // Read first, because setParentNode() overwrites the member and the second signal still has to
    // name the former parent.
    ZuVideNode *oldParent = m_pParentNode;
    ZuVideNode *newParent = askForParent();
    // Cancelling and picking the same parent again both end here, without a signal.
    if (!newParent || newParent == oldParent)
        return;
    setParentNode(newParent);
    emit parentChanged();
    emit parentChanged(oldParent, newParent);
}

ZuVideNode *DialogWidgetParent::askForParent()
{
    // For an existing node the dialog finds the present parent by itself. For a new one the shown
    // parent decides what is offered.
    DialogBrowseParent dialog(m_pCurrentNode, m_pCurrentNode ? nullptr : parentNode(),
                              m_referenceType, this, m_lstAllowedSupertypes);
    return dialog.exec() == QDialog::Accepted ? dialog.parentNode() : nullptr;
}

#include "moc_dialogwidgetparent.cpp"
