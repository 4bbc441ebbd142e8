#pragma once

#include <QGraphicsItem>

class GraphicsNode;

/// The marker beside a box whose neighbours fill more than one page. A double click turns the page.
class GraphicsMoreReferences final : public QGraphicsItem
{
public:
    enum { Type = UserType + 3 };
    enum MoreType : int {
        Next = 0, ///< ">>" at the right
        Last = 1, ///< "<<" at the left
    };

    GraphicsMoreReferences(GraphicsNode *item, MoreType side);

    [[nodiscard]] int type() const override { return Type; }
    [[nodiscard]] QRectF boundingRect() const override { return { -21, -15, 42, 30 }; }
    void paint(QPainter *painter, const QStyleOptionGraphicsItem *option, QWidget *widget) override;

protected:
    void mouseDoubleClickEvent(QGraphicsSceneMouseEvent *event) override;

private:
    GraphicsNode *m_pItem;
    MoreType m_eSide;
};
