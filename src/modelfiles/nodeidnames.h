#pragma once

#include <QHash>
#include <QString>

#include <optional>

class ZuVideNode;

/// Gives nodes the names that they have in lists of NodeIds: unlike symbolic names, these tell
/// where a node stands. Keep one object for a whole list; it remembers the names of parents.
class NodeIdNames
{
public:
    /// None, with a line in the log, from the first node on that stands too deep for a name.
    [[nodiscard]] std::optional<QString> name(const ZuVideNode *node);

private:
    QString fullName(const ZuVideNode *node);
    QString modelPrefix(const ZuVideNode *node, int depth);
    /// What the names of all parts of the parent begin with.
    QString partPrefix(const ZuVideNode *parent, int depth);
    QString addressPrefix(const ZuVideNode *node, int depth);

    QHash<const ZuVideNode *, QString> m_mapPartPrefixes;
    QHash<const ZuVideNode *, QString> m_mapAddressPrefixes;
    bool m_bTooDeep = false;
};
