#pragma once

#include "wizards/abstractwizardpage.h"

#include <memory>

class DialogWidgetDirectory;
class ProjectModelNodeModel;
class QLineEdit;
class VariableEditors;
class WizardProject;

/// Proposes the new project's own, still empty model. It starts anew each time that it is entered.
class WizardPageNewModel final : public AbstractWizardPage
{
    Q_OBJECT

public:
    explicit WizardPageNewModel(WizardProject *wizard);

    /// Whether the page describes a model that can be created.
    [[nodiscard]] bool newModel() const;
    /// The whole path.
    [[nodiscard]] QString modelFilename() const;
    [[nodiscard]] QString namespaceUri() const;
    /// Creates the model with its namespace, above all that are loaded. Null without a new model.
    [[nodiscard]] std::unique_ptr<ProjectModelNodeModel> modelNode() const;

    [[nodiscard]] bool isComplete() const override;

private:
    void enter() override;
    /// Whether the user left everything empty, and may do so.
    [[nodiscard]] bool isDeclined() const;
    void addModelRows(QGridLayout *grid);
    void addNoModelButton(QGridLayout *grid);
    void sltModelNameChanged(const QString &name);
    void sltShowRequired();
    void sltNoNewModel();

    const WizardProject *m_pWizard;
    QLineEdit *m_pModelName = nullptr;
    QLineEdit *m_pFilename = nullptr;
    DialogWidgetDirectory *m_pLocation = nullptr;
    QLineEdit *m_pUri = nullptr;
    VariableEditors *m_pVariables = nullptr;
    bool m_bFilenameEdited = false;
    bool m_bUriEdited = false;
};
