#pragma once

#include "views/animation.h"
#include "views/graphicsmorereferences.h"

/// Turns a page of neighbours: those that hang on the box alone slide aside and fade, and others
/// that have waited take their place.
class Paging final : public Animation
{
public:
    /// Its steps wait while the other animation runs.
    Paging(NodeGraph &graph, const Animation &expansion)
        : Animation(graph)
        , m_expansion(expansion)
    {}

    /// Brings in the neighbours that wait on that side. Nothing happens while a page is turning.
    void start(GraphicsNode *centre, GraphicsMoreReferences::MoreType side);

private:
    void step() override;
    void replacePage();

    const Animation &m_expansion;
    GraphicsMoreReferences::MoreType m_eSide = GraphicsMoreReferences::Next;
    int m_iStep = 0;
};
