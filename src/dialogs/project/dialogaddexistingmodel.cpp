/*
 * Adds the models of a chosen file to the project. Both ways to a file, the file dialog and a
 * typed name, lead through takeFile(), which fills the form from a ModelImport. Any change of the
 * file fields calls sltForgetFile(), so that the form does not keep the URI, the variables' state
 * and the lowest index of a file that it no longer names.
 */
#include "dialogaddexistingmodel.h"

#include "core/namespaceglobals.h"
#include "core/usermessage.h"
#include "project/modelimport.h"
#include "project/projectmodel.h"
#include "widgets/filelocationfields.h"
#include "widgets/variableeditors.h"
#include "widgets/waitcursor.h"

#include <QFileDialog>
#include <QLineEdit>

DialogAddExistingModel::DialogAddExistingModel(ProjectModel *project, const QString &startFolder,
                                               QWidget *parent)
    : AbstractDialogModel(project, parent)
    , m_strStartFolder(startFolder)
{
    setWindowTitle(tr("Add Existing Model"));
    hideModelName();
    showModelsBelow();
    // The URI comes from the file and is not for the user to type.
    m_pUri->setEnabled(false);
    m_pFile->setLocation(startFolder);
    connect(m_pFile, &FileLocationFields::changed, this, &DialogAddExistingModel::sltForgetFile);
}

bool DialogAddExistingModel::checkDialog() const
{
    return m_pVariables->isComplete() && !m_pFile->name().isEmpty();
}

// The file is read again here, as its name may have been typed without the file dialog. takeFile()
// can make variables required that were not so before, which is why checkDialog() is asked once
// more before the import.
bool DialogAddExistingModel::apply()
{
    const WaitCursor cursor;
    ModelImport import(m_pProject, filename());
    if (import.modelUris().isEmpty()) {
        ModelImport::tellUnreadable(import.fileName());
        return false;
    }
    // The name may have been typed.
    return takeFile(import) && checkDialog()
        && import.import(namespaceIndex(), m_pVariables->values());
}

void DialogAddExistingModel::sltDialogButtonClicked()
{
    const QString path = QFileDialog::getOpenFileName(
        this, tr("Model File Name"),
        m_pFile->hasLocation() ? m_pFile->location() : m_strStartFolder,
        tr("Information Model (*.ua);;Information Model (*.xml)"));
    if (path.isEmpty())
        return;
    const WaitCursor cursor;
    const ModelImport import(m_pProject, QDir::cleanPath(path));
    if (import.modelUris().isEmpty()) {
        UserMessage::showWarning(
            tr("Invalid Input"),
            tr("Selected file is not a valid input for the Quorvane. Cannot import file."));
        return;
    }
    takeFile(import);
}

bool DialogAddExistingModel::takeFile(const ModelImport &import)
{
    if (!import.checkModels())
        return false;
    // Setting the path comes first: if it reports a change, sltForgetFile() clears the form before
    // the lines below fill it.
    m_pFile->setPath(import.fileName());
    m_pUri->setText(import.modelUris().constFirst());
    m_pVariables->setRequired(m_pUri->text() != NamespaceGlobals::OPC_UA);
    // Standard values of a file chosen earlier must not stay when this one is no standard model.
    m_pVariables->clearStandardValues();
    if (QMap<QString, QString> values; m_pProject->isStandardModel(import.fileName(), values))
        m_pVariables->setStandardValues(values);
    setMinimumNamespace(import.lowestIndex());
    sltModified();
    return true;
}

void DialogAddExistingModel::sltForgetFile()
{
    m_pUri->clear();
    m_pVariables->setRequired(true);
    m_pVariables->setEnabled(true);
    // Index 0 belongs to the OPC UA namespace itself, so 1 is the lowest for an unknown file.
    setMinimumNamespace(1);
}

#include "moc_dialogaddexistingmodel.cpp"
