#pragma once

#include "nodes/nodeattributes.h"

/// Gives the node those of the attributes that its class has, in an order in which none undoes
/// another. With a new DataType or ValueRank, a value that is not among them is carried over where
/// it keeps its meaning, else it stays where the attributes show one that fits.
void applyChanges(ZuVideNode *node, const NodeAttributes &attributes, AttributeMask changed);
