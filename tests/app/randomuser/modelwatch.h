#pragma once

#include "lockedexport.h"

#include <QMap>
#include <QSet>

#include <optional>

class Journal;

/// Checks what must hold for the models of the open project, whatever the user did.
class ModelWatch
{
public:
    /// NodeSet files by namespace URI.
    using Exports = QMap<QString, QString>;

    ModelWatch(Journal &journal, const QString &scratchFile);

    /// After a project was opened: its models are taken as they are.
    void forget();
    /// After each step. Looks closer when a model was marked as changed.
    void check();
    /// Nothing names a node that is gone, and locked models are what they were.
    void checkNow();

    [[nodiscard]] Exports exportWritableModels() const;
    void compareWith(const Exports &saved) const;

private:
    void followLocks();
    void checkMissingNodes();
    void checkLockedModels();
    [[nodiscard]] QString exported(const QString &uri) const;

    Journal &m_journal;
    QString m_strScratchFile;
    QStringList m_lstUris;
    QSet<QString> m_setMissingNodes;
    QMap<QString, LockedExport> m_mapLocked;
    std::optional<quint32> m_revision;
    bool m_bLockedModelsWait = false;
    int m_iLockedModelsChecked = 0; ///< at that step
};
