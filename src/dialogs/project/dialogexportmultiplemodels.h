#pragma once

#include <QDialog>

class FileLocationFields;
class ProjectModel;
class ProjectModelNodeModel;
class QCheckBox;

/// Writes several models of the project into one NodeSet file.
class DialogExportMultipleModels : public QDialog
{
    Q_OBJECT

public:
    explicit DialogExportMultipleModels(const ProjectModel *project, QWidget *parent = nullptr);

    /// An empty path only clears the name.
    void setFilename(const QString &path);

    void accept() override;

private:
    [[nodiscard]] QWidget *createModelBoxes(const QStringList &tickedUris);
    [[nodiscard]] QList<const ProjectModelNodeModel *> tickedModels() const;
    [[nodiscard]] bool isComplete() const;
    /// Both tell the user when they say no.
    [[nodiscard]] bool mayExportTo(const QString &path) const;
    [[nodiscard]] bool exportTo(const QString &path) const;
    void sltCheckDialog();
    void sltFilenameDialogClicked();

    const ProjectModel *m_pProject;
    QList<std::pair<const ProjectModelNodeModel *, QCheckBox *>> m_lstBoxes;
    FileLocationFields *m_pFile;
    QPushButton *m_pOk;
};
