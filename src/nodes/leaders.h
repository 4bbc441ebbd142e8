#pragma once

#include <QList>
#include <QPointer>

class ZuVideNode;

/// The declarations and overridden nodes that the node follows, through any chain, the nearest
/// first. None for null. No node follows itself: a link that closes a circle is not set.
[[nodiscard]] QList<ZuVideNode *> leadersOf(const ZuVideNode *node);
/// Whether the node follows a declaration or overrides one, be that loaded or not.
[[nodiscard]] bool hasLeader(const ZuVideNode *node);
/// The one to which the node's own link leads, when that has another name: it may be a placeholder,
/// or was renamed in its file. Null when there is none.
[[nodiscard]] const ZuVideNode *leaderOfOtherName(const ZuVideNode *node);
/// The copies of the node, and what overrides it.
[[nodiscard]] QList<QPointer<ZuVideNode>> directFollowersOf(const ZuVideNode *node);
