#pragma once

#include "nodes/zuvidenode.h"

#include <QGraphicsItem>
#include <QPointer>

class GraphicsNode;

/// The line of a reference between two boxes; its head tells the reference type. NodeGraph makes
/// and deletes the lines.
class GraphicsReference final : public QGraphicsItem
{
public:
    enum { Type = UserType + 2 };

    /// Where the line runs among those between the same two boxes.
    struct Lane
    {
        qsizetype index = 0;
        qsizetype count = 1;
        /// The line runs against the direction in which the lanes are counted.
        bool inverse = false;
    };

    GraphicsReference(GraphicsNode *start, GraphicsNode *end, UaReference *reference, Lane lane);

    [[nodiscard]] GraphicsNode *startItem() const { return m_pStart; }
    [[nodiscard]] GraphicsNode *endItem() const { return m_pEnd; }
    [[nodiscard]] GraphicsNode *otherItem(const GraphicsNode *item) const
    {
        return item == m_pStart ? m_pEnd : m_pStart;
    }
    /// Null once it was deleted.
    [[nodiscard]] UaReference *reference() const { return m_pReference; }
    /// Null when the reference type is not loaded.
    [[nodiscard]] ZuVideNode *typeNode() const { return m_pTypeNode; }
    [[nodiscard]] UaNodeId referenceType() const;

    [[nodiscard]] int textWidth() const { return m_iTextWidth; }
    /// From outline to outline.
    [[nodiscard]] QLineF line() const { return m_line; }
    /// Follows the boxes.
    void setPosition();

    /// Of whole degrees, from a table.
    [[nodiscard]] static double sinus(int degrees);
    [[nodiscard]] static double cosinus(int degrees) { return sinus(degrees + 90); }

    [[nodiscard]] int type() const override { return Type; }
    [[nodiscard]] QRectF boundingRect() const override { return m_bounds; }
    [[nodiscard]] QPainterPath shape() const override;
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

protected:
    void contextMenuEvent(QGraphicsSceneContextMenuEvent *event) override;

private:
    [[nodiscard]] QPointF laneShift(qreal angle) const;
    void paintLabel(QPainter *painter) const;
    void paintArrowHead(QPainter *painter) const;

    GraphicsNode *m_pStart;
    GraphicsNode *m_pEnd;
    QPointer<UaReference> m_pReference;
    QPointer<ZuVideNode> m_pTypeNode;
    Lane m_lane;
    QString m_strText;
    int m_iTextWidth;
    QLineF m_line;
    QRectF m_bounds;
    /// The boxes overlap.
    bool m_bCovered = false;
};
