/*
 * Decides which neighbours of a box are drawn, where new boxes start and which neighbours wait for
 * paging. A Choice groups the references of a node by their far ends and picks groups; its show()
 * hands these to insertNodesToScene() and queues the rest at the centre. New boxes start on a ring
 * around the centre, in the widest gaps between those already there. browseRecursive() works
 * without a Choice: it collects the references of one type and replaces the whole picture by them.
 */
#include "neighbourhood.h"

#include "nodes/zuvidenode.h"
#include "views/nodegraph.h"

#include <QtMath>

#include <numbers>

using Neighbourhood::Directions;
using Neighbourhood::pageSize;

namespace {

constexpr qreal ringRadius = 60;
/// More neighbours than these come in pages even when their direction was asked for.
constexpr qsizetype mostOfOneDirection = 100;

// For a reference of the node to itself this is the node's own id, by which Choice leaves it out.
UaNodeId farEnd(const ZuVideNode *node, const UaReference *reference)
{
    return reference->source() == node ? reference->targetNodeId() : reference->sourceNodeId();
}

/// The references of a node by their far ends, and which of those are chosen to be shown.
class Choice
{
public:
    // An end not met before gets the current size of m_lstEnds as its position, which is how it is
    // recognized as new. Forward references to A, B and A again give two ends, A with two
    // references, and the positions 0, 1, 0 in m_lstForward.
    explicit Choice(const ZuVideNode *node)
    {
        const QList<QPointer<UaReference>> references = node->references();
        QHash<UaNodeId, qsizetype> positions;
        positions.reserve(references.size());
        for (const QPointer<UaReference> &reference : references) {
            const UaNodeId id = farEnd(node, reference);
            if (id == node->nodeId())
                continue;
            const qsizetype position = positions.value(id, m_lstEnds.size());
            if (position == m_lstEnds.size()) {
                positions.insert(id, position);
                m_lstEnds.append({ .id = id });
            }
            m_lstEnds[position].references.append(reference);
            (reference->source() == node ? m_lstForward : m_lstInverse).append(position);
        }
    }

    // Two equal flags, set or not, ask for no single direction. Then all ends are shown if they
    // fit on one page; otherwise a direction that has references, but fewer than a page, is shown,
    // the inverse one first. If neither is that short, ends already in the picture go first and
    // others fill the page. isFew counts references, not ends.
    void choose(Directions directions, const NodeGraph &graph)
    {
        const auto isFew = [](const auto &list) { return !list.empty() && list.size() < pageSize; };
        if (directions.inverse != directions.forward)
            chooseDirection(directions.inverse ? m_lstInverse : m_lstForward);
        else if (m_lstEnds.size() <= pageSize)
            fillPage();
        else if (isFew(m_lstInverse) || isFew(m_lstForward))
            chooseDirection(isFew(m_lstInverse) ? m_lstInverse : m_lstForward);
        else {
            chooseVisible(graph);
            fillPage();
        }
    }

    // These ends need lines but no new boxes, so the page size does not limit them.
    void chooseVisible(const NodeGraph &graph)
    {
        QSet<UaNodeId> visible;
        for (const GraphicsNode *item : graph.nodes())
            visible.insert(item->node() ? item->node()->nodeId() : item->nodeId());
        for (End &end : m_lstEnds) {
            if (visible.contains(end.id))
                take(end, m_lstShown);
        }
    }

    void show(NodeGraph &graph, GraphicsNode *centre)
    {
        // What was not taken yet waits behind the groups that chooseDirection() has put there.
        for (End &end : m_lstEnds)
            take(end, m_lstWaiting);
        Neighbourhood::insertNodesToScene(graph, centre, m_lstShown);
        // The choice started from the node's whole list of references, so queues left from before
        // would repeat neighbours.
        centre->clearQueues();
        centre->enqueue(GraphicsMoreReferences::Next, m_lstWaiting);
    }

private:
    struct End
    {
        UaNodeId id;
        /// Empty once it has its place.
        ReferenceGroup references = {};
    };

    // Moving the references out leaves the end empty, so a second call for it does nothing and the
    // choosing steps may overlap.
    static void take(End &end, QList<ReferenceGroup> &groups)
    {
        if (!end.references.isEmpty())
            groups.append(std::exchange(end.references, {}));
    }

    // A group holds the references of its end in both directions, even though one direction picked
    // it. With 100 groups all are shown; with 101 only the first page stays and the rest wait.
    void chooseDirection(const QList<qsizetype> &positions)
    {
        for (const qsizetype position : positions)
            take(m_lstEnds[position], m_lstShown);
        if (m_lstShown.size() > mostOfOneDirection) {
            m_lstWaiting = m_lstShown.mid(pageSize);
            m_lstShown.resize(pageSize);
        }
    }

    void fillPage()
    {
        for (qsizetype i = 0; i < m_lstEnds.size() && m_lstShown.size() < pageSize; ++i)
            take(m_lstEnds[i], m_lstShown);
    }

    // The positions in the next two lists point into this one, so its order must not change.
    QList<End> m_lstEnds;
    /// For each reference of the direction, the position of its end.
    QList<qsizetype> m_lstForward;
    QList<qsizetype> m_lstInverse;
    // One group for each far end, and so at most one new box.
    QList<ReferenceGroup> m_lstShown;
    QList<ReferenceGroup> m_lstWaiting;
};

/// Degrees from straight below for so many new boxes: evenly all around, or where most room is
/// between those that are there.
QList<int> freeAngles(QList<int> taken, qsizetype count)
{
    QList<int> angles;
    // The first box goes straight below and counts as taken for the others.
    if (taken.isEmpty() && count > 0) {
        taken = angles = { 0 };
        --count;
    }
    if (count == 0)
        return angles;
    std::ranges::sort(taken);
    // The first angle again, one turn later, closes the circle: a single box at 0 leaves one gap
    // from 0 to 360.
    taken.append(taken.constFirst() + 360);
    QList<int> boxes(taken.size() - 1);
    const auto space = [&](qsizetype gap) {
        return double(taken.at(gap + 1) - taken.at(gap)) / (boxes.at(gap) + 1);
    };
    // Each box goes to the gap that would still leave the most space. With boxes at 0 and 90 and
    // three to place, the gap of 270 gets two, which brings its space down to 90. The tie then
    // goes to the first gap, and the angles are 45, 180 and 270.
    for (; count > 0; --count) {
        qsizetype widest = 0;
        for (qsizetype gap = 1; gap < boxes.size(); ++gap) {
            if (space(gap) > space(widest))
                widest = gap;
        }
        ++boxes[widest];
    }
    for (qsizetype gap = 0; gap < boxes.size(); ++gap) {
        for (int i = 1; i <= boxes.at(gap); ++i)
            angles.append(taken.at(gap) + int(i * space(gap)));
    }
    return angles;
}

// Gives one angle for each group whose far end has no box yet. Boxes that are there but not yet
// linked to the centre count as taken too.
QList<int> anglesOfNewBoxes(const NodeGraph &graph, const GraphicsNode *centre,
                            const QList<ReferenceGroup> &groups)
{
    QList<GraphicsNode *> present = centre->referencedNodes();
    qsizetype count = 0;
    for (const ReferenceGroup &group : groups) {
        GraphicsNode *item = graph.node(farEnd(centre->node(), group.first()));
        if (!item)
            ++count;
        else if (!present.contains(item))
            present.append(item);
    }
    QList<int> taken;
    for (const GraphicsNode *item : std::as_const(present)) {
        const QPointF place = item->pos() - centre->pos();
        // The inverse of the direction in insertNodesToScene(). As y grows downwards, a box
        // straight below is at 0 and one straight to the left at 90.
        taken.append(qRound(qRadiansToDegrees(std::atan2(-place.x(), place.y()))));
    }
    return freeAngles(taken, count);
}

/// Depth first; a node that is reached again is not walked again.
QList<UaReference *> referencesBelow(const ZuVideNode *source, const UaNodeId &referenceType)
{
    QList<UaReference *> found;
    QList<UaReference *> open;
    QSet<const ZuVideNode *> walked;
    const auto walk = [&](const ZuVideNode *node) {
        if (!node || walked.contains(node))
            return;
        walked.insert(node);
        const QList<QPointer<UaReference>> references = node->outgoingReferences();
        // Pushed in reverse, so that takeLast() returns them in the order of the node.
        std::copy_if(references.rbegin(), references.rend(), std::back_inserter(open),
                     [&](const UaReference *one) { return one->referenceType() == referenceType; });
    };
    walk(source);
    while (!open.isEmpty()) {
        // The reference is kept even if its target was walked before, so circles get their closing
        // line: A to B and B to A yields both and ends.
        found.append(open.takeLast());
        walk(found.constLast()->target());
    }
    return found;
}

} // namespace

void Neighbourhood::insertAllReferencedNodes(NodeGraph &graph, GraphicsNode *centre,
                                             Directions directions)
{
    if (!centre->node())
        return;
    Choice choice(centre->node());
    choice.choose(directions, graph);
    choice.show(graph, centre);
}

void Neighbourhood::update(NodeGraph &graph, GraphicsNode *centre)
{
    graph.removeNodesWithSingleReference(centre);
    // The loop runs on a copy because it deletes the lines it goes through. The neighbours that
    // stay get new lines from show().
    for (GraphicsReference *line : QList(centre->references())) {
        GraphicsNode *other = line->otherItem(centre);
        const bool wasExpanded = other->isExpanded();
        graph.deleteLine(line);
        // Losing this line must not change whether the neighbour counts as expanded.
        other->setExpanded(wasExpanded);
    }
    centre->reload();
    Choice choice(centre->node());
    choice.choose({}, graph);
    // Neighbours that stayed in the picture have lost their lines, so they are taken even if
    // choose() passed them over.
    choice.chooseVisible(graph);
    choice.show(graph, centre);
}

void Neighbourhood::insertNodesToScene(NodeGraph &graph, GraphicsNode *centre,
                                       const QList<ReferenceGroup> &groups)
{
    QList<int> angles = anglesOfNewBoxes(graph, centre, groups);
    for (const ReferenceGroup &group : groups) {
        const UaNodeId id = farEnd(centre->node(), group.first());
        GraphicsNode *item = graph.node(id);
        if (!item) {
            // There is an angle for each missing box, as anglesOfNewBoxes() counted them from the
            // same groups.
            const int angle = angles.takeFirst();
            const QPointF direction(-GraphicsReference::sinus(angle),
                                    GraphicsReference::cosinus(angle));
            item = graph.addNode(id, centre->pos() + ringRadius * direction);
        }
        for (qsizetype i = 0; i < group.size(); ++i) {
            // Lines run from source to target whichever end is the centre. Three references to one
            // neighbour get the lanes 0, 1 and 2 of 3.
            const bool inverse = group.at(i)->source() != centre->node();
            graph.addLine(inverse ? item : centre, inverse ? centre : item, group.at(i),
                          { .index = i, .count = group.size(), .inverse = inverse });
        }
    }
    centre->setExpanded(true);
}

void Neighbourhood::browseRecursive(NodeGraph &graph, const ZuVideNode *source,
                                    const UaNodeId &referenceType)
{
    const QList<UaReference *> references = referencesBelow(source, referenceType);
    graph.clear();
    graph.addNode(source->nodeId(), {});
    for (const UaReference *reference : references) {
        if (!graph.node(reference->targetNodeId()))
            graph.addNode(reference->targetNodeId(), {});
    }
    // Not in whole degrees: siblings that start on one spot would never part.
    const qsizetype count = graph.nodes().size() - 1;
    // The source was added first and stays in the middle, hence k + 1. The ring widens with the
    // number of boxes: four stand 64 away, a quarter turn apart.
    for (qsizetype k = 0; k < count; ++k) {
        const qreal angle = 2 * std::numbers::pi * qreal(k) / qreal(count);
        const QPointF direction(-std::sin(angle), std::cos(angle));
        graph.nodes().at(k + 1)->setPos((ringRadius + qreal(count)) * direction);
    }
    // Both ends have a box: a reference starts at the source or at the target of one found
    // earlier.
    for (UaReference *reference : references) {
        graph.addLine(graph.node(reference->sourceNodeId()), graph.node(reference->targetNodeId()),
                      reference);
    }
}
