#pragma once

#include "dialogs/project/abstractdialogmodel.h"

class ProjectModelNodeModel;

/// Changes the file, the namespace URI and the template variables of a model.
class DialogRenameModel final : public AbstractDialogModel
{
    Q_OBJECT

public:
    DialogRenameModel(ProjectModel *project, ProjectModelNodeModel *model,
                      QWidget *parent = nullptr);

private:
    void load();
    [[nodiscard]] bool checkDialog() const override;
    [[nodiscard]] bool apply() override;

    /// Empty while the form names the model's own file.
    [[nodiscard]] QString newFile() const;
    [[nodiscard]] bool rename();
    [[nodiscard]] static bool canCreateCopy(const QString &path);

    ProjectModelNodeModel *m_pModel;
};
