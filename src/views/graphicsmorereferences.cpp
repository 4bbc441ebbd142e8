/*
 * Draws a small yellow marker at the left or right edge of a node's box and hands double clicks on
 * to the view. As a child item it moves and fades with the box, and is deleted with it.
 */
#include "graphicsmorereferences.h"

#include "views/graphicsnode.h"
#include "views/modelview.h"

#include <QGraphicsSceneMouseEvent>
#include <QPainter>

using namespace Qt::StringLiterals;

GraphicsMoreReferences::GraphicsMoreReferences(GraphicsNode *item, MoreType side)
    : QGraphicsItem(item)
    , m_pItem(item)
    , m_eSide(side)
{
    // 80 for most boxes; on a wider one it would cover the name.
    const qreal distance = item->boundingRect().right();
    setPos(side == Next ? distance : -distance, 0);
    setZValue(1);
    setFlag(ItemIsSelectable);
}

void GraphicsMoreReferences::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    // Narrower than boundingRect() by 1 on each side, so that the outline's pen stays within the
    // area the scene repaints.
    constexpr QRectF box(-20, -10, 40, 20);
    painter->setPen(Qt::black);
    painter->setBrush(Qt::yellow);
    painter->drawRect(box);
    painter->drawText(box, Qt::AlignHCenter | Qt::AlignBottom, m_eSide == Next ? u">>"_s : u"<<"_s);
}

void GraphicsMoreReferences::mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event)
{
    if (event->button() != Qt::LeftButton)
        return;
    if (m_eSide == Next)
        m_pItem->view()->nextReferencedNodes(m_pItem);
    else
        m_pItem->view()->lastReferencedNodes(m_pItem);
}
