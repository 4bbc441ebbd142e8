#pragma once

#include <QString>

#include <memory>

class ProjectModel;
class TemplateSetProject;

/// Makes projects from what a template set says.
class ProjectReaderTemplateSet
{
public:
    /// A project that exists only in memory, with the standard models of the set loaded. The file
    /// name is the one of the set.
    [[nodiscard]] std::unique_ptr<ProjectModel> createProject(const TemplateSetProject &set,
                                                              const QString &fileName) const;

    // The steps of createProject().
    static void readVariables(ProjectModel *project, const TemplateSetProject &set);
    static void readStandardModels(ProjectModel *project, const TemplateSetProject &set);
    static void setDescription(ProjectModel *project, const TemplateSetProject &set);
};
