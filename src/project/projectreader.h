#pragma once

#include "project/projectlines.h"
#include "project/projectmodel.h"
#include "project/projectpaths.h"

class ModelLoader;

/// Opens project files: loads the models that they list and finds their template set.
class ProjectReader
{
public:
    ProjectReader();
    ~ProjectReader();

    /// Null when the project can't be opened, or when the user gave up; the log says why. Models
    /// that were loaded by then stay loaded until the caller clears them.
    [[nodiscard]] std::unique_ptr<ProjectModel> readProjectFile(const QString &fileName);
    /// Whether that file asks to generate something that is none of its models.
    [[nodiscard]] bool hasUnknownGenerators() const { return m_bUnknownGenerators; }
    /// The documentation files of the project that are gone or wrong.
    [[nodiscard]] const QStringList &unreadDocumentations() const
    {
        return m_lstUnreadDocumentations;
    }

private:
    using Key = ProjectLines::Key;
    using Entry = ProjectLines::Entry;

    [[nodiscard]] bool hasOwnModels(const QString &projectFile) const;
    [[nodiscard]] bool fillProject();
    [[nodiscard]] bool loadModels();
    void readEntry(const Entry &entry);
    [[nodiscard]] bool readTemplateSet();
    void setStandardModels();

    void readGenerator(const QString &text);
    void readVariables(const QString &text);
    [[nodiscard]] bool isPartOfValue(const QString &piece) const;
    void readColor(const QString &text);
    void readProjectVariable(const QString &text);
    void readNodeId(const QString &text);
    void readDocumentation(const QString &text);
    void readLockedModel(const QString &text);
    /// The model that an entry is about; what stands behind the colon goes to the second argument.
    [[nodiscard]] ProjectModelNodeModel *takeModel(const QString &text, QString &rest) const;

    ProjectPaths m_paths;
    ProjectLines m_lines;
    std::unique_ptr<ProjectModel> m_pProject;
    std::unique_ptr<ModelLoader> m_pModels;
    QMap<QString, QString> m_mapProjectVariables;
    bool m_bUnknownGenerators = false;
    QStringList m_lstUnreadDocumentations;
};
