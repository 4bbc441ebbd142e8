#pragma once

#include "nodes/zuvidenode.h"

#include <QHash>

/// The copies and overrides that follow declarations. It only looks: links that the files lack are
/// found, not made.
class Followers
{
public:
    /// Finds what stands at the declaration's place in instances and subtypes and has no link to
    /// tell so. Returns it; nothing for a node outside types.
    QList<ZuVideNode *> findUnlinked(ZuVideNode *declaration);

    [[nodiscard]] QList<ZuVideNode *> directOf(const ZuVideNode *node) const;
    /// With theirs.
    [[nodiscard]] QList<ZuVideNode *> of(const ZuVideNode *node) const;

    struct Link
    {
        ZuVideNode *follower;
        ZuVideNode *declaration; ///< the nearest of its place
    };
    /// Those of all that was found, in the order in which they can be made.
    [[nodiscard]] const QList<Link> &missingLinks() const { return m_lstMissingLinks; }

private:
    /// The nodes whose children stand at the same places as those of the type or declaration.
    [[nodiscard]] QList<ZuVideNode *> inheritorsOf(ZuVideNode *holder);

    QList<Link> m_lstMissingLinks;
    QHash<const ZuVideNode *, QList<ZuVideNode *>> m_mapUnlinked; ///< by their declarations
};
