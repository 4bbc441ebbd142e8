#pragma once

#include <QList>

class ZuVideNode;

/// The declarations and overridden nodes that the node follows, through any chain, the nearest
/// first. None for null. No node follows itself: a link that closes a circle is not set.
[[nodiscard]] QList<ZuVideNode *> leadersOf(const ZuVideNode *node);
