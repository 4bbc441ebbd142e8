#pragma once

#include <QGraphicsScene>

/// The sheet on which the graphical view and its overview show the nodes. The first of its views is
/// the one that is zoomed and moved.
class ModelScene : public QGraphicsScene
{
    Q_OBJECT

public:
    explicit ModelScene(QObject *parent);

    /// Lets the sheet grow until the area is on it: the scroll bars reach no further.
    void makeRoom(const QRectF &area);
    /// Back to the size of an empty sheet.
    void resetSize();

    /// The square root of 2 for one notch of the mouse wheel.
    [[nodiscard]] static double wheelFactor(int delta);
    /// The point keeps its place on the screen. The scale stays between 0.1 and 10.
    void scaleView(double factor, const QPointF &point);
    /// The point in the middle of the view.
    [[nodiscard]] QPointF middle() const;
    /// Centres the view on the point.
    void setBorder(const QPointF &point);
    /// Lets the rectangle that the overview shows follow the visible area.
    void updateBorder();

protected:
    void contextMenuEvent(QGraphicsSceneContextMenuEvent *event) override;
    void wheelEvent(QGraphicsSceneWheelEvent *event) override;
    void helpEvent(QGraphicsSceneHelpEvent *event) override;

private:
    QGraphicsRectItem *m_pBorderItem;
};
