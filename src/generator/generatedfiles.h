#pragma once

#include <QHash>
#include <QSet>
#include <QString>
#include <QStringList>

#include <memory>
#include <vector>

class QTemporaryDir;

/// Asks the user whether a generated file replaces an older one that differs.
class OverwriteQuestion
{
public:
    enum Answer : int {
        Write = 0,
        WriteAll = 1, ///< but no implementation files
        WriteAllAndImplementation = 2,
        Keep = 3,
        KeepAll = 4
    };

    virtual ~OverwriteQuestion() = default;

    [[nodiscard]] virtual int answer(const QString &fileName, bool implementation) = 0;

    /// What the settings answer for all files; Keep when the user wants to be asked.
    [[nodiscard]] static Answer storedAnswer();
    static void storeAnswer(Answer answer);
};

struct GeneratedFile
{
    QString name;
    bool implementation = false; ///< completed by hand, so never lost unasked
    QString text = {};
    QSet<qsizetype> datedLines = {}; ///< counted from 0; they don't make a file new
};

/// The files of a run. They stay in a work folder until all are complete; only then the output
/// folder changes.
class GeneratedFiles
{
public:
    explicit GeneratedFiles(const QString &outputFolder);
    ~GeneratedFiles();
    Q_DISABLE_COPY_MOVE(GeneratedFiles)

    /// Without one, a folder of its own is made and removed at the end.
    void setWorkFolder(const QString &folder) { m_strWorkFolder = folder; }
    /// Without one, files are replaced except implementation files.
    void setQuestion(OverwriteQuestion *question) { m_pQuestion = question; }
    void setExcludedFiles(const QStringList &fileNames);

    /// The first run empties the work folder. False when there can be none.
    [[nodiscard]] bool prepareWorkFolder();
    /// Drops the files of a run that was not completed.
    void discard();
    /// Why no file can have this name; empty when one can.
    [[nodiscard]] QString nameError(const QString &name) const;
    /// What went wrong, else empty.
    [[nodiscard]] QString add(GeneratedFile file);
    /// Brings all files to the output folder, but for those that are held back: they stay in the
    /// work folder. False when one could not be written.
    [[nodiscard]] bool deliver();
    /// Whether a run held back a file that nobody completes by hand: it is older than the model.
    [[nodiscard]] bool isOutOfDate() const { return m_bIsOutOfDate; }

private:
    bool mayReplace(const GeneratedFile &file);
    void removeWorkFile(const QString &name) const;
    QString outputPath(const QString &name) const;
    QString workPath(const QString &name) const;

    QString m_strOutputFolder;
    QString m_strWorkFolder;
    std::unique_ptr<QTemporaryDir> m_pOwnWorkFolder;
    bool m_bIsPrepared = false;
    QSet<QString> m_setExcluded;
    std::vector<GeneratedFile> m_lstFiles;
    /// The texts of earlier runs by name: all models of one generation have to agree on them.
    QHash<QString, QString> m_mapDelivered;
    QSet<QString> m_setHeldBack; ///< by all runs
    bool m_bIsOutOfDate = false;
    OverwriteQuestion *m_pQuestion = nullptr;
    int m_iMode;
};
