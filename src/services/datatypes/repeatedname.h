#pragma once

#include <QHash>
#include <QStringList>

/// The first name that occurs twice, and more often than before; empty when there is none.
[[nodiscard]] inline QString repeatedName(const QStringList &names, const QStringList &before)
{
    QHash<QString, int> formerCounts;
    for (const QString &name : before)
        ++formerCounts[name];
    QHash<QString, int> counts;
    for (const QString &name : names) {
        if (++counts[name] > qMax(formerCounts.value(name), 1))
            return name;
    }
    return {};
}
