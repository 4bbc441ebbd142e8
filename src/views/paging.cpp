/*
 * Moves the leaves of the centre aside step by step, then swaps them for waiting neighbours. The
 * page that leaves is queued on the opposite side, so turning back can bring it in again.
 */
#include "paging.h"

#include "nodes/uareference.h"
#include "views/neighbourhood.h"
#include "views/nodegraph.h"

using enum GraphicsMoreReferences::MoreType;

void Paging::start(GraphicsNode *centre, GraphicsMoreReferences::MoreType side)
{
    if (isRunning())
        return;
    m_eSide = side;
    m_iStep = 0;
    run(centre);
}

void Paging::step()
{
    if (m_expansion.isRunning())
        return;
    const QPointF goal = centre()->pos() + QPointF(m_eSide == Next ? -120 : 120, 0);
    // Going 1/stepsLeft of the remaining way makes even strides and lands on the goal at the last
    // step, where the opacity reaches 0.
    const int stepsLeft = steps - m_iStep++;
    for (GraphicsNode *item : centre()->leaves()) {
        item->fadeTo(qreal(stepsLeft - 1) / steps);
        item->setPos(item->pos() + (goal - item->pos()) / stepsLeft);
    }
    if (stepsLeft == 1) {
        replacePage();
        stop();
    }
}

void Paging::replacePage()
{
    QList<ReferenceGroup> page;
    for (GraphicsNode *item : centre()->leaves()) {
        page.emplace_back();
        for (const GraphicsReference *line : item->references())
            page.last().append(line->reference());
        graph().deleteNode(item);
    }
    centre()->enqueue(m_eSide == Next ? Last : Next, page);

    // At least one, or neighbours that stay could keep the rest out for good.
    const qsizetype room
        = std::max<qsizetype>(1, Neighbourhood::pageSize - centre()->referencedNodes().size());
    // Counted after the leaves have gone: with 3 neighbours that stay, room is 5; with 9 it is 1.
    Neighbourhood::insertNodesToScene(graph(), centre(), centre()->dequeue(m_eSide, room));
}
