#pragma once

#include <QObject>

class ProjectModelNodeModel;
class TreeViewProject;

/// The commands for the model that is selected in the project tree.
class ModelCommands : public QObject
{
    Q_OBJECT

public:
    ModelCommands(const TreeViewProject *tree, QObject *parent);

    void sltSetGenerate();
    /// The project file says so after the next saving.
    void sltUnsetGenerate();
    void sltSaveXML();
    void sltExportNodeIds();
    void sltCheckConsistency();
    void sltLockModel();
    void sltUnlockModel();

signals:
    void projectModified();

private:
    void setGenerate(bool generate);
    static void tellFailure(const ProjectModelNodeModel *model);

    const TreeViewProject *m_pTree;
};
