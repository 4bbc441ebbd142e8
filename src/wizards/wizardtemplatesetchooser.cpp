/*
 * Registers itself as the current chooser for as long as it lives, and answers a request by
 * running the settings wizard on the project.
 */
#include "wizardtemplatesetchooser.h"

#include "widgets/arrowcursor.h"
#include "wizards/wizardtemplateset.h"

WizardTemplateSetChooser::WizardTemplateSetChooser(QWidget *window)
    : m_pWindow(window)
{
    setCurrent(this);
}

WizardTemplateSetChooser::~WizardTemplateSetChooser()
{
    // Another chooser may have taken over in the meantime; its registration must stay.
    if (current() == this)
        setCurrent(nullptr);
}

bool WizardTemplateSetChooser::chooseTemplateSet(ProjectModel *project,
                                                 const QMap<QString, QString> &variables)
{
    WizardTemplateSet wizard(project, variables, m_pWindow);
    const ArrowCursor cursor; // the project is being opened
    const bool isAccepted = wizard.exec() == QDialog::Accepted;
    // After "Cancel" the project is left as it was, and the caller gets false.
    if (isAccepted)
        wizard.setVariables();
    return isAccepted;
}
