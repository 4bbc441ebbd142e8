#pragma once

#include "generator/templateprocessor.h"

class ProjectModel;
class ProjectModelNodeModel;

/// Generates the code of a project: the master template runs once for each model that is marked.
class CodeGenerationRun : public QObject
{
    Q_OBJECT

public:
    /// The project and the model have to outlive the run.
    CodeGenerationRun(const ProjectModel *project, DataModelInterface *model,
                      const QString &outputPath, QObject *parent = nullptr);

    /// For what the window adds: its work folder and the question about older files.
    [[nodiscard]] TemplateProcessor &processor() { return m_processor; }

    /// Which model is not loaded or lacks another, else empty.
    [[nodiscard]] static QString missingModels(const ProjectModel *project);
    /// What the project lacks for a run, such models too, else empty.
    [[nodiscard]] static QString obstacle(const ProjectModel *project);
    /// False when a model was not generated completely; the others are generated nevertheless.
    [[nodiscard]] bool run();

    /// Ends the generation of the current model.
    void sltCancel();
    /// Ends the whole run.
    void abort();

private:
    void insertVariables();
    void insertTemplateSetVariables();
    void insertModelVariables(const ProjectModelNodeModel *model);
    void tellMissingVariables(const ProjectModelNodeModel *model) const;
    [[nodiscard]] QString usingNamespaces(int namespaceIndex) const;
    bool exportXml(const ProjectModelNodeModel *model) const;

    const ProjectModel *m_pProject;
    QString m_strOutputPath;
    TemplateProcessor m_processor;
    bool m_bExportXml = false;
    bool m_bAborted = false;
};
