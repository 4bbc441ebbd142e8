#include "springlayout.h"

#include "views/animation.h"
#include "views/graphicsnode.h"
#include "views/modelscene.h"
#include "views/neighbourhood.h"
#include "views/nodegraph.h"

#include <cmath>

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
    if (!isRunning() && m_graph.nodes().size() <= mostBoxes)
        m_timer.start(period);
}

void SpringLayout::stop()
{
    m_timer.stop();
    m_iTicks = 0;
    m_mapGrabberOffsets.clear();
    m_graph.scene()->update(); // lines at rest have labels
}

void SpringLayout::scaleDistance(double factor)
{
    constexpr double range = 2.1;
    if (factor > 1 ? m_dDistance >= startDistance * range : m_dDistance < startDistance / range)
        return;
    m_dDistance *= factor;
    m_dRepulsion *= factor * factor;
}

QSizeF SpringLayout::squeeze() const
{
    constexpr QSizeF usualBox(170, 40);
    constexpr double growthPerNeighbour = 17;
    const qsizetype neighbours = std::min(m_graph.nodes().size() - 1, Neighbourhood::pageSize);
    const double ringDiameter = 2 * startDistance + growthPerNeighbour * double(neighbours);
    return ((m_room - usualBox) / ringDiameter).boundedTo({ 1, 1 }).expandedTo({ 0.62, 0.5 });
}

void SpringLayout::sltTick()
{
    if (m_graph.nodes().size() > mostBoxes) {
        stop();
        return;
    }
    QElapsedTimer work;
    work.start();
    ++m_iTicks;
    followMouseGrabber();
    readGraph();
    // The fuller the scene, the weaker the springs.
    const double stiffness = 0.95 / (0.5 * double(m_graph.scene()->items().size()));
    bool hasMoved = false;
    for (int left = iterationsOfTick(); left > 0; --left) {
        addSpringForces(stiffness);
        addRepulsion();
        hasMoved = moveBodies() || hasMoved;
        if (work.hasExpired(period))
            break;
    }
    placeBoxes();
    m_lastTick.start();
    if (!hasMoved)
        stop();
}

/// More and more, but fewer when the last tick is long ago.
int SpringLayout::iterationsOfTick() const
{
    const int iterations = m_iTicks / 3 + 2;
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
            if ((type != BaseNodeId::HasComponent && type != BaseNodeId::HasProperty)
                || m_mapGrabberOffsets.contains(child))
                continue;
            const QPointF offset = former.value(child, child->pos() - grabber->pos());
            m_mapGrabberOffsets.insert(child, offset);
            parents.append(child);
            if (!child->isMovedByUser())
                child->setPos(grabber->pos() + offset);
        }
    }
}

void SpringLayout::readGraph()
{
    m_bodies.clear();
    m_springs.clear();
    const QSizeF scale = squeeze();
    QHash<const GraphicsNode *, size_t> positions;
    for (const GraphicsNode *item : m_graph.nodes()) {
        positions.insert(item, m_bodies.size());
        m_bodies.push_back(
            { .x = item->x() / scale.width(),
              .y = item->y() / scale.height(),
              .isFixed = item->isMovedByUser() || m_mapGrabberOffsets.contains(item) });
    }
    for (const GraphicsNode *item : m_graph.nodes()) {
        for (const GraphicsNode *other : item->referencedNodes())
            m_springs.emplace_back(positions.value(item), positions.value(other));
    }
}

void SpringLayout::placeBoxes() const
{
    const QSizeF scale = squeeze();
    for (qsizetype i = 0; i < m_graph.nodes().size(); ++i) {
        m_graph.nodes().at(i)->setPos(m_bodies[i].x * scale.width(),
                                      m_bodies[i].y * scale.height());
    }
}

void SpringLayout::addSpringForces(double stiffness)
{
    for (const auto &[own, other] : m_springs) {
        Body &body = m_bodies[own];
        const double dx = m_bodies[other].x - body.x;
        const double dy = m_bodies[other].y - body.y;
        const double length = std::hypot(dx, dy);
        const double pull = length > 0 ? stiffness * (length - m_dDistance) / length : 0;
        body.forceX += pull * dx;
        body.forceY += pull * dy;
    }
}

void SpringLayout::addRepulsion()
{
    constexpr double nearest = 3;
    const Body *end = m_bodies.data() + m_bodies.size();
    for (Body *a = m_bodies.data(); a != end; ++a) {
        for (Body *b = a + 1; b != end; ++b) {
            const double dx = a->x - b->x;
            const double dy = a->y - b->y;
            const double square = dx * dx + dy * dy;
            if (square < nearest * nearest) {
                a->forceX += nearest;
                b->forceX += nearest;
                continue;
            }
            const double push = m_dRepulsion / (square * std::sqrt(square));
            a->forceX += push * dx;
            a->forceY += push * dy;
            b->forceX -= push * dx;
            b->forceY -= push * dy;
        }
    }
}

bool SpringLayout::moveBodies()
{
    // The first box at the origin holds the picture in place.
    const auto anchor = std::ranges::find_if(
        m_bodies, [](const Body &body) { return std::hypot(body.x, body.y) < 5; });
    if (anchor != m_bodies.end())
        anchor->forceX = anchor->forceY = 0;

    bool hasMoved = false;
    for (Body &body : m_bodies) {
        if (!body.isFixed && std::hypot(body.forceX, body.forceY) >= 0.2) {
            body.x += body.forceX;
            body.y += body.forceY;
            hasMoved = true;
        }
        body.forceX = body.forceY = 0;
    }
    return hasMoved;
}

#include "moc_springlayout.cpp"
