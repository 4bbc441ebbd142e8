#pragma once

#include <QHash>
#include <QString>

class ZuVideNode;

/// Gives nodes the names that they have in lists of NodeIds: unlike symbolic names, these tell
/// where a node stands. Keep one object for a whole list; it remembers the names of parents.
class NodeIdNames
{
public:
    [[nodiscard]] QString name(const ZuVideNode *node);

private:
    QString modelPrefix(const ZuVideNode *node);
    QString addressPrefix(const ZuVideNode *node);

    QHash<const ZuVideNode *, QString> m_mapModelPrefixes;
    QHash<const ZuVideNode *, QString> m_mapAddressPrefixes;
};
