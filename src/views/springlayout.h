#pragma once

#include <QElapsedTimer>
#include <QHash>
#include <QPointF>
#include <QSizeF>
#include <QTimer>

#include <vector>

class GraphicsNode;
class NodeGraph;

/// Moves the boxes until they rest: lines pull them to one distance, and all push each other away.
class SpringLayout : public QObject
{
    Q_OBJECT

public:
    explicit SpringLayout(const NodeGraph &graph);

    /// Nothing happens when it runs already, or when there are too many boxes for it.
    void start();
    void stop();
    [[nodiscard]] bool isRunning() const { return m_timer.isActive(); }

    /// Changes the length at which a line neither pulls nor pushes, within bounds.
    void scaleDistance(double factor);
    /// Where the ring of neighbours needs more room, the boxes stand closer than the forces say.
    /// Zooming out would make their names too small.
    void fitInto(const QSizeF &room) { m_room = room; }

    void sltTick();

private:
    /// A box as the forces see it.
    struct Body
    {
        double x = 0;
        double y = 0;
        double forceX = 0;
        double forceY = 0;
        bool isFixed = false;
    };
    using Spring = std::pair<size_t, size_t>;

    [[nodiscard]] int iterationsOfTick() const;
    /// From the positions of the bodies to those of the boxes.
    [[nodiscard]] QSizeF squeeze() const;
    void followMouseGrabber();
    void readGraph();
    void placeBoxes() const;
    void addSpringForces(double stiffness);
    void addRepulsion();
    /// False when nothing has moved.
    bool moveBodies();

    const NodeGraph &m_graph;
    QTimer m_timer;
    QElapsedTimer m_lastTick;
    int m_iTicks = 0;
    double m_dDistance;
    double m_dRepulsion = 200000;
    QSizeF m_room;
    std::vector<Body> m_bodies;
    /// Once for each end.
    std::vector<Spring> m_springs;
    /// The components and properties of the box that is being dragged, as seen from it.
    QHash<const GraphicsNode *, QPointF> m_mapGrabberOffsets;
};
