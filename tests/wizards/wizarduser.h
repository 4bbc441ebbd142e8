#pragma once

#include "support/user.h"
#include "wizards/wizardwidgetmodel.h"

#include <QLineEdit>
#include <QWizard>

/// What users do with the project wizards.
namespace User {

/// Into the field of the current page with that name, or into the line of a folder picker.
inline void enter(const QWizard *wizard, const char *name, const QString &text)
{
    QWidget *input = field(wizard->currentPage(), name);
    auto *line = input->findChild<QLineEdit *>();
    type(line ? line : input, text);
}

inline QAbstractButton *forwardButton(const QWizard *wizard)
{
    return wizard->button(wizard->nextId() < 0 ? QWizard::FinishButton : QWizard::NextButton);
}

inline bool canGoOn(const QWizard *wizard)
{
    return forwardButton(wizard)->isEnabled();
}

/// "Next" or "Finish".
inline void goOn(const QWizard *wizard)
{
    QVERIFY2(canGoOn(wizard), qPrintable(wizard->currentPage()->title()));
    click(forwardButton(wizard));
}

/// Fills in the first page of a new project and leaves it.
inline void nameProject(const QWizard *wizard, const QString &name, const QString &folder)
{
    enter(wizard, "projectName", name);
    enter(wizard, "location", folder);
    goOn(wizard);
}

inline QList<WizardWidgetModel *> modelRows(const QWizard *wizard)
{
    return wizard->currentPage()->findChildren<WizardWidgetModel *>();
}

/// The one whose file name has that part.
inline WizardWidgetModel *modelRow(const QWizard *wizard, const char *name)
{
    for (WizardWidgetModel *row : modelRows(wizard)) {
        if (row->displayName().contains(QLatin1StringView(name)))
            return row;
    }
    qFatal("There is no row for \"%s\".", name);
}

inline void tick(const WizardWidgetModel *row)
{
    click(field<QAbstractButton>(row, "chosen"));
}

} // namespace User
