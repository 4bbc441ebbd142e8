#pragma once

#include "core/uanodeid.h"

#include <QObject>

#include <functional>

class NodeDocuments;
class ProjectLifeCycle;
class ProjectModelNodeModel;
class TreeViewProject;
class ZuVideNode;

/// Adds models to the open project, and removes, renumbers or reads anew the one that is selected
/// in the project tree.
class ModelListCommands : public QObject
{
    Q_OBJECT

public:
    ModelListCommands(TreeViewProject *tree, ProjectLifeCycle *lifeCycle, NodeDocuments *documents,
                      QWidget *window);

    void sltAddStandardModel();
    void sltAddExistingModel();
    void sltAddNewModel();
    /// Its file stays.
    void sltRemoveModel();
    void sltCompress();
    /// For a file that another program has changed.
    void sltExternalUpdate();

signals:
    void projectModified();
    /// A file's nodes came, anywhere in the address space: trees are built anew.
    void modelAdded();
    /// They got or lost neighbours with a model that went or was read anew.
    void nodesChanged(const QList<UaNodeId> &nodeIds);
    /// After a model was read anew: the node that now has the NodeId of the selected one.
    void selectedNodeReplaced(ZuVideNode *node);

private:
    /// The frame of every command that asks the user how the models shall change.
    void updateModelsInProject(const std::function<void()> &change);
    void addExistingModel(const QString &startFolder, const QString &description);
    void afterAddExistingModel();
    void selectModelForNewNodes();
    void addNewModel();
    void removeModel(ProjectModelNodeModel *model);
    void compress(quint16 index);
    void reload(quint16 index, const QString &fileName, const QList<quint16> &dependent);
    [[nodiscard]] QString externalModelFilename(const ProjectModelNodeModel *model) const;

    TreeViewProject *m_pTree;
    ProjectLifeCycle *m_pLifeCycle;
    NodeDocuments *m_pDocuments;
    QWidget *m_pWindow;
};
