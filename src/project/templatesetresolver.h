#pragma once

#include <QCoreApplication>
#include <QMap>
#include <QString>

#include <memory>

class ProjectModel;
class TemplateSetProject;

/// Finds the template set of a project that is being opened, and applies it.
///
/// The versions of a set may lie side by side, in folders named t1, t2 and so on.
class TemplateSetResolver
{
    Q_DECLARE_TR_FUNCTIONS(TemplateSetResolver)

public:
    /// The values are those that the project file has for its project variables, by name.
    TemplateSetResolver(ProjectModel *project, const QMap<QString, QString> &variables);

    /// Takes another version of the set, or asks the user, when there is no usable set at the path.
    /// False when the project can't be opened with any; the user knows why.
    [[nodiscard]] bool readTemplateSet(const QString &path);

private:
    using Set = std::unique_ptr<TemplateSetProject>;

    [[nodiscard]] Set findNewerTemplateSetProject(const TemplateSetProject *current,
                                                  const QString &path) const;
    [[nodiscard]] Set findNewTemplateSetProject(const QString &path);
    [[nodiscard]] Set chooseTemplateSet(const QString &path);
    [[nodiscard]] bool wantsNewerVersion(const TemplateSetProject &current,
                                         const TemplateSetProject &newer);
    void setTemplateSetContent(const TemplateSetProject &set);

    ProjectModel *m_pProject;
    QMap<QString, QString> m_mapVariables;
};
