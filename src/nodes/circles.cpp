/*
 * Numbers the circles, the sets of nodes that reach one another, and answers both questions by
 * comparing numbers. circleOf() explores from a node only when it has no number yet, and
 * m_mapCircles keeps the results, so the successors must not change between calls.
 */
#include "circles.h"

#include <algorithm>

bool Circles::leadToEachOther(const ZuVideNode *first, const ZuVideNode *second)
{
    return circleOf(first) == circleOf(second);
}

bool Circles::leadsBackToItself(const ZuVideNode *node)
{
    // A node that leads straight to itself counts, since it shares its own circle.
    return std::ranges::any_of(m_successors(node),
                               [&](const ZuVideNode *next) { return leadToEachOther(node, next); });
}

qsizetype Circles::circleOf(const ZuVideNode *node)
{
    if (!m_mapCircles.contains(node))
        explore(node);
    return m_mapCircles.value(node);
}

/// Tarjan's search for strongly connected components, without recursion.
void Circles::explore(const ZuVideNode *start)
{
    struct Step
    {
        qsizetype position; ///< in open
        qsizetype lowest; ///< the first position that it is known to reach
        QList<const ZuVideNode *> waiting;
    };
    QList<const ZuVideNode *> open{ start };
    QHash<const ZuVideNode *, qsizetype> positions{ { start, 0 } };
    QList<Step> way{ { 0, 0, m_successors(start) } };
    while (!way.isEmpty()) {
        if (!way.last().waiting.isEmpty()) {
            const ZuVideNode *next = way.last().waiting.takeLast();
            // Checked before positions, which still holds nodes already taken off open.
            if (m_mapCircles.contains(next))
                continue;
            if (positions.contains(next)) {
                way.last().lowest = std::min(way.last().lowest, positions.value(next));
            } else {
                way.append({ open.size(), open.size(), m_successors(next) });
                positions.insert(next, open.size());
                open.append(next);
            }
        } else if (const Step step = way.takeLast(); step.lowest < step.position) {
            // A step is left here, as the start has position 0 and nothing is lower.
            way.last().lowest = std::min(way.last().lowest, step.lowest);
        } else {
            // Unique, since each closed circle adds at least one node: after a first one of three
            // nodes the next number is 3.
            const qsizetype circle = m_mapCircles.size();
            while (open.size() > step.position)
                m_mapCircles.insert(open.takeLast(), circle);
        }
    }
}
