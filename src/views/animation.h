#pragma once

#include <QTimer>

class GraphicsNode;
class NodeGraph;

/// Changes the picture around one box in steps. It ends when that box is deleted.
class Animation : public QObject
{
    Q_OBJECT

public:
    /// Milliseconds from one step to the next.
    static constexpr int period = 25;

    [[nodiscard]] bool isRunning() const { return m_timer.isActive(); }
    /// Takes the remaining steps at once.
    void finish();
    /// What was fading stays.
    void stop();

signals:
    void sigStopped();

protected:
    /// Of a slide or a fade.
    static constexpr int steps = 12;

    explicit Animation(NodeGraph &graph);

    [[nodiscard]] NodeGraph &graph() const { return m_graph; }
    [[nodiscard]] GraphicsNode *centre() const { return m_pCentre; }
    void run(GraphicsNode *centre);
    virtual void step() = 0;

private:
    void sltDeleting(const GraphicsNode *item);

    NodeGraph &m_graph;
    GraphicsNode *m_pCentre = nullptr;
    QTimer m_timer;
};
