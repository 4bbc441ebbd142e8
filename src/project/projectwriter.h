#pragma once

#include <QString>
#include <QStringList>

class ProjectModel;
class QTextStream;

/// Writes project files.
class ProjectWriter
{
public:
    explicit ProjectWriter(const ProjectModel *project);

    /// Replaces the project's own file, or another one when a path is given. Returns what went
    /// wrong, else an empty text; the old file is whole then.
    [[nodiscard]] QString writeProject(const QString &path = {});

private:
    const ProjectModel *m_pProject;
};
