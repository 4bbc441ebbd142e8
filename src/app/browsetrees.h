#pragma once

/// Drops all trees that browse dialogs keep from one opening to the next.
void clearBrowseTrees();
