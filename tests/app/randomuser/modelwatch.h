#pragma once

#include "forgottenmarks.h"
#include "lockedexport.h"
#include "sideeffects.h"
#include "tally.h"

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

    ModelWatch(MainWindow *window, Journal &journal, const QString &scratchFile);

    /// After a project was opened: its models are taken as they are.
    void forget();
    /// After each step. Looks closer when a model was marked as changed.
    void check();
    /// Nothing names a node that is gone, and locked models are what they were.
    void checkNow();

    /// Exports take too long for every step.
    [[nodiscard]] bool isExportDue() const;
    /// Checks the locked models. True when one that counts as saved no longer exports what it did
    /// then. It may only follow a lower model: opening the project again will tell.
    [[nodiscard]] bool checkExports();
    void noteSavedModels();

    [[nodiscard]] Exports exportWritableModels() const;
    void compareWith(const Exports &saved);

    [[nodiscard]] const Tally &tally() const { return m_tally; }

private:
    void followLocks();
    void checkMissingNodes();
    void checkLockedModels();
    [[nodiscard]] QString exported(const QString &uri) const;

    Journal &m_journal;
    QString m_strScratchFile;
    QStringList m_lstUris;
    QSet<QString> m_setMissingNodes;
    QStringList m_lstUsesOfHigherModels;
    QMap<QString, LockedExport> m_mapLocked;
    std::optional<quint32> m_revision;
    Exports m_mapSaved;
    int m_iLastExport = 0; ///< at that step
    Tally m_tally;
    SideEffects m_sideEffects;
    ForgottenMarks m_forgottenMarks;
};
