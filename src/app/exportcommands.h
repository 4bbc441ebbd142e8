#pragma once

#include <QObject>

class NodeDocuments;
class ProjectModelNodeModel;
class TreeViewProject;

/// Writes files for other programs: of the model that is selected in the project tree, or of
/// several. Asks about the edits of the open document first.
class ExportCommands : public QObject
{
    Q_OBJECT

public:
    ExportCommands(const TreeViewProject *tree, NodeDocuments *documents, QWidget *window);

    void sltSaveXML();
    void sltExportNodeIds();
    /// Writes Doxygen pages, and starts Doxygen when the settings say where that is.
    void sltExportHtml();
    void sltExportMultipleModels();

private:
    /// Null when none is selected, or the open document keeps its edits.
    [[nodiscard]] const ProjectModelNodeModel *modelToExport() const;
    static void tellFailure(const ProjectModelNodeModel *model);

    const TreeViewProject *m_pTree;
    NodeDocuments *m_pDocuments;
    QWidget *m_pWindow;
};
