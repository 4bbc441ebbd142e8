#pragma once

#include <QCoreApplication>
#include <QList>

class ProjectModelNodeModel;

/// Gives a model of the open project another file or namespace URI.
class ModelRenaming
{
    Q_DECLARE_TR_FUNCTIONS(ModelRenaming)

public:
    /// The URI is the model's own, or one that the namespace table lacks.
    ModelRenaming(ProjectModelNodeModel *model, const QString &uri);

    /// False, after telling the user, when a locked model would have to change with the URI.
    [[nodiscard]] bool check() const;
    /// Saves the model, and those whose files name its old URI; an old file stays. False, after
    /// telling the user, when the new one could not be written: the model is then as before.
    [[nodiscard]] bool apply(const QString &fileName) const;

private:
    void setUri(const QString &uri) const;

    ProjectModelNodeModel *m_pModel;
    QString m_strOldUri;
    QString m_strNewUri;
    QList<ProjectModelNodeModel *> m_lstUsers;
};
