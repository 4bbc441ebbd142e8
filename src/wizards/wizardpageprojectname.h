#pragma once

#include "wizards/abstractwizardpage.h"

class DialogWidgetDirectory;
class QLineEdit;

/// Asks for the name and the file of a new project. Each follows the other until the user has
/// typed into it.
class WizardPageProjectName final : public AbstractWizardPage
{
    Q_OBJECT

public:
    WizardPageProjectName(const QString &location, AbstractProjectWizard *wizard);

    [[nodiscard]] QString projectName() const;
    /// The location, with a "/" at the end.
    [[nodiscard]] QString projectPath() const;
    /// The whole path.
    [[nodiscard]] QString projectFileame() const;

    [[nodiscard]] bool isComplete() const override;
    /// Asks before the file of another project is taken.
    bool validatePage() override;

private:
    void enter() override;
    void sltProjectNameEdited(const QString &text);
    void sltFilenameEdited(const QString &text);

    QLineEdit *m_pProjectName;
    DialogWidgetDirectory *m_pLocation;
    QLineEdit *m_pFilename;
    bool m_bProjectNameEdited = false;
    bool m_bFilenameEdited = false;
};
