#pragma once

#include "dialogs/project/abstractdialogmodel.h"

/// Adds an empty model to the project. It counts as modified: saving it is up to the caller.
class DialogAddModel final : public AbstractDialogModel
{
    Q_OBJECT

public:
    explicit DialogAddModel(ProjectModel *project, QWidget *parent = nullptr);

private:
    [[nodiscard]] bool checkDialog() const override;
    [[nodiscard]] bool apply() override;
    void proposeUri(const QString &modelName);

    bool m_bUriEdited = false;
};
