#pragma once

#include "nodes/nodeattributes.h"

/// Gives the node those of the attributes that its class has, in an order in which none undoes
/// another. A value that is not among them is carried over to a new DataType or ValueRank.
void applyChanges(ZuVideNode *node, const NodeAttributes &attributes, AttributeMask changed);
