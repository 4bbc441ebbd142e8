#pragma once

#include "wizards/abstractwizardpage.h"

class DialogWidgetDirectory;
class WizardWidgetTemplateSet;

/// The page on which either wizard asks for the template set and the folder of the generated code.
class AbstractTemplateSetPage : public AbstractWizardPage
{
    Q_OBJECT

public:
    using AbstractWizardPage::AbstractWizardPage;

    // Both are empty until the page was shown.
    [[nodiscard]] QString templateSet() const;
    /// With a "/" at the end.
    [[nodiscard]] QString outputPath() const;

    [[nodiscard]] bool isComplete() const override;

protected:
    /// Keeps what the user chose before. Relative output paths start at the project's folder.
    void initLayout(const QString &templateSet, const QString &outputPath,
                    const QString &projectFolder);
    [[nodiscard]] bool hasProjectVariables() const;

private:
    WizardWidgetTemplateSet *m_pChooser = nullptr;
    DialogWidgetDirectory *m_pOutput = nullptr;
};
