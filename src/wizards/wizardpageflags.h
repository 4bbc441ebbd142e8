#pragma once

#include "wizards/abstractwizardpage.h"

#include <functional>

/// Asks for the variables that the chosen template set wants of the whole project. They start
/// anew each time that the page is entered.
class WizardPageFlags : public AbstractWizardPage
{
    Q_OBJECT

public:
    explicit WizardPageFlags(AbstractProjectWizard *wizard);

    /// None when the chosen set has none, whatever the page showed for another set.
    [[nodiscard]] QMap<TemplateSetVariable, QString> variables() const;

protected:
    [[nodiscard]] virtual QString initialValue(const TemplateSetVariable &variable) const;

private:
    void enter() override;
    void addText(QGridLayout *grid, const TemplateSetVariable &variable);
    void addSwitch(QGridLayout *grid, const TemplateSetVariable &variable);
    void addChoice(QGridLayout *grid, const TemplateSetVariable &variable);

    /// What gives the value of each input.
    QMap<TemplateSetVariable, std::function<QString()>> m_mapInputs;
};
