#pragma once

#include "core/uanodeid.h"

#include <QObject>

class ProjectLifeCycle;
class ProjectModelNodeModel;
class TreeViewProject;

/// Takes the model that is selected in the project tree out of the project, or reads it from
/// another file.
class ModelListCommands : public QObject
{
    Q_OBJECT

public:
    ModelListCommands(const TreeViewProject *tree, const ProjectLifeCycle *lifeCycle,
                      QWidget *window);

    /// Its file stays.
    void sltRemoveModel();
    /// For a file that another program has changed.
    void sltExternalUpdate();

signals:
    void projectModified();

private:
    [[nodiscard]] QString externalModelFilename(const ProjectModelNodeModel *model) const;
    void finish(const QList<UaNodeId> &changedNodes);

    const TreeViewProject *m_pTree;
    const ProjectLifeCycle *m_pLifeCycle;
    QWidget *m_pWindow;
};
