#pragma once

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

    /// The path as a project file names it: below one of the program's folders, or from the folder
    /// of the file.
    [[nodiscard]] QString filenameToWrite(const QString &path) const;

    const ProjectModel *m_pProject;
    QString m_strFolder;
    QString m_strText;
};
