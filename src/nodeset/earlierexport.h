#pragma once

#include <QCoreApplication>

/// A NodeSet file that an export of some models is going to replace.
class EarlierExport
{
    Q_DECLARE_TR_FUNCTIONS(EarlierExport)

public:
    /// Of each model the URI, and behind it those under which it was exported before.
    EarlierExport(const QString &fileName, const QList<QStringList> &modelUris);

    /// Whether another program wrote the file.
    [[nodiscard]] bool isForeign() const { return m_bForeign; }
    /// Others may write the same model otherwise.
    [[nodiscard]] bool isOfThisVersion() const { return m_bThisVersion; }
    /// What the file has that the export would not bring back, as a sentence. Empty for an earlier
    /// export of the models that nobody has changed since.
    [[nodiscard]] QString loss() const { return m_strLoss; }
    /// Asks when something would be lost. Another sentence may tell what else goes.
    [[nodiscard]] bool mayReplace(const QString &moreLoss = {}) const;

private:
    bool m_bForeign = false;
    bool m_bThisVersion = false;
    QString m_strLoss;
};
