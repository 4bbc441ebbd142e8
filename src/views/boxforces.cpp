/*
 * Arranges boxes joined by labelled lines, one step() at a time. Each step gathers forces from
 * pull() and repel(), moves the boxes by them and then, unless there are too many boxes, lets
 * makeRoom() correct positions directly to reduce overlaps. Forces work in distances divided by
 * the scale, corrections in plain picture units. Sizes named reach are measured from the centre,
 * so they are half a width or height. Boxes marked as flying while they move are left out of the
 * corrections between boxes, lines and parts.
 */
#include "boxforces.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

/// Above so many boxes nobody reads all labels, and making room for them would take too long.
constexpr size_t mostReadable = 100;

double lengthOf(const QPointF &delta)
{
    return std::hypot(delta.x(), delta.y());
}

void moveApart(BoxForces::Box &a, BoxForces::Box &b, const QPointF &delta)
{
    // The distance gained is shared by mobility: with mobilities 1 and 3 and a delta of 8, a goes
    // back 2 and b goes on 6. Two immovable boxes stay.
    const double mobility = a.mobility + b.mobility;
    if (mobility == 0)
        return;
    a.position -= a.mobility / mobility * delta;
    b.position += b.mobility / mobility * delta;
}

/// How far a line in that direction runs below the box.
double coveredLength(const BoxForces::Box &box, const QPointF &direction)
{
    constexpr double least = 0.001;
    // The nearer side counts: a reach of 40 by 10 and the direction (0.6, 0.8) give the smaller of
    // 66.7 and 12.5. The lower limit avoids a division by zero.
    return std::min(box.reach.width() / std::max(std::abs(direction.x()), least),
                    box.reach.height() / std::max(std::abs(direction.y()), least));
}

/// How deep the point lies in the box, from the side and from above or below. Empty outside.
QSizeF depthIn(const BoxForces::Box &box, const QPointF &point)
{
    constexpr double gap = 2;
    const QPointF delta = point - box.position;
    const QSizeF depth(box.reach.width() + gap - std::abs(delta.x()),
                       box.reach.height() + gap - std::abs(delta.y()));
    return depth.isEmpty() ? QSizeF(0, 0) : depth;
}

double reachOf(const BoxForces::Part &part, const QPointF &direction)
{
    // Half the part's extent when projected on the direction: 40 by 10 along (0.6, 0.8) gives 24 +
    // 8 = 32.
    return std::abs(direction.x()) * part.reach.width()
        + std::abs(direction.y()) * part.reach.height();
}

} // namespace

BoxForces::BoxForces(const Measures &measures)
    : m_measures(measures)
{}

size_t BoxForces::addBox(const Box &box)
{
    const size_t number = m_boxes.size();
    m_boxes.push_back(box);
    // The box is its own first part; keepClear() knows it by the zero offset.
    m_parts.push_back({ .box = number, .offset = {}, .reach = box.reach });
    return number;
}

bool BoxForces::step(int number)
{
    const std::vector<Box> former = m_boxes;
    m_forces.assign(m_boxes.size(), {});
    pull();
    repel();
    if (m_boxes.size() > mostReadable) {
        moveByForces(1);
    } else {
        // Where there is too little room, forces that never tire would push the boxes about
        // forever.
        constexpr int untiring = 60;
        constexpr int most = 400;
        // Full strength up to step 60, then falling: 0.5 at step 120.
        moveByForces(std::min(1.0, double(untiring) / number));
        makeRoom();
        if (number >= most)
            return false;
    }
    return !std::ranges::equal(m_boxes, former, [](const Box &box, const Box &before) {
        return lengthOf(box.position - before.position) < 0.2;
    });
}

void BoxForces::pull()
{
    // The fuller the picture, the weaker the lines.
    const double stiffness = 0.95 / (0.5 * double(m_boxes.size() + m_lines.size() + 1));
    for (const Line &line : m_lines) {
        const QPointF way = m_boxes[line.end].position - m_boxes[line.start].position;
        const QPointF delta(way.x() / m_measures.scale.width(),
                            way.y() / m_measures.scale.height());
        const double length = lengthOf(delta);
        if (length == 0)
            continue;
        // Lines longer than the wanted distance draw their ends together, shorter ones push them
        // apart; the force grows with the difference.
        const QPointF force = stiffness * (length - m_measures.distance) / length * delta;
        m_forces[line.start] += force;
        m_forces[line.end] -= force;
    }
}

void BoxForces::repel()
{
    constexpr double nearest = 3;
    for (size_t a = 0; a < m_boxes.size(); ++a) {
        for (size_t b = a + 1; b < m_boxes.size(); ++b) {
            const QPointF way = m_boxes[a].position - m_boxes[b].position;
            const QPointF delta(way.x() / m_measures.scale.width(),
                                way.y() / m_measures.scale.height());
            const double square = QPointF::dotProduct(delta, delta);
            if (square < nearest * nearest) {
                m_forces[a].rx() += nearest;
                m_forces[b].rx() += nearest;
                continue;
            }
            // Dividing by the cube of the distance and multiplying by delta makes the force fall
            // with its square: at twice the distance it is a quarter.
            const QPointF force = m_measures.repulsion / (square * std::sqrt(square)) * delta;
            m_forces[a] += force;
            m_forces[b] -= force;
        }
    }
}

void BoxForces::moveByForces(double strength)
{
    constexpr double farAway = 10;
    for (size_t i = 0; i < m_boxes.size(); ++i) {
        Box &box = m_boxes[i];
        if (box.mobility == 0)
            continue;
        const QPointF former = box.position;
        box.position += strength
            * QPointF(m_forces[i].x() * m_measures.scale.width(),
                      m_forces[i].y() * m_measures.scale.height());
        keepInRoom(box);
        // Measured after the clamping to the room, so only real movement counts. makeRoom() reads
        // the mark later in the same step.
        box.isFlying = lengthOf(box.position - former) > farAway;
    }
}

/// What one correction spoils, the next round mends.
void BoxForces::makeRoom()
{
    constexpr int rounds = 3;
    for (int round = 0; round < rounds; ++round) {
        for (const Line &line : m_lines) {
            if (m_boxes[line.start].isFlying || m_boxes[line.end].isFlying)
                continue;
            keepLabelFree(line);
            for (const Part &part : m_parts)
                keepClear(line, part);
        }
        for (size_t a = 0; a < m_parts.size(); ++a) {
            for (size_t b = a + 1; b < m_parts.size(); ++b)
                keepApart(m_parts[a], m_parts[b]);
        }
        // Last in the round, so the limits of the room win over the other corrections.
        for (Box &box : m_boxes)
            keepInRoom(box);
    }
}

/// The label stands on the middle of what is seen of the line. It must not run into the ends.
void BoxForces::keepLabelFree(const Line &line)
{
    constexpr double arrowHead = 16;
    constexpr double labelHeight = 14;
    Box &start = m_boxes[line.start];
    Box &end = m_boxes[line.end];
    const QPointF delta = end.position - start.position;
    const double length = lengthOf(delta);
    if (length < 1)
        return;
    const QPointF along = delta / length;
    // At right angles to the line and upwards on the screen, whichever way it runs: along (1, 0)
    // and (-1, 0) both give (0, -14).
    const QPointF up = std::copysign(labelHeight, along.x()) * QPointF(along.y(), -along.x());
    // With a length of 200, 40 covered at the start and 20 at the end, the middle is at 110.
    const QPointF middle = start.position
        + (coveredLength(start, along) + length - coveredLength(end, along)) / 2 * along;
    const QPointF reach = (line.labelLength / 2 + arrowHead) * along;

    for (const Box *box : { &start, &end }) {
        const QPointF corner = box == &start ? middle - reach : middle + reach;
        const QSizeF depth = depthIn(*box, corner).expandedTo(depthIn(*box, corner + up));
        if (depth.isEmpty())
            continue;
        // At the edge of the room only a steeper line leaves the boxes sooner.
        const Box &outer = end.staysInRoom ? end : start;
        const double outerEdge = std::abs(outer.position.x() - m_measures.middleOfRoom.x())
            + 2 * depth.width() + outer.reach.width();
        if (depth.width() < depth.height()
            && (!outer.staysInRoom || outerEdge < m_measures.room.width() / 2)) {
            // Twice the depth, because the middle moves only half as far from either box as the
            // boxes move apart.
            moveApart(start, end, { std::copysign(2 * depth.width(), delta.x()), 0 });
        } else {
            // A nearly level line has no clear slope, so the box on the right goes up and the left
            // one down, whichever end it is.
            const double direction = std::abs(delta.y()) < 1 ? -delta.x() : delta.y();
            moveApart(start, end, { 0, std::copysign(2 * depth.height(), direction) });
        }
    }
}

/// Moves the part off the line, and the line off the part.
void BoxForces::keepClear(const Line &line, const Part &part)
{
    constexpr double gap = 14; // a label has room in it
    constexpr double nearEnd = 0.1;
    Box &start = m_boxes[line.start];
    Box &end = m_boxes[line.end];
    Box &box = m_boxes[part.box];
    const bool isEnd = part.box == line.start || part.box == line.end;
    const QPointF delta = end.position - start.position;
    const double length = lengthOf(delta);
    // A line must run into its own end boxes, but other parts of those boxes are still kept clear
    // of it.
    if (length < 1 || box.isFlying || (isEnd && part.offset.isNull()))
        return;
    const QPointF along = delta / length;
    const QPointF normal(-along.y(), along.x());
    const QPointF place = box.position + part.offset - start.position;
    const double way = QPointF::dotProduct(place, along) / length;
    const double reach = reachOf(part, along) / length;
    const double aside = QPointF::dotProduct(place, normal);
    const double overlap = reachOf(part, normal) + gap - std::abs(aside);
    if (overlap <= 0 || way + reach < nearEnd || way - reach > 1 - nearEnd)
        return;

    // How far the part leaves the line when one of the boxes moves.
    const double lever = std::clamp(way, nearEnd, 1 - nearEnd);
    double byBox = 1;
    double byStart = lever - 1;
    double byEnd = -lever;
    // A part of an end box moves along with that end, so the box's share is added there and must
    // not be applied twice.
    if (isEnd)
        (part.box == line.start ? byStart : byEnd) += std::exchange(byBox, 0);
    const double mobility = byBox * byBox * box.mobility + byStart * byStart * start.mobility
        + byEnd * byEnd * end.mobility;
    if (mobility == 0)
        return;
    // An overlap of 12 a quarter of the way along, with all mobilities 1: the shares 1, -0.75 and
    // -0.25 give 1.625, the push is 7.38, and moves of 7.38, -5.54 and -1.85 together open 12.
    const QPointF push = std::copysign(overlap, aside) / mobility * normal;
    box.position += byBox * box.mobility * push;
    start.position += byStart * start.mobility * push;
    end.position += byEnd * end.mobility * push;
}

void BoxForces::keepApart(const Part &a, const Part &b)
{
    constexpr QSizeF gap(16, 14);
    Box &boxOfA = m_boxes[a.box];
    Box &boxOfB = m_boxes[b.box];
    const QPointF delta = boxOfB.position + b.offset - boxOfA.position - a.offset;
    const QSizeF reach = a.reach + b.reach + gap;
    const double overlapX = reach.width() - std::abs(delta.x());
    const double overlapY = reach.height() - std::abs(delta.y());
    if (a.box == b.box || boxOfA.isFlying || boxOfB.isFlying || overlapX <= 0 || overlapY <= 0)
        return;
    // The axis with the smaller overlap needs the shorter move: 30 across and 4 down are solved by
    // 4 down.
    moveApart(boxOfA, boxOfB,
              overlapY < overlapX ? QPointF(0, std::copysign(overlapY, delta.y()))
                                  : QPointF(std::copysign(overlapX, delta.x()), 0));
}

void BoxForces::keepInRoom(Box &box) const
{
    if (!box.staysInRoom || box.mobility == 0 || m_boxes.size() > mostReadable)
        return;
    // A room 400 wide and a reach of 40 leave 160 to either side. A box larger than the room gets
    // 0 and is centred, which also keeps the clamp limits in order.
    const QSizeF free = (m_measures.room / 2 - box.reach).expandedTo({ 0, 0 });
    const QPointF place = box.position - m_measures.middleOfRoom;
    box.position = m_measures.middleOfRoom
        + QPointF(std::clamp(place.x(), -free.width(), free.width()),
                  std::clamp(place.y(), -free.height(), free.height()));
}
