#pragma once

#include <QCoreApplication>

/// A NodeSet file that an export is going to replace.
class EarlierExport
{
    Q_DECLARE_TR_FUNCTIONS(EarlierExport)

public:
    /// What the file has that an export of these models would not bring back, as a sentence. Empty
    /// for an earlier export of them that nobody has changed since.
    [[nodiscard]] static QString loss(const QString &fileName, const QStringList &modelUris);
};
