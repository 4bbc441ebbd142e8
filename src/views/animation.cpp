/*
 * Steps a picture change by timer from run() until stop(), which also follows when the centre box
 * is deleted.
 */
#include "animation.h"

#include "views/nodegraph.h"

Animation::Animation(NodeGraph &graph)
    : m_graph(graph)
{
    connect(&m_timer, &QTimer::timeout, this, &Animation::step);
    connect(&graph, &NodeGraph::sigDeleting, this, &Animation::sltDeleting);
}

void Animation::run(GraphicsNode *centre)
{
    m_pCentre = centre;
    m_timer.start(period);
}

void Animation::finish()
{
    // Ends only once step() has led to stop(), which halts the timer; a subclass must see to that.
    while (isRunning())
        step();
}

void Animation::stop()
{
    if (!isRunning())
        return;
    m_timer.stop();
    m_pCentre = nullptr;
    m_graph.restoreOpacity();
    emit sigStopped();
}

void Animation::sltDeleting(const GraphicsNode *item)
{
    if (item == m_pCentre)
        stop();
}

#include "moc_animation.cpp"
