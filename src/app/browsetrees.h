#pragma once

class ZuVideNode;

/// Brings the node up to date in all trees that browse dialogs keep.
void updateBrowseTrees(const ZuVideNode *node);
/// Drops all trees that browse dialogs keep from one opening to the next.
void clearBrowseTrees();
