#include "expansion.h"

#include "views/nodegraph.h"

/// So many of the latest centres keep their neighbours and markers.
static constexpr qsizetype recentCentres = 2;

void Expansion::start(GraphicsNode *centre, Neighbourhood::Directions directions)
{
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
        shiftPicture(-centre()->pos() / (steps - m_iSlideStep));
        if (++m_iSlideStep < steps)
            return;
    }
    if (graph().expandedNodes().size() > recentCentres) {
        fade(++m_iFadeStep == steps);
        if (m_iFadeStep < steps)
            return;
    }
    shiftPicture(-centre()->pos());
    Neighbourhood::insertAllReferencedNodes(graph(), centre(), m_directions);
    stop();
}

void Expansion::shiftPicture(const QPointF &delta)
{
    for (GraphicsNode *item : graph().nodes())
        item->moveBy(delta.x(), delta.y());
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
