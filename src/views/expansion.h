#pragma once

#include "views/animation.h"
#include "views/neighbourhood.h"

/// Browsing on: the picture slides until the new centre is in the middle, what is far from it fades
/// out, and its neighbours appear.
class Expansion final : public Animation
{
public:
    explicit Expansion(NodeGraph &graph)
        : Animation(graph)
    {}

    /// A slide that is under way starts over; a fade goes on.
    void start(GraphicsNode *centre, Neighbourhood::Directions directions);

private:
    void step() override;
    void shiftPicture(const QPointF &delta);
    void fade(bool isLastStep);

    Neighbourhood::Directions m_directions;
    int m_iSlideStep = 0;
    int m_iFadeStep = 0;
};
