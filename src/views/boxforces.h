#pragma once

#include <QPointF>
#include <QSizeF>

#include <vector>

/// Brings boxes to rest: lines pull them to one distance, and all push each other away. Where there
/// are few they also make room, so that no box, label or marker hides another.
class BoxForces
{
public:
    struct Box
    {
        QPointF position;
        /// From the middle to the edges.
        QSizeF reach;
        /// Of two boxes in each other's way the one with more moves more, and one without stays.
        double mobility = 1;
        bool staysInRoom = false;
        /// The forces still carry it far. Until it has nearly arrived, it makes no room.
        bool isFlying = false;
    };
    struct Line
    {
        size_t start;
        size_t end;
        double labelLength;
    };
    /// What must not be hidden: a box itself, or a marker that moves with it.
    struct Part
    {
        size_t box;
        /// From the middle of the box.
        QPointF offset;
        QSizeF reach;
    };
    struct Measures
    {
        /// At which a line neither pulls nor pushes.
        double distance;
        double repulsion;
        /// Of the picture to what the forces alone would make of it.
        QSizeF scale;
        QSizeF room;
        QPointF middleOfRoom;
    };

    explicit BoxForces(const Measures &measures);

    /// Returns its number.
    size_t addBox(const Box &box);
    void addMarker(const Part &marker) { m_parts.push_back(marker); }
    void addLine(const Line &line) { m_lines.push_back(line); }
    [[nodiscard]] const std::vector<Box> &boxes() const { return m_boxes; }

    /// Moves the boxes a bit. The steps are counted from 1 since anything else has moved. False
    /// when the boxes rest, or when so many steps have not brought them to rest.
    bool step(int number);

private:
    void pull();
    void repel();
    void moveByForces(double strength);
    void makeRoom();
    void keepLabelFree(const Line &line);
    void keepClear(const Line &line, const Part &part);
    void keepApart(const Part &a, const Part &b);
    void keepInRoom(Box &box) const;

    Measures m_measures;
    std::vector<Box> m_boxes;
    std::vector<Line> m_lines;
    std::vector<Part> m_parts;
    std::vector<QPointF> m_forces;
};
