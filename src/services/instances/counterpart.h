#pragma once

class ZuVideNode;

/// The copies of a placeholder have names of their own, and so no name leads to what stands below
/// one. Where a node was copied with all its names, they do.
enum class BelowPlaceholders { Nothing, ByName };

/// What stands below the node where the declaration stands below its holder. A type has that from
/// its supertypes, too. Null when there is none.
[[nodiscard]] ZuVideNode *counterpart(ZuVideNode *node, const ZuVideNode *holder,
                                      const ZuVideNode *declaration, BelowPlaceholders below);
