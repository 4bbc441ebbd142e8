#pragma once

#include "app/windowlock.h"

#include <QList>
#include <QString>

#include <memory>

/// The folder that one window left its unsaved work in.
class RecoveryFolder
{
public:
    /// A model with unsaved changes.
    struct Copy
    {
        QString name; ///< in the folder
        QString source; ///< the file that the project lists
        QByteArray sourceHash; ///< of what the window knew of that file: KnownFiles::knownHash()
    };

    explicit RecoveryFolder(const QString &path);

    /// The folder below which all windows of this user have theirs, with a slash at the end. No
    /// other user can reach into it. Empty when there is none.
    [[nodiscard]] static QString root();

    /// Null while another window has the folder.
    [[nodiscard]] std::unique_ptr<WindowLock> lock() const;
    /// Whether a window has the folder, or crashed while it had it.
    [[nodiscard]] bool wasLocked() const;

    /// Lets the copies and their list look new, as WindowLock::renew() does with its file. False
    /// when one of them is gone.
    [[nodiscard]] bool renew(const QList<Copy> &copies) const;
    /// Deletes copies that are no newer than their files.
    void dropSavedCopies() const;
    [[nodiscard]] bool hasCopies() const;
    /// Puts the copies in the place of their files. Those that cannot go there are set aside: each
    /// may be the only one of its model. Returns, for each model whose changes the project does not
    /// have now, where they are, and adds the files that have theirs again to the list.
    [[nodiscard]] QStringList restore(QStringList &restoredFiles) const;
    void clear() const;

    /// The project that was open.
    [[nodiscard]] QString project() const;
    /// Tells a later start what is here. Returns what went wrong, else an empty text.
    [[nodiscard]] QString writeList(const QString &project, const QList<Copy> &copies) const;

private:
    [[nodiscard]] QStringList copyNames() const;
    [[nodiscard]] QList<Copy> listedCopies() const;
    [[nodiscard]] QString restore(const Copy &copy) const;
    [[nodiscard]] QString setAside(const Copy &copy) const;

    QString m_strPath;
    QString m_strListFile;
    QString m_strLockFile;
};
