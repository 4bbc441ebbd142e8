#pragma once

#include "nodes/zuvidenode.h"

#include <QHash>
#include <QMap>

/// Counts what the steps achieve in the models above the base model, by comparing their nodes with
/// what they were. A step counts once for each kind of change.
class Tally
{
public:
    /// Takes the nodes as they are.
    void restart();
    void countChanges();

    /// Such as "new Enumeration" and "changed value".
    [[nodiscard]] const QMap<QString, int> &counts() const { return m_mapCounts; }
    [[nodiscard]] QString summary() const;

private:
    struct Facts
    {
        QPointer<ZuVideNode> node;
        QString kind;
        QMap<QString, QString> aspects;
        UaValue value;
    };

    [[nodiscard]] static QHash<const ZuVideNode *, Facts> gatherFacts();

    QHash<const ZuVideNode *, Facts> m_mapFacts;
    QMap<QString, int> m_mapCounts;
};
