#pragma once

#include <QDateTime>
#include <QString>

#include <memory>

class TemplateSetProject;

/// Keeps the template set that was asked for last, until its file changes.
class TemplateSetCache
{
public:
    TemplateSetCache();
    ~TemplateSetCache();
    Q_DISABLE_COPY_MOVE(TemplateSetCache)

    /// Null when the file can't be read. Not owned, and valid until the next call.
    [[nodiscard]] const TemplateSetProject *read(const QString &path);

private:
    QString m_strPath;
    QDateTime m_time;
    qint64 m_iSize = -1;
    std::unique_ptr<TemplateSetProject> m_pSet;
};
