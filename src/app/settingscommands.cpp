/*
 * Runs the dialogs for preferences and project data and announces what they changed. Each command
 * stops before its dialog opens if checkExtensionsDocument() refuses, except the choice of node
 * numbers, which does not ask. After an accepted dialog, settingsChanged() tells of preferences
 * and projectModified() of a project with unsaved changes.
 */
#include "settingscommands.h"

#include "app/nodedocuments.h"
#include "core/quorvanesettings.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogadddocumentation.h"
#include "dialogs/project/dialogeditsettings.h"
#include "dialogs/project/dialognodeaccessinfonames.h"
#include "dialogs/project/dialogsetnodeids.h"
#include "documentation/importer.h"
#include "project/projectmodel.h"
#include "widgets/waitcursor.h"

using namespace Qt::StringLiterals;

SettingsCommands::SettingsCommands(NodeDocuments *documents, QWidget *window)
    : QObject(window)
    , m_pDocuments(documents)
    , m_pWindow(window)
{}

void SettingsCommands::sltEditSettings()
{
    // The order matters: the document is checked first, and the dialog is not even made when that
    // fails.
    if (!m_pDocuments->checkExtensionsDocument()
        || DialogEditSettings(m_pWindow).exec() != QDialog::Accepted)
        return;
    emit settingsChanged();
    reportProjectChanges();
    SettingsStore settings;
    // The settings are already in effect by now, so a failure to write them only costs the next
    // session.
    settings.sync(); // tells whether the file could be written
    if (settings.status() == QSettings::NoError)
        Trace::writeLine(u"Settings saved."_s, Trace::Info);
    else
        Trace::writeLine(
            tr("The settings could not be saved in %1. They get lost when Quorvane closes.")
                .arg(settings.fileName()),
            Trace::Error);
}

void SettingsCommands::sltEditNodeAccessInfoGroups()
{
    if (!m_pDocuments->checkExtensionsDocument()
        || DialogNodeAccessInfoNames(m_pWindow).exec() != QDialog::Accepted)
        return;
    emit settingsChanged();
    reportProjectChanges();
    Trace::writeLine(u"Names for NodeAccessInfo modified"_s, Trace::Info);
}

void SettingsCommands::sltSelectNodeIdNumbers()
{
    if (DialogSetNodeIds(ProjectModel::current(), m_pWindow).exec() == QDialog::Accepted)
        reportProjectChanges();
}

void SettingsCommands::sltImportDocumentation()
{
    DialogAddDocumentation dialog(m_pWindow);
    if (!m_pDocuments->checkExtensionsDocument() || dialog.exec() != QDialog::Accepted)
        return;
    const WaitCursor cursor;
    if (!NodeDocumentation::Importer().import(dialog.filename(), dialog.mappings())) {
        UserMessage::showWarning(
            tr("Import failed"),
            tr("The documentation %1 could not be imported. The Output pane says why.")
                .arg(dialog.filename()));
        // Nothing has been added to the project yet, so a failed import leaves its list of
        // documentation as it was.
        return;
    }
    m_pDocuments->reloadDocuments();
    ProjectModel *project = ProjectModel::current();
    project->addDocumentation(dialog.filename(), dialog.mappings());
    // A successful save leaves nothing to report; after a failed one the project still has the new
    // entry unsaved.
    if (!project->save())
        emit projectModified();
}

void SettingsCommands::reportProjectChanges()
{
    // Preferences can be edited without a project, hence the test for null.
    if (const ProjectModel *project = ProjectModel::current(); project && project->isModified())
        emit projectModified();
}

#include "moc_settingscommands.cpp"
