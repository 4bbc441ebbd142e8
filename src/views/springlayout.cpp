/*
 * Runs a timer that, tick by tick, copies the graph into a BoxForces, lets it iterate and writes
 * the positions back, until nothing moves. Boxes, lines and results are matched by their index in
 * the graph's list of nodes, so that list must stay the same within a tick. A box held by the
 * mouse carries its components and properties along, and these count as fixed for the forces. The
 * step count starts anew with each accepted start(), the tick count with stop().
 */
#include "springlayout.h"

#include "views/animation.h"
#include "views/boxforces.h"
#include "views/graphicsnode.h"
#include "views/modelscene.h"
#include "views/neighbourhood.h"
#include "views/nodegraph.h"

#include <cmath>
#include <map>

static constexpr double startDistance = 250;
static constexpr qsizetype mostBoxes = 2000;
static constexpr int period = Animation::period;

SpringLayout::SpringLayout(const NodeGraph &graph)
    : m_graph(graph)
    , m_dDistance(startDistance)
{
    connect(&m_timer, &QTimer::timeout, this, &SpringLayout::sltTick);
}

void SpringLayout::start()
{
    // Moves made by placeBoxes() are no outside change. If one of them led back here and were let
    // through, the step count would fall to 0 although only the layout has moved something.
    if (m_bPlacing)
        return;
    m_iSteps = 0;
    if (!isRunning() && m_graph.nodes().size() <= mostBoxes)
        m_timer.start(period);
}

void SpringLayout::hold()
{
    // Emptied first, so that followMouseGrabber() finds no former offsets and measures them from
    // where the boxes are now.
    m_mapGrabberOffsets.clear();
    followMouseGrabber();
}

void SpringLayout::stop()
{
    m_timer.stop();
    m_iTicks = 0;
    if (!m_graph.scene()->mouseGrabberItem()) // else it is still being dragged
        m_mapGrabberOffsets.clear();
    m_graph.scene()->update(); // lines at rest have labels
}

void SpringLayout::scaleDistance(double factor)
{
    constexpr double range = 2.1;
    // The bound is tested before the change, so the last step may pass it: with factor 1.2 the
    // distance goes from 250 to 518.4 in four calls, which is still below 525, and a fifth makes
    // it 622.08. After that it can only shrink.
    if (factor > 1 ? m_dDistance >= startDistance * range : m_dDistance < startDistance / range)
        return;
    m_dDistance *= factor;
    // Repulsion follows the square of the distance: a factor of 1.2 turns 200000 into 288000.
    m_dRepulsion *= factor * factor;
}

QSizeF SpringLayout::squeeze() const
{
    constexpr QSizeF usualBox(170, 40);
    constexpr double growthPerNeighbour = 17;
    const qsizetype neighbours = std::min(m_graph.nodes().size() - 1, Neighbourhood::pageSize);
    const double ringDiameter = 2 * startDistance + growthPerNeighbour * double(neighbours);
    // With 9 boxes the ring measures 2 * 250 + 17 * 8 = 636. A room of 647 x 358 leaves 477 x 318
    // beside a usual box, which gives factors of 0.75 and 0.5. Before fitInto() has been called
    // the room is negative, and the lower bounds apply.
    return ((m_room - usualBox) / ringDiameter).boundedTo({ 1, 1 }).expandedTo({ 0.62, 0.5 });
}

void SpringLayout::sltTick()
{
    // start() has checked this too, but boxes may have been added while the timer was running.
    if (m_graph.nodes().size() > mostBoxes) {
        stop();
        return;
    }
    QElapsedTimer work;
    work.start();
    ++m_iTicks;
    // Comes before readGraph(), so that the forces see the dragged group at its new place.
    followMouseGrabber();
    BoxForces forces = readGraph();
    bool hasMoved = false;
    for (int left = iterationsOfTick(); left > 0; --left) {
        hasMoved = forces.step(++m_iSteps);
        // The time is checked after an iteration, so even a slow tick gets one done.
        if (!hasMoved || work.hasExpired(period))
            break;
    }
    placeBoxes(forces);
    m_lastTick.start();
    if (!hasMoved)
        stop();
}

/// More and more, but fewer when the last tick is long ago.
int SpringLayout::iterationsOfTick() const
{
    const int iterations = m_iTicks / 3 + 2;
    // The clock is read from the third tick on, when an earlier tick has started it. At tick 30
    // there are 12 iterations; after a gap of four periods they become 12 / 4 + 1 = 4.
    const int elapsed = iterations > 2 ? int(m_lastTick.elapsed()) : 0;
    if (elapsed > 3 * period)
        return iterations / (elapsed / period) + 1;
    return elapsed > period && elapsed < 2 * period ? iterations * 3 / 4 : iterations;
}

void SpringLayout::followMouseGrabber()
{
    const auto former = std::exchange(m_mapGrabberOffsets, {});
    auto *grabber = qgraphicsitem_cast<GraphicsNode *>(m_graph.scene()->mouseGrabberItem());
    if (!grabber)
        return;
    m_mapGrabberOffsets.insert(grabber, {});
    for (QList<const GraphicsNode *> parents{ grabber }; !parents.isEmpty();) {
        for (const GraphicsReference *line : parents.takeLast()->references()) {
            GraphicsNode *child = line->endItem();
            const UaNodeId type = line->referenceType();
            // Lines that end at the grabbed box or at a box already met are skipped here, which
            // also ends the walk when references form a circle.
            if ((type != BaseNodeId::HasComponent && type != BaseNodeId::HasProperty)
                || m_mapGrabberOffsets.contains(child))
                continue;
            // A known offset is kept, so the group does not drift apart during the drag; a child
            // that is new to the group is measured now.
            const QPointF offset = former.value(child, child->pos() - grabber->pos());
            m_mapGrabberOffsets.insert(child, offset);
            parents.append(child);
            if (!child->isMovedByUser())
                child->setPos(grabber->pos() + offset);
        }
    }
}

BoxForces SpringLayout::readGraph() const
{
    constexpr QSizeF margins(24, 0); // for the shadow, on both sides
    constexpr double mostInRoom = 18;
    // With no expanded box the index is -1, for which value() returns null; the ring is then empty
    // and the room lies around the origin.
    const GraphicsNode *centre = m_graph.expandedNodes().value(m_graph.expandedNodes().size() - 1);
    const QList<GraphicsNode *> ring = centre ? centre->referencedNodes() : QList<GraphicsNode *>();
    // The room grows with the largest of the three: 72 neighbours give sqrt(72 / 18) = 2, so it
    // doubles in width and height.
    const double growth = std::max(
        { 1.0, m_dDistance / startDistance, std::sqrt(double(ring.size()) / mostInRoom) });
    BoxForces forces({ .distance = m_dDistance,
                       .repulsion = m_dRepulsion,
                       .scale = squeeze(),
                       .room = (m_room - margins) * growth,
                       .middleOfRoom = centre ? centre->pos() : QPointF() });

    // The first box at the origin holds the picture in place.
    const auto anchor = std::ranges::find_if(m_graph.nodes(), [](const GraphicsNode *item) {
        return std::hypot(item->x(), item->y()) < 5;
    });
    for (const GraphicsNode *item : m_graph.nodes()) {
        const bool isFixed = item->isMovedByUser() || m_mapGrabberOffsets.contains(item)
            || (anchor != m_graph.nodes().end() && *anchor == item);
        const bool isInRing = ring.contains(item);
        const double mobility = isInRing ? 0.25 : 1; // what is farther from the centre gives way
        const size_t box = forces.addBox({ .position = item->pos(),
                                           .reach = item->polygon().boundingRect().size() / 2,
                                           .mobility = isFixed ? 0 : mobility,
                                           .staysInRoom = isInRing });
        for (const QGraphicsItem *marker : item->childItems()) {
            forces.addMarker({ .box = box,
                               .offset = marker->pos(),
                               .reach = marker->boundingRect().size() / 2 });
        }
    }
    addLines(forces);
    return forces;
}

/// Lines side by side count as one.
void SpringLayout::addLines(BoxForces &forces) const
{
    QHash<const GraphicsNode *, size_t> boxes;
    // Numbered in the order of nodes(), the same in which readGraph() adds the boxes and
    // placeBoxes() reads them.
    for (const GraphicsNode *item : m_graph.nodes())
        boxes.insert(item, boxes.size());
    std::map<std::pair<size_t, size_t>, int> labels;
    for (const GraphicsNode *item : m_graph.nodes()) {
        for (const GraphicsReference *line : item->references()) {
            // The smaller index comes first, so lines in both directions share an entry, and
            // labels 60 and 90 wide count as 90. Meeting a line again from its other end changes
            // nothing.
            int &length = labels[std::minmax(
                { boxes.value(line->startItem()), boxes.value(line->endItem()) })];
            length = std::max(length, line->textWidth());
        }
    }
    for (const auto &[ends, length] : labels)
        forces.addLine({ .start = ends.first, .end = ends.second, .labelLength = double(length) });
}

void SpringLayout::placeBoxes(const BoxForces &forces)
{
    m_bPlacing = true;
    for (qsizetype i = 0; i < m_graph.nodes().size(); ++i)
        m_graph.nodes().at(i)->setPos(forces.boxes()[i].position);
    m_bPlacing = false;
}

#include "moc_springlayout.cpp"
