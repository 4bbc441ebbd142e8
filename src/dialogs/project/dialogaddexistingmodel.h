#pragma once

#include "dialogs/project/abstractdialogmodel.h"

class ModelImport;

/// Loads a model file or a NodeSet file, and adds its models to the project.
class DialogAddExistingModel final : public AbstractDialogModel
{
    Q_OBJECT

public:
    DialogAddExistingModel(ProjectModel *project, const QString &startFolder,
                           QWidget *parent = nullptr);

private:
    [[nodiscard]] bool checkDialog() const override;
    [[nodiscard]] bool apply() override;
    void sltDialogButtonClicked() override;

    /// Fills the form with what the file says. False, after telling the user, when it is refused.
    bool takeFile(const ModelImport &import);
    void sltForgetFile();

    QString m_strStartFolder;
};
