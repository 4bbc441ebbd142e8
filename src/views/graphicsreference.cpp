/*
 * Draws a reference as a line between two boxes, with the name of its type and a head that depends
 * on the type. setPosition() works out all that hangs on the places of the boxes: whether they
 * cover the line, its lane, its ends at the outlines and its bounds. GraphicsNode calls it for its
 * lines after a move or reload, and painting and hit tests use the stored results.
 */
#include "graphicsreference.h"

#include "views/graphicsnode.h"
#include "views/modelview.h"

#include <QGraphicsSceneContextMenuEvent>
#include <QMenu>
#include <QPainter>
#include <QtMath>

namespace {

/// Where a line that starts at the box leaves it for good; its start when it passes the box by.
QPointF exitPoint(const GraphicsNode *item, const QLineF &line)
{
    const QPolygonF outline = item->polygon().translated(item->pos());
    QLineF rest = line;
    for (qsizetype i = 1; i < outline.size(); ++i) {
        QPointF point;
        const QLineF edge(outline.at(i - 1), outline.at(i));
        // Each hit cuts off the part before it, so hits nearer to the start no longer count. What
        // remains begins at the farthest crossing, also where the outline has a notch.
        if (edge.intersects(rest, &point) == QLineF::BoundedIntersection)
            rest.setP1(point);
    }
    return rest.p1();
}

// The heads point along the x axis, with their tip at x.

void drawBar(QPainter *painter, qreal x)
{
    painter->drawLine(QLineF(x - 10, -5, x - 10, 5));
}

QPolygonF triangle(qreal x)
{
    return { { x - 10, -5 }, { x, 0 }, { x - 10, 5 } };
}

void drawTriangle(QPainter *painter, qreal x, Qt::GlobalColor color)
{
    painter->setBrush(color);
    painter->drawPolygon(triangle(x));
}

} // namespace

// The text width is measured from m_strText, so that member must be declared before m_iTextWidth.
// Both boxes need the line through addReference(), or it will not follow them.
GraphicsReference::GraphicsReference(GraphicsNode *start, GraphicsNode *end, UaReference *reference,
                                     Lane lane)
    : m_pStart(start)
    , m_pEnd(end)
    , m_pReference(reference)
    , m_pTypeNode(ZuVideNode::findNode(reference->referenceType()))
    , m_lane(lane)
    , m_strText(m_pTypeNode ? m_pTypeNode->displayName().text() : QString())
    , m_iTextWidth(QFontMetrics(GraphicsNode::labelFont()).horizontalAdvance(m_strText))
{
    setFlags(ItemIsSelectable | ItemIsFocusable);
    setPosition();
}

UaNodeId GraphicsReference::referenceType() const
{
    if (m_pTypeNode)
        return m_pTypeNode->nodeId();
    return m_pReference ? m_pReference->referenceType() : UaNodeId();
}

double GraphicsReference::sinus(int degrees)
{
    static const auto table = [] {
        std::array<double, 360> values{};
        for (size_t k = 0; k < values.size(); ++k)
            values.at(k) = std::sin(qDegreesToRadians(double(k)));
        return values;
    }();
    // The second remainder brings negative angles into the table: -90 becomes 270.
    return table.at((degrees % 360 + 360) % 360);
}

void GraphicsReference::setPosition()
{
    prepareGeometryChange();
    m_bCovered = m_pStart->collidesWithItem(m_pEnd);
    // m_line and m_bounds keep their old values here, so shape() and paint() have to ask
    // m_bCovered first.
    if (m_bCovered)
        return;
    QLineF middles(m_pStart->pos(), m_pEnd->pos());
    middles.translate(laneShift(middles.angle()));
    const QPointF start = exitPoint(m_pStart, middles);
    // The second search runs from the middle of the end box back to the start just found.
    m_line = QLineF(start, exitPoint(m_pEnd, QLineF(middles.p2(), start)));

    // The label may be longer than the line.
    const qreal margin = 20 + std::max(0.0, (m_iTextWidth - m_line.length()) / 2);
    // A label of 120 on a line of 60 sticks out by 30 at each end, which makes the margin 50. It
    // is added on all sides because the label turns with the line.
    m_bounds = QRectF(m_line.p1(), m_line.p2()).normalized();
    m_bounds.adjust(-margin, -margin, margin, margin);
}

/// Along one axis, so that the ends stay in the flat boxes where they can.
QPointF GraphicsReference::laneShift(qreal angle) const
{
    const qreal spacing = m_lane.count <= 2 ? 24 : 15;
    const qreal fromMiddle = qreal(m_lane.index) - qreal(m_lane.count - 1) / 2;
    // Three lanes lie at -15, 0 and 15, two at -12 and 12. A line drawn from the other end has its
    // angle turned by 180 degrees, which flips the sign of sine and cosine; the minus for inverse
    // lanes cancels that.
    const qreal offset = spacing * (m_lane.inverse ? -fromMiddle : fromMiddle);
    const bool isSteep = (angle > 20 && angle < 160) || (angle > 200 && angle < 340);
    // The division makes the offset count across the line: at 30 degrees an offset of 12 shifts by
    // 24 along x, which is 12 between the lines. The choice of axis keeps the divisor well away
    // from 0.
    return isSteep ? QPointF(offset / sinus(int(angle)), 0)
                   : QPointF(0, offset / cosinus(int(angle)));
}

QPainterPath GraphicsReference::shape() const
{
    QPainterPath path;
    // A line without length has no normal to build the strip from.
    if (m_bCovered || m_line.isNull())
        return path;
    const QLineF normal = m_line.normalVector().unitVector();
    // Makes a strip 20 wide, since the thin line itself would be hard to hit.
    const QPointF side = 10 * (normal.p2() - normal.p1());
    path.addPolygon(
        { m_line.p1() + side, m_line.p2() + side, m_line.p2() - side, m_line.p1() - side });
    path.closeSubpath();
    return path;
}

void GraphicsReference::paint(QPainter *painter, const QStyleOptionGraphicsItem *, QWidget *)
{
    if (m_bCovered)
        return;
    painter->setPen(QPen(Qt::black, isSelected() ? 2 : 1));
    painter->drawLine(m_line);
    if (!m_pStart->view()->isMoving())
        paintLabel(painter);
    painter->save();
    paintArrowHead(painter);
    painter->restore();
}

void GraphicsReference::paintLabel(QPainter *painter) const
{
    const qreal angle = m_line.angle();
    painter->save();
    painter->setFont(GraphicsNode::labelFont());
    painter->translate(m_line.center());
    // QLineF counts angles anticlockwise and the painter clockwise, hence the minus. A line at 170
    // degrees gets its text turned by 10.
    painter->rotate(angle <= 90 || angle > 270 ? -angle : 180 - angle); // never on its head
    painter->drawText(QRectF(-50, -18, 100, 18),
                      Qt::AlignHCenter | Qt::AlignBottom | Qt::TextDontClip, m_strText);
    painter->restore();
}

void GraphicsReference::paintArrowHead(QPainter *painter) const
{
    // The named types are tested before isHierarchical(), because some of them, such as
    // HasComponent, are hierarchical too and would get the open head.
    const UaNodeId type = referenceType();
    const bool pointsAtSource = type == BaseNodeId::HasSubtype;
    painter->translate(pointsAtSource ? m_line.p1() : m_line.p2());
    // From here on the line's end is the origin and the line comes in along negative x, as the
    // head functions expect.
    painter->rotate((pointsAtSource ? 180 : 0) - m_line.angle());

    if (type == BaseNodeId::HasComponent) {
        drawBar(painter, 0);
    } else if (type == BaseNodeId::HasProperty) {
        drawBar(painter, 0);
        drawBar(painter, -5);
    } else if (type == BaseNodeId::HasTypeDefinition || type == BaseNodeId::HasSubtype) {
        drawTriangle(painter, 0, pointsAtSource ? Qt::white : Qt::black);
        drawTriangle(painter, -10, pointsAtSource ? Qt::white : Qt::black);
    } else if (type == BaseNodeId::HasEventSource) {
        drawTriangle(painter, 0, Qt::white);
    } else if (m_pReference && m_pReference->isHierarchical()) {
        painter->drawPolyline(triangle(0));
    } else if (m_pReference || m_pTypeNode) {
        // Also drawn when the reference is gone and just its type node is left.
        drawTriangle(painter, 0, Qt::black);
    }
}

void GraphicsReference::contextMenuEvent(QGraphicsSceneContextMenuEvent *event)
{
    m_pStart->view()->selectOnly(this);
    m_pStart->view()->referenceMenu()->popup(event->screenPos());
}
