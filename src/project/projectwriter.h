#pragma once

#include "project/projectpaths.h"

#include <QString>
#include <QStringList>

class ProjectModel;

/// Writes project files.
class ProjectWriter
{
public:
    explicit ProjectWriter(const ProjectModel *project)
        : m_pProject(project)
    {}

    /// Replaces the project's own file, or another one when a path is given. Returns what went
    /// wrong, else an empty text; then the old file is whole.
    [[nodiscard]] QString writeProject(const QString &path = {});

private:
    // Each appends one block or none.
    void writeComment();
    void writeTemplateSet();
    void writeModels();
    void writeVariables();
    void writeColors();
    void writeProjectVariables();
    void writeNamespaces();
    void writeDocumentations();
    void writeLockedModels();
    void writeUsersAndRoles();
    void writeNodeIds();

    void writeValue(const QString &key, const QString &value);
    /// The entries below each other; a key without entries is left out.
    void writeFiles(const QString &key, const QStringList &entries);

    const ProjectModel *m_pProject;
    ProjectPaths m_paths;
    QString m_strText;
};
