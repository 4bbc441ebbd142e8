#include "dialogrenamemodel.h"

#include "core/quorvanesettings.h"
#include "core/usermessage.h"
#include "project/modelnames.h"
#include "project/modeloutput.h"
#include "project/modelrenaming.h"
#include "project/projectmodel.h"
#include "widgets/filelocationfields.h"
#include "widgets/variableeditors.h"
#include "widgets/waitcursor.h"

#include <QLineEdit>

using namespace Qt::StringLiterals;

static constexpr auto dontAskKey = "ModelSettings/FilenameDAA"_L1;

DialogRenameModel::DialogRenameModel(ProjectModel *project, ProjectModelNodeModel *model,
                                     QWidget *parent)
    : AbstractDialogModel(project, parent)
    , m_pModel(model)
{
    setWindowTitle(tr("Model Settings"));
    setDescription(tr("Change the model settings.\nIf a new filename is chosen, a copy of the "
                      "model is created\nand the new file is used in the project.\nIf a new "
                      "NamespaceUri or filename is chosen, the model file is saved.\nThe project "
                      "file is always saved when confirming with \"OK\""));
    hideNamespaceIndex();
    load();

    const bool isWritable = project->isWritableModel(model->namespaceUri());
    m_pModelName->setEnabled(isWritable);
    m_pFile->setEnabled(isWritable);
    m_pUri->setEnabled(isWritable);
    if (QMap<QString, QString> values; project->isStandardModel(model->fileName(), values))
        m_pVariables->setStandardValues(values);
    sltModified();
}

void DialogRenameModel::load()
{
    m_pFile->setPath(m_pModel->fileName());
    const QString name = m_pFile->name();
    m_pModelName->setText(name.endsWith(".xml"_L1) ? name.section(u'.', 0, -2)
                                                   : ModelNames::withoutSuffix(name));
    if (name.endsWith(".bsd"_L1) || name.endsWith(".h.xml"_L1)) { // these describe no namespace
        hideNamespaceUri();
        return;
    }
    m_pUri->setText(m_pModel->namespaceUri());
    m_pVariables->setValues(m_pModel->variables());
}

bool DialogRenameModel::checkDialog() const
{
    return m_pVariables->isComplete() && !m_pFile->name().isEmpty() && !namespaceUri().isEmpty();
}

bool DialogRenameModel::apply()
{
    if (!rename())
        return false;
    m_pModel->addVariables(m_pVariables->values());
    return true;
}

QString DialogRenameModel::newFile() const
{
    const QString path = ModelNames::withSuffix(filename());
    const bool isOwn = m_pProject->listedModel(filename()) == m_pModel
        || m_pProject->listedModel(path) == m_pModel;
    return isOwn ? QString() : path;
}

bool DialogRenameModel::rename()
{
    const QString path = newFile();
    const bool isNewUri = namespaceUri() != m_pModel->namespaceUri();
    if (path.isEmpty() && !isNewUri)
        return true;
    if (isNewUri && !checkUriIsNew())
        return false;
    const WaitCursor cursor;
    const ModelRenaming renaming(m_pModel, namespaceUri());
    if (!renaming.check())
        return false;
    if (path.isEmpty())
        return renaming.apply(ModelOutput::modelFile(m_pModel));
    return checkFileIsNew(path) && canCreateCopy(path) && renaming.apply(path);
}

bool DialogRenameModel::canCreateCopy(const QString &path)
{
    using enum UserMessage::Answer;
    if (!SettingsStore().value(dontAskKey).toBool()) {
        bool dontAskAgain = false;
        const UserMessage notice{
            .title = tr("Filename Changed"),
            .text = tr("A new filename has been chosen. The model file will not be renamed\nbut "
                       "copied to a file with the new filename. The original model file will stay "
                       "unchanged."),
            .answers = { Ok, Cancel },
            .dontAskAgain = &dontAskAgain
        };
        if (notice.show() != Ok)
            return false;
        if (dontAskAgain)
            SettingsStore().setValue(dontAskKey, true);
    }
    return mayReplace(path);
}

#include "moc_dialogrenamemodel.cpp"
