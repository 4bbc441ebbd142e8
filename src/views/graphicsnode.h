#pragma once

#include "nodes/zuvidenode.h"
#include "views/graphicsmorereferences.h"

#include <QBrush>
#include <QFont>
#include <QGraphicsItem>
#include <QPointer>

#include <array>

class GraphicsReference;
class ModelView;

/// The references between a node and one other node.
using ReferenceGroup = QList<QPointer<UaReference>>;

/// The box of a node in the OPC UA notation. NodeGraph makes and deletes the boxes.
class GraphicsNode final : public QGraphicsItem
{
public:
    enum { Type = UserType + 1 };
    using MoreType = GraphicsMoreReferences::MoreType;

    GraphicsNode(const UaNodeId &nodeId, ModelView *view);

    /// That of the names on boxes and lines.
    [[nodiscard]] static QFont labelFont();

    [[nodiscard]] ModelView *view() const { return m_pView; }
    /// Null when the node is not loaded, or was deleted.
    [[nodiscard]] ZuVideNode *node() const { return m_pNode; }
    /// The one for which the box was made.
    [[nodiscard]] UaNodeId nodeId() const { return m_nodeId; }
    /// The outline, at which the lines end.
    [[nodiscard]] QPolygonF polygon() const { return m_polygon; }
    /// Takes width, shape and colour from the node again.
    void reload();

    [[nodiscard]] bool isExpanded() const { return m_bExpanded; }
    void setExpanded(bool expanded);
    /// With its lines and markers.
    void fadeTo(qreal opacity);
    /// Then the layout leaves it where it is.
    [[nodiscard]] bool isMovedByUser() const { return m_bMovedByUser; }

    [[nodiscard]] const QList<GraphicsReference *> &references() const { return m_lstReferences; }
    void addReference(GraphicsReference *line) { m_lstReferences.append(line); }
    void removeReference(GraphicsReference *line) { m_lstReferences.removeOne(line); }
    /// The boxes at the other ends of the lines, each once.
    [[nodiscard]] QList<GraphicsNode *> referencedNodes() const;
    /// Those of them that hang on this box alone.
    [[nodiscard]] QList<GraphicsNode *> leaves() const;

    /// Null while no neighbours wait on that side.
    [[nodiscard]] GraphicsMoreReferences *marker(MoreType side) const { return m_markers.at(side); }
    /// Lets neighbours wait in front of those that do already.
    void enqueue(MoreType side, const QList<ReferenceGroup> &groups);
    /// The first neighbours that wait, without the references that were deleted meanwhile.
    QList<ReferenceGroup> dequeue(MoreType side, qsizetype count);
    void clearQueues();

    [[nodiscard]] int type() const override { return Type; }
    [[nodiscard]] QRectF boundingRect() const override { return m_rect; }
    [[nodiscard]] QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

protected:
    void contextMenuEvent(QGraphicsSceneContextMenuEvent *event) override;
    void mousePressEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseMoveEvent(QGraphicsSceneMouseEvent *event) override;
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event) override;
    QVariant itemChange(GraphicsItemChange change, const QVariant &value) override;

private:
    [[nodiscard]] int calculateWidth() const;
    [[nodiscard]] QRectF textRect() const { return m_rect.adjusted(30, 20, -30, -20); }
    void drawBackground(QPainter *painter) const;
    void drawOutline(QPainter *painter) const;
    void drawExpand(QPainter *painter) const;
    void updateLines();
    void updateMarker(MoreType side);

    ModelView *m_pView;
    UaNodeId m_nodeId;
    QPointer<ZuVideNode> m_pNode;
    /// The box keeps its look when the node goes.
    int m_iNodeClass = 0;
    QRectF m_rect;
    QPolygonF m_polygon;
    QBrush m_brush;
    QFont m_font = labelFont();
    QColor m_textColor = Qt::black;
    QList<GraphicsReference *> m_lstReferences;
    std::array<QList<ReferenceGroup>, 2> m_queues;
    std::array<GraphicsMoreReferences *, 2> m_markers{};
    bool m_bExpanded = false;
    bool m_bMovedByUser = false;
};
