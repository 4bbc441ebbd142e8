#pragma once

#include "views/graphicsnode.h"

class NodeGraph;

/// Puts the neighbours of a box around it.
namespace Neighbourhood {

/// How many neighbours are shown at a time when there are more.
inline constexpr qsizetype pageSize = 8;

struct Directions
{
    bool inverse = true;
    bool forward = true;
};

/// Shows the neighbours in those directions, or the first page of them. The others wait behind the
/// marker of the box.
void insertAllReferencedNodes(NodeGraph &graph, GraphicsNode *centre, Directions directions = {});
/// After the node has changed: the same anew, and boxes that stay get their lines again.
void update(NodeGraph &graph, GraphicsNode *centre);
/// A line for each reference; far ends that have no box yet get one on a ring around the centre.
void insertNodesToScene(NodeGraph &graph, GraphicsNode *centre,
                        const QList<ReferenceGroup> &groups);
/// Replaces the picture by the node and all that references of the type reach from it.
void browseRecursive(NodeGraph &graph, const ZuVideNode *source, const UaNodeId &referenceType);

} // namespace Neighbourhood
