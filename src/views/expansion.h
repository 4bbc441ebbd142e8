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
    /// Takes one of so many steps that bring the centre to the origin, and the origin to the middle
    /// of the view.
    void slide(int stepsLeft);
    void fade(bool isLastStep);

    Neighbourhood::Directions m_directions;
    int m_iSlideStep = 0;
    int m_iFadeStep = 0;
};
