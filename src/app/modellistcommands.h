#pragma once

#include "core/uanodeid.h"

#include <QObject>

class CrashRecovery;
class ProjectLifeCycle;
class ProjectModelNodeModel;
class TreeViewProject;

/// Takes the model that is selected in the project tree out of the project, or reads it from
/// another file.
class ModelListCommands : public QObject
{
    Q_OBJECT

public:
    ModelListCommands(const TreeViewProject *tree, ProjectLifeCycle *lifeCycle,
                      CrashRecovery *recovery, QWidget *window);

    /// Its file stays.
    void sltRemoveModel();
    /// For a file that another program has changed.
    void sltExternalUpdate();

signals:
    void projectModified();

private:
    [[nodiscard]] bool mayReload(quint16 index, const QList<quint16> &dependent) const;
    [[nodiscard]] QString externalModelFilename(const ProjectModelNodeModel *model) const;
    void finish(const QList<UaNodeId> &changedNodes);

    const TreeViewProject *m_pTree;
    ProjectLifeCycle *m_pLifeCycle;
    CrashRecovery *m_pRecovery;
    QWidget *m_pWindow;
};
