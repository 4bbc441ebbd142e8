#pragma once

#include "core/uanodeid.h"

#include <QObject>

class NodeDocuments;
class TreeViewProject;

/// The commands for the model that is selected in the project tree.
class ModelCommands : public QObject
{
    Q_OBJECT

public:
    ModelCommands(const TreeViewProject *tree, NodeDocuments *documents, QWidget *window);

    void sltSetGenerate();
    /// The project file says so after the next saving.
    void sltUnsetGenerate();
    void sltRenameProjectNode();
    void sltSetColor();
    void sltPublishModel();
    void sltModelExtensions();
    void sltCheckConsistency();
    void sltLockModel();
    void sltUnlockModel();

signals:
    void projectModified();
    /// It has another colour, file, URI or variables.
    void modelSettingsChanged();
    /// The node, or what stands below it.
    void nodeModified(const UaNodeId &nodeId);

private:
    void setGenerate(bool generate);
    void reportChange();
    void saveProject();

    const TreeViewProject *m_pTree;
    NodeDocuments *m_pDocuments;
    QWidget *m_pWindow;
};
