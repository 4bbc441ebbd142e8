#pragma once

#include <QStringList>

#include <memory>

class QLockFile;

/// The folder that one window left its unsaved work in.
class RecoveryFolder
{
public:
    explicit RecoveryFolder(const QString &path);

    /// The folder below which all windows of this user have theirs, with a slash at the end. No
    /// other user can reach into it. Empty when there is none.
    [[nodiscard]] static QString root();

    /// Null while another window has the folder.
    [[nodiscard]] std::unique_ptr<QLockFile> lock() const;

    /// Keeps copies that are older than the file they belong to out of the way.
    void setOldCopiesAside() const;
    [[nodiscard]] bool hasCopies() const;
    /// Puts the copies in the place of their files. Others are set aside: each may be the only one
    /// of its model.
    void restore() const;
    void clear() const;

    /// The project that was open.
    [[nodiscard]] QString project() const;
    void setProject(const QString &fileName) const;
    /// Each copy and the file that it belongs to.
    void setCopies(const QStringList &names, const QStringList &sources) const;

private:
    [[nodiscard]] QStringList copies() const;
    [[nodiscard]] QList<std::pair<QString, QString>> listedCopies() const;
    void setAside(const QString &name, const QString &source) const;

    QString m_strPath;
    QString m_strListFile;
};
