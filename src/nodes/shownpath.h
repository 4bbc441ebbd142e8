#pragma once

class QString;
class ZuVideNode;

/// The display names from the topmost node down, as the tree shows them.
[[nodiscard]] QString shownPath(const ZuVideNode *node);
