/*
 * Draws a node as a box, holds the lines that end at it, and queues the neighbours that are not
 * shown yet. reload() derives rectangle, outline, colours and font from the node, and painting,
 * hit tests and the ends of the lines build on these. A change of place passes through
 * itemChange(), which redraws the lines and tells scene and view. The queues decide whether the
 * markers exist, so each change to a queue has to end in updateMarker().
 */
#include "graphicsnode.h"

#include "project/projectmodel.h"
#include "views/graphicsreference.h"
#include "views/modelscene.h"
#include "views/modelview.h"
#include "views/nodetexts.h"

#include <QGraphicsSceneEvent>
#include <QMenu>
#include <QPainter>

using namespace Qt::StringLiterals;

namespace {

/// How far a colour is from black, up to 765.
int colorDiff(const QColor &color)
{
    return color.red() + color.green() + color.blue();
}

bool isType(int nodeClass)
{
    return nodeClass == ZuVideNode::ObjectType || nodeClass == ZuVideNode::VariableType
        || nodeClass == ZuVideNode::ReferenceType || nodeClass == ZuVideNode::DataType;
}

// The outline clockwise from the top left. The side tips lie at y = 0, so the box must be centred
// on that height. Tips reach up to 10 beyond the box, for which the caller leaves space. A
// method's hexagon is not drawn itself: drawOutline() puts an ellipse in its bounding rectangle,
// while lines and clicks go by the hexagon.
QList<QPointF> corners(int nodeClass, const QRectF &box)
{
    const qreal l = box.left();
    const qreal r = box.right();
    const qreal t = box.top();
    const qreal b = box.bottom();
    switch (nodeClass) {
    case ZuVideNode::Method:
        return { { l + 10, t }, { r - 10, t }, { r + 10, 0 },
                 { r - 10, b }, { l + 10, b }, { l - 10, 0 } };
    case ZuVideNode::ReferenceType:
        return { { l, t }, { r + 10, t }, { r, 0 }, { r + 10, b }, { l, b }, { l - 10, 0 } };
    case ZuVideNode::DataType:
        return { { l, t }, { r, t }, { r + 10, 0 }, { r, b }, { l, b }, { l - 10, 0 } };
    case ZuVideNode::View:
        return { { l + 10, t }, { r - 10, t }, { r, b }, { l, b } };
    default:
        return { { l, t }, { r, t }, { r, b }, { l, b } };
    }
}

} // namespace

GraphicsNode::GraphicsNode(const UaNodeId &nodeId, ModelView *view)
    : m_pView(view)
    , m_nodeId(nodeId)
    , m_pNode(ZuVideNode::findNode(nodeId))
{
    reload();
    // Without ItemSendsGeometryChanges itemChange() would not hear of moves, and the lines would
    // stay behind.
    setFlags(ItemIsSelectable | ItemIsMovable | ItemIsFocusable | ItemSendsGeometryChanges);
    setZValue(1);
}

QFont GraphicsNode::labelFont()
{
    return { u"Arial"_s, 8 };
}

void GraphicsNode::reload()
{
    // Has to come before m_rect changes, or the scene goes on with the old bounds.
    prepareGeometryChange();
    if (m_pNode) {
        m_iNodeClass = m_pNode->nodeClass();
        const QColor color = ProjectModel::color(m_pNode->nodeId().namespaceIndex());
        m_brush = color;
        // Pure yellow adds up to 510 and gets black text, pure red to 255 and gets white.
        m_textColor = colorDiff(color) < 500 ? Qt::white : Qt::black;
        m_font.setItalic(isType(m_iNodeClass));
    }
    const int width = calculateWidth();
    // The shortest names give a width of 160: m_rect runs from -80 to 80, the outline's box from
    // -56 to 56 and the text from -50 to 50.
    m_rect = QRect(-(width / 2), -30, width, 60);
    m_polygon = corners(m_iNodeClass, m_rect.adjusted(24, 14, -24, -14));
    // Closes the outline. exitPoint() in graphicsreference.cpp walks from point to point and would
    // miss the last edge.
    m_polygon.append(m_polygon.constFirst());
    updateLines();
}

int GraphicsNode::calculateWidth() const
{
    const QFontMetrics metrics{ QFont() };
    const QString name = m_pNode ? m_pNode->displayName().text() : m_nodeId.toString();
    const QString kind = m_pNode ? NodeTexts::nodeClass(m_pNode) : NodeTexts::missingNode();
    return 72 + std::max({ 88, metrics.horizontalAdvance(name), metrics.horizontalAdvance(kind) });
}

void GraphicsNode::setExpanded(bool expanded)
{
    m_bExpanded = expanded;
    update();
}

void GraphicsNode::fadeTo(qreal opacity)
{
    setOpacity(opacity);
    for (GraphicsReference *line : std::as_const(m_lstReferences))
        line->setOpacity(opacity);
    if (opacity < 0.5)
        setExpanded(false);
}

// The set only finds repeats; the list keeps the order of the lines.
QList<GraphicsNode *> GraphicsNode::referencedNodes() const
{
    QList<GraphicsNode *> items;
    QSet<const GraphicsNode *> known;
    for (const GraphicsReference *line : m_lstReferences) {
        GraphicsNode *other = line->otherItem(this);
        if (!known.contains(other)) {
            known.insert(other);
            items.append(other);
        }
    }
    return items;
}

QList<GraphicsNode *> GraphicsNode::leaves() const
{
    QList<GraphicsNode *> items = referencedNodes();
    // Several lines to this box do not matter, but a single line to another box rules the item
    // out.
    items.removeIf([this](const GraphicsNode *item) {
        return std::ranges::any_of(item->references(), [&](const GraphicsReference *line) {
            return line->otherItem(item) != this;
        });
    });
    return items;
}

void GraphicsNode::enqueue(MoreType side, const QList<ReferenceGroup> &groups)
{
    QList<ReferenceGroup> &queue = m_queues.at(side);
    queue = groups + queue;
    updateMarker(side);
}

// Groups whose references are all deleted are dropped and do not count. The loop goes on past the
// count until a living group is in front: with a count of 2, the queue A, dead, B, dead, C returns
// A and B and leaves C. So a marker stays only when there is something left to show.
QList<ReferenceGroup> GraphicsNode::dequeue(MoreType side, qsizetype count)
{
    QList<ReferenceGroup> &queue = m_queues.at(side);
    QList<ReferenceGroup> groups;
    while (!queue.isEmpty()) {
        queue.first().removeAll(nullptr);
        if (queue.first().isEmpty())
            queue.removeFirst();
        else if (groups.size() < count)
            groups.append(queue.takeFirst());
        else
            break;
    }
    updateMarker(side);
    return groups;
}

void GraphicsNode::clearQueues()
{
    m_queues = {};
    updateMarker(GraphicsMoreReferences::Next);
    updateMarker(GraphicsMoreReferences::Last);
}

void GraphicsNode::updateMarker(MoreType side)
{
    GraphicsMoreReferences *&marker = m_markers.at(side);
    // The slot is emptied along with the deletion, so marker() never hands out a deleted item.
    if (m_queues.at(side).isEmpty())
        delete std::exchange(marker, nullptr);
    else if (!marker)
        marker = new GraphicsMoreReferences(this, side);
}

void GraphicsNode::updateLines()
{
    for (GraphicsReference *line : std::as_const(m_lstReferences))
        line->setPosition();
}

// Also decides in GraphicsReference::setPosition() whether two boxes overlap, so the free margin
// of boundingRect() does not count there.
QPainterPath GraphicsNode::shape() const
{
    QPainterPath path;
    path.addPolygon(m_polygon);
    return path;
}

void GraphicsNode::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    drawBackground(painter);
    painter->setFont(m_font);
    painter->setPen(m_textColor);
    painter->drawText(textRect(), Qt::AlignCenter | Qt::TextDontClip | Qt::TextSingleLine,
                      m_pNode ? m_pNode->displayName().text() : NodeTexts::missingNode());
    drawExpand(painter);
}

void GraphicsNode::drawBackground(QPainter *painter) const
{
    if (isType(m_iNodeClass)) {
        // The shadow must stay inside m_rect too: at a width of 160 a tip reaches 66, with the
        // shadow 76, and the edge is at 80.
        constexpr QPointF shadow(10, 10);
        painter->setPen(Qt::NoPen);
        painter->setBrush(QColor(0, 0, 0, 50));
        painter->translate(shadow);
        drawOutline(painter);
        // Back again, since outline, text and expand sign are drawn from the same origin.
        painter->translate(-shadow);
    }
    painter->setPen(
        QPen(Qt::black, isSelected() ? 3 : 1, Qt::SolidLine, Qt::SquareCap, Qt::RoundJoin));
    painter->setBrush(m_brush);
    drawOutline(painter);
}

void GraphicsNode::drawOutline(QPainter *painter) const
{
    if (m_iNodeClass == ZuVideNode::Variable || m_iNodeClass == ZuVideNode::VariableType)
        painter->drawRoundedRect(m_polygon.boundingRect(), 8, 8);
    else if (m_iNodeClass == ZuVideNode::Method)
        painter->drawEllipse(m_polygon.boundingRect());
    else
        painter->drawPolygon(m_polygon);
}

void GraphicsNode::drawExpand(QPainter *painter) const
{
    const QPointF middle = textRect().topLeft();
    painter->setPen(Qt::black);
    painter->setBrush(Qt::yellow);
    painter->drawRect(QRectF(middle - QPointF(4, 4), QSizeF(8, 8)));
    painter->drawLine(middle - QPointF(3, 0), middle + QPointF(3, 0));
    // The upright stroke turns the minus into a plus while the box is not expanded.
    if (!m_bExpanded)
        painter->drawLine(middle - QPointF(0, 3), middle + QPointF(0, 3));
}

void GraphicsNode::contextMenuEvent(QGraphicsSceneContextMenuEvent *event)
{
    m_pView->selectOnly(this);
    // A box without its node is still selected, but gets no menu.
    if (m_pNode)
        m_pView->nodeMenu()->popup(event->screenPos());
}

void GraphicsNode::mousePressEvent(QGraphicsSceneMouseEvent *event)
{
    QGraphicsItem::mousePressEvent(event);
    m_pView->itemHeld();
}

void GraphicsNode::mouseMoveEvent(QGraphicsSceneMouseEvent *event)
{
    // Set before the base class moves the box, so that the flag already holds when itemChange()
    // reports the move to the view.
    m_bMovedByUser = true;
    QGraphicsItem::mouseMoveEvent(event);
}

void GraphicsNode::mouseDoubleClickEvent(QGraphicsSceneMouseEvent *)
{
    m_pView->insertReferences(m_pNode, true, true);
}

QVariant GraphicsNode::itemChange(GraphicsItemChange change, const QVariant &value)
{
    // This comes after the move, whether by mouse or by code such as Expansion::slide(), so the
    // lines already read the new pos().
    if (change == ItemPositionHasChanged) {
        updateLines();
        m_pView->modelScene()->makeRoom(sceneBoundingRect());
        m_pView->itemMoved();
    }
    return QGraphicsItem::itemChange(change, value);
}
