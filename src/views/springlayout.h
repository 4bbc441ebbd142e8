#pragma once

#include <QElapsedTimer>
#include <QHash>
#include <QPointF>
#include <QSizeF>
#include <QTimer>

class BoxForces;
class GraphicsNode;
class NodeGraph;

/// Moves the boxes of the graphical view until they rest.
class SpringLayout : public QObject
{
    Q_OBJECT

public:
    explicit SpringLayout(const NodeGraph &graph);

    /// After a change. Nothing moves when there are too many boxes.
    void start();
    void stop();
    /// When the mouse takes a box: its components and properties keep their places beside it.
    void hold();
    [[nodiscard]] bool isRunning() const { return m_timer.isActive(); }

    /// Changes the length at which a line neither pulls nor pushes, within bounds.
    void scaleDistance(double factor);
    /// Where the ring of neighbours needs more room, the boxes stand closer than the forces say,
    /// and the neighbours of the centre stay in it. Zooming out would make their names too small.
    void fitInto(const QSizeF &room) { m_room = room; }

    void sltTick();

private:
    [[nodiscard]] int iterationsOfTick() const;
    [[nodiscard]] QSizeF squeeze() const;
    void followMouseGrabber();
    [[nodiscard]] BoxForces readGraph() const;
    void addLines(BoxForces &forces) const;
    void placeBoxes(const BoxForces &forces);

    const NodeGraph &m_graph;
    QTimer m_timer;
    QElapsedTimer m_lastTick;
    int m_iTicks = 0;
    /// Since anything but the layout has moved a box.
    int m_iSteps = 0;
    bool m_bPlacing = false;
    double m_dDistance;
    double m_dRepulsion = 200000;
    QSizeF m_room;
    /// The components and properties of the box that is being dragged, as seen from it.
    QHash<const GraphicsNode *, QPointF> m_mapGrabberOffsets;
};
