#pragma once

class ZuVideNode;

/// Whether the node can stand below the candidate: not when that is the node itself, a copy or an
/// override of it, or lies below one of these, with which it would go. Folders may organize each
/// other.
[[nodiscard]] bool canBeParentOf(const ZuVideNode *candidate, const ZuVideNode *node);

/// Whether the node belongs to a folder among the types, but to no type. Who chooses that folder as
/// the parent of a part can take it back.
[[nodiscard]] bool belongsToTypesFolder(ZuVideNode *node);
