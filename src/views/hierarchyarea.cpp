/*
 * Turns one node into a row of buttons leading from the top of its hierarchy down to it. A visible
 * bar is rebuilt at once; a hidden one keeps the node in a guarded pointer until the show event
 * builds the buttons. A click is passed on as a signal, whose receiver may call back into this
 * bar.
 */
#include "hierarchyarea.h"

#include "nodes/zuvidenode.h"
#include "views/hierarchybutton.h"

#include <QHBoxLayout>

/// More than any bar has room for.
static constexpr qsizetype mostButtons = 30;

// The first reference that qualifies decides, so a node with several parents gets a single path.
static ZuVideNode *parentOf(const ZuVideNode *node)
{
    for (const QPointer<UaReference> &reference : node->references()) {
        if (reference->target() == node && reference->createsAddressSpace())
            return reference->source();
    }
    return nullptr;
}

HierarchyArea::HierarchyArea(QWidget *parent)
    : QWidget(parent)
    , m_pLayout(new QHBoxLayout(this))
{
    m_pLayout->setContentsMargins(4, 4, 4, 4);
    m_pLayout->setSpacing(2);
    m_pLayout->addStretch();
}

void HierarchyArea::sltBaseNode(ZuVideNode *node)
{
    if (!node)
        return;
    // Called from showEvent(), the node was already read from m_pNotedNode, which clear() empties.
    clear();
    if (isVisible())
        createButtons(node);
    else
        m_pNotedNode = node;
}

void HierarchyArea::clear()
{
    m_pNotedNode.clear();
    for (HierarchyButton *button : std::exchange(m_lstButtons, {})) {
        m_pLayout->removeWidget(button);
        button->hide();
        button->deleteLater(); // its click may be what brought us here
    }
}

void HierarchyArea::showEvent(QShowEvent *)
{
    sltBaseNode(m_pNotedNode);
}

void HierarchyArea::createButtons(ZuVideNode *node)
{
    // Folders may organize each other in a circle.
    for (QSet<const ZuVideNode *> known;
         node && !known.contains(node) && known.size() < mostButtons; node = parentOf(node)) {
        known.insert(node);
        auto *button = new HierarchyButton(node, this);
        connect(button, &HierarchyButton::sigBaseNode, this, &HierarchyArea::sigBaseToView);
        // The walk goes upwards, so each parent is put in front of its child, and the stretch
        // stays last.
        m_lstButtons.prepend(button);
        m_pLayout->insertWidget(0, button);
        button->show();
    }
}

#include "moc_hierarchyarea.cpp"
