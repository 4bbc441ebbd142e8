#pragma once

#include "app/copywriter.h"
#include "app/recoveryfolder.h"

#include <QObject>
#include <QSet>
#include <QTimer>

#include <memory>
#include <vector>

class ProjectModelNodeModel;

/// Keeps copies of changed models where a crash does not reach them, and offers them at the next
/// start.
///
/// Each running window has a folder of its own. A window installs this as event filter on itself,
/// for copies that wait to be written when a dialog opens.
class CrashRecovery : public QObject
{
    Q_OBJECT

public:
    /// Keeps nothing in batch runs.
    explicit CrashRecovery(QObject *parent = nullptr);
    ~CrashRecovery() override;

    /// Where the generated files of the open project wait until all are complete, and then those
    /// that were held back. Empty when there is no safe place.
    [[nodiscard]] QString generatedFolder();

    /// Asks about the models that earlier runs could not save, and brings them back if the user
    /// wants them. They stay for the next start when the user does not answer. Returns the project
    /// to open then, else an empty text.
    [[nodiscard]] QString restoreModel();

    // --- While a project is open ---

    /// From now on each change leads to autoSave(), and a copy goes as soon as its model no longer
    /// counts as modified. Restored models are saved.
    void projectOpened(const QString &projectFile);
    /// The project has another file now.
    void setProject(const QString &projectFile);
    /// Copies the models that have changed since their last copy. Large ones are copied while the
    /// user goes on, and the largest first wait a little, for further changes.
    void autoSave();
    /// The user has saved or discarded every change.
    void clear();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override;

private:
    struct Copy
    {
        QString namespaceUri;
        RecoveryFolder::Copy file;
    };

    [[nodiscard]] QList<RecoveryFolder>
    leftFolders(std::vector<std::unique_ptr<WindowLock>> &locks) const;
    static void tellUnrestored(const QStringList &places);
    void saveRestoredModels();
    void sltModificationStateChanged(quint16 index);
    [[nodiscard]] static const ProjectModelNodeModel *findModel(const QString &namespaceUri);
    void copyNextModel();
    void sltCopyWritten(const QString &fileName);
    void sltCopyFailed();
    void sltCopyInterrupted();
    void takeFolder();
    void replaceFolder();
    bool keepFolder();
    void writeCopy(const ProjectModelNodeModel *model, const QString &writtenFile = {});
    [[nodiscard]] QString freeName(const QString &source) const;
    [[nodiscard]] QList<RecoveryFolder::Copy> copiedFiles() const;
    void writeList();

    QString m_strFolder; ///< with a slash at the end
    std::unique_ptr<WindowLock> m_pLock;
    QString m_strProject;
    QStringList m_lstRestoredFiles; ///< until their project is open
    QList<Copy> m_lstCopies;
    bool m_bListed = false; ///< that they are there
    QSet<QString> m_setWaitingUris;
    QTimer m_timer; ///< for those
    QTimer m_changeTimer;
    CopyWriter m_writer;
    QString m_strCopiedUri; ///< of the model that it writes
    int m_iInterruptions = 0; ///< since the last copy
};
