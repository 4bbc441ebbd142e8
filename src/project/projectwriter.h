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

    /// What the project says, as it stands in the project's file below the head.
    [[nodiscard]] QString text();
    /// Puts such a text into the file. Returns what went wrong, else an empty text; then the old
    /// file is whole.
    [[nodiscard]] static QString writeProject(const QString &fileName, const QString &text);

private:
    // Each appends one block or none.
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
