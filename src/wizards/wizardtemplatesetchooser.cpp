#include "wizardtemplatesetchooser.h"

#include "wizards/wizardtemplateset.h"

#include <QGuiApplication>

WizardTemplateSetChooser::WizardTemplateSetChooser(QWidget *window)
    : m_pWindow(window)
{
    setCurrent(this);
}

WizardTemplateSetChooser::~WizardTemplateSetChooser()
{
    if (current() == this)
        setCurrent(nullptr);
}

bool WizardTemplateSetChooser::chooseTemplateSet(ProjectModel *project,
                                                 const QMap<QString, QString> &variables)
{
    WizardTemplateSet wizard(project, variables, m_pWindow);
    // The project is being opened, under the wait cursor.
    QGuiApplication::setOverrideCursor(Qt::ArrowCursor);
    const bool isAccepted = wizard.exec() == QDialog::Accepted;
    QGuiApplication::restoreOverrideCursor();
    if (isAccepted)
        wizard.setVariables();
    return isAccepted;
}
