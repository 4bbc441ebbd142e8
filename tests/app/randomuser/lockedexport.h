#pragma once

#include <QMap>
#include <QSet>
#include <QStringList>

/// The export of a locked model, without what may follow the models below it: their NodeIds and
/// indexes, and the names, values and lives of the copies of their declarations.
class LockedExport
{
public:
    LockedExport() = default;
    LockedExport(const QString &uri, const QString &nodeSet);

    /// Empty when a later export differs only in what may change.
    [[nodiscard]] QString changeIn(const QString &nodeSet) const;

private:
    /// The lines of each node, sorted, by its NodeId in the file.
    [[nodiscard]] QMap<QString, QStringList> fixedLines(const QString &nodeSet) const;

    QString m_strNodeSet;
    QSet<QString> m_setCopies;
};
