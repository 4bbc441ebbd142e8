#pragma once

#include <QMap>
#include <QString>

#include <memory>

class ProjectModel;
class TemplateSetProject;

/// Finds the template set of a project that is being opened, and applies it.
class TemplateSetResolver
{
public:
    /// The values are those that the project file has for its project variables, by name.
    TemplateSetResolver(ProjectModel *project, const QMap<QString, QString> &variables);

    /// Takes another version of the set, or asks the user, when there is no usable set at the path.
    /// False when the project can't be opened with any; the user knows why.
    [[nodiscard]] bool readTemplateSet(const QString &path);

private:
    ProjectModel *m_pProject;
    QMap<QString, QString> m_mapVariables;
};
