#pragma once

#include "nodes/nodeattributes.h"

/// Gives the node those of the attributes that its class has, in an order in which none undoes
/// another. With a new DataType or ValueRank, a value that is not among them is carried over where
/// it keeps its meaning, else it stays where the attributes show one that fits. Data types of the
/// same model whose structures a new value holds get the encoding nodes that they lack.
void applyChanges(ZuVideNode *node, const NodeAttributes &attributes, AttributeMask changed);
