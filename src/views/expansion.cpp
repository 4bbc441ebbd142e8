/*
 * Brings a new centre to the middle step by step: a slide, then a fade of what is far away, then
 * the new neighbours. Two counters hold the progress between calls of step(). The last slide step
 * and the first fade step fall in one call, and the fade is left out while no more than two nodes
 * are expanded.
 */
#include "expansion.h"

#include "views/modelscene.h"
#include "views/nodegraph.h"

/// So many of the latest centres keep their neighbours and markers.
static constexpr qsizetype recentCentres = 2;

void Expansion::start(GraphicsNode *centre, Neighbourhood::Directions directions)
{
    // Once the fade has begun both counters stay, so the new centre gets no gradual slide: the
    // slide(1) that ends step() moves it in one go.
    if (!isRunning() || m_iFadeStep == 0)
        m_iSlideStep = m_iFadeStep = 0;
    m_directions = directions;
    run(centre);
    centre->clearQueues();
    graph().setCentre(centre);
    graph().removeNodesWithSingleReference(centre);
}

void Expansion::step()
{
    if (m_iSlideStep < steps) {
        slide(steps - m_iSlideStep);
        if (++m_iSlideStep < steps)
            return;
    }
    if (graph().expandedNodes().size() > recentCentres) {
        fade(++m_iFadeStep == steps);
        if (m_iFadeStep < steps)
            return;
    }
    slide(1);
    Neighbourhood::insertAllReferencedNodes(graph(), centre(), m_directions);
    stop();
}

void Expansion::slide(int stepsLeft)
{
    // A share of what is left: 100 with 4 steps left goes as 25 four times. The last call lands
    // exactly, wherever the centre was before.
    const QPointF delta = -centre()->pos() / stepsLeft;
    for (GraphicsNode *item : graph().nodes())
        item->moveBy(delta.x(), delta.y());
    ModelScene *scene = graph().scene();
    scene->setBorder(scene->middle() * (1 - 1.0 / stepsLeft));
}

void Expansion::fade(bool isLastStep)
{
    const QList<GraphicsNode *> expanded = graph().expandedNodes();
    const QList<GraphicsNode *> recent = expanded.last(recentCentres);
    QSet<const GraphicsNode *> staying(expanded.begin(), expanded.end());
    for (const GraphicsNode *item : recent) {
        for (const GraphicsReference *line : item->references())
            staying.insert(line->otherItem(item));
    }

    const qreal opacity = 1 - qreal(m_iFadeStep) / steps;
    // A copy, so that deleteNode cannot upset the loop.
    for (GraphicsNode *item : QList(graph().nodes())) {
        if (!staying.contains(item)) {
            if (isLastStep)
                graph().deleteNode(item);
            else
                item->fadeTo(opacity);
        } else if (!recent.contains(item)) {
            for (QGraphicsItem *marker : item->childItems())
                marker->setOpacity(opacity);
            if (isLastStep)
                item->clearQueues();
        }
    }
}
