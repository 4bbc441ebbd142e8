#include "modelcommands.h"

#include "app/modelsaving.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogconsistencycheck.h"
#include "nodeset/abstractxmlwriter.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "project/treeviewproject.h"

#include <QFileInfo>

namespace {

/// Asks before an export replaces a file of another origin.
bool mayExportTo(const QString &fileName)
{
    using Answer = UserMessage::Answer;
    if (!QFileInfo::exists(fileName) || AbstractXmlWriter::isOwnExport(fileName))
        return true;
    const UserMessage question{
        .kind = UserMessage::Kind::Question,
        .title = ModelCommands::tr("Export XML"),
        .text = ModelCommands::tr("%1 was not written by Quorvane.").arg(fileName),
        .informativeText
        = ModelCommands::tr("An export holds no comments, and each text in one language only. "
                            "Do you want to replace the file?"),
        .answers = { Answer::Yes, Answer::No },
        .harmlessAnswer = Answer::No
    };
    return question.show() == Answer::Yes;
}

} // namespace

ModelCommands::ModelCommands(const TreeViewProject *tree, QObject *parent)
    : QObject(parent)
    , m_pTree(tree)
{}

void ModelCommands::sltSetGenerate()
{
    setGenerate(true);
    if (ProjectModel *project = ProjectModel::current())
        project->save();
}

void ModelCommands::sltUnsetGenerate()
{
    setGenerate(false);
}

void ModelCommands::sltSaveXML()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && mayExportTo(ModelSaving::exportFile(model)) && !ModelSaving::exportXml(model))
        tellFailure(model);
}

void ModelCommands::sltExportNodeIds()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && !ModelSaving::exportNodeIds(model))
        tellFailure(model);
}

void ModelCommands::sltCheckConsistency()
{
    if (const ProjectModelNodeModel *model = m_pTree->selectedModel())
        DialogConsistencyCheck(quint16(model->namespaceIndex())).exec();
}

void ModelCommands::sltLockModel()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && ModelLocking::createInstace()->lockModel(quint16(model->namespaceIndex())))
        emit projectModified();
}

void ModelCommands::sltUnlockModel()
{
    const ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (model && ModelLocking::createInstace()->unlockModel(quint16(model->namespaceIndex())))
        emit projectModified();
}

void ModelCommands::setGenerate(bool generate)
{
    ProjectModelNodeModel *model = m_pTree->selectedModel();
    if (!model)
        return;
    model->setGenerate(generate);
    ProjectModel::current()->setModified(true);
    emit projectModified();
}

void ModelCommands::tellFailure(const ProjectModelNodeModel *model)
{
    UserMessage::showError(tr("Export failed"),
                           tr("The model %1 could not be exported. The Output pane says why.")
                               .arg(model->namespaceUri()));
}

#include "moc_modelcommands.cpp"
