#pragma once

#include <QObject>

class ProjectModelNodeModel;
class TreeViewProject;

/// Writes files for other programs: of the model that is selected in the project tree, or of
/// several.
class ExportCommands : public QObject
{
    Q_OBJECT

public:
    ExportCommands(const TreeViewProject *tree, QWidget *window);

    void sltSaveXML();
    void sltExportNodeIds();
    /// Writes Doxygen pages, and starts Doxygen when the settings say where that is.
    void sltExportHtml();
    void sltExportMultipleModels();

private:
    static void tellFailure(const ProjectModelNodeModel *model);

    const TreeViewProject *m_pTree;
    QWidget *m_pWindow;
};
