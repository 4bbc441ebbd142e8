#include "modelsaving.h"

#include "app/statustime.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "modelfiles/binaryexporter.h"
#include "modelfiles/ctbsdwriter.h"
#include "modelfiles/nodeidsexporter.h"
#include "modelfiles/xsdwriter.h"
#include "nodes/uadatatype.h"
#include "nodeset/abstractxmlwriter.h"
#include "project/projectmodel.h"
#include "services/modifiednamespaces.h"
#include "widgets/waitcursor.h"

#include <QFileInfo>

#include <functional>

using namespace Qt::StringLiterals;

namespace {

constexpr auto modelSuffix = ".ua"_L1;

/// The file of the model without its suffix.
QString basePath(const ProjectModelNodeModel *model)
{
    const QString fileName = model->fileName();
    for (const QLatin1StringView suffix : { modelSuffix, ".xml"_L1 }) {
        if (fileName.endsWith(suffix, Qt::CaseInsensitive))
            return fileName.chopped(suffix.size());
    }
    return fileName;
}

/// A model in another format gets a model file of its own beside that.
QString modelFile(const ProjectModelNodeModel *model)
{
    if (model->fileName().endsWith(modelSuffix))
        return model->fileName();
    QString name = basePath(model) + modelSuffix;
    for (int number = 2; QFileInfo::exists(name); ++number)
        name = u"%1-%2%3"_s.arg(basePath(model)).arg(number).arg(modelSuffix);
    return name;
}

/// Also stores the dictionaries in the model itself.
bool saveDictionaries(const QString &path, int namespaceIndex)
{
    const auto index = quint16(namespaceIndex);
    if (!UaDataType::hasDictionary(index))
        return true;
    const bool isBinaryWritten = CtBsdWriter().saveNamespace(path + ".bsd"_L1, index);
    return XsdWriter().saveNamespace(path + ".xsd"_L1, index) && isBinaryWritten;
}

/// The project file has to name the new file before anything else happens.
void setFileName(ProjectModelNodeModel *model, const QString &fileName)
{
    if (model->fileName() == fileName)
        return;
    model->setFileName(fileName);
    model->setDisplayName(QFileInfo(fileName).fileName());
    ProjectModel::current()->setModified(true);
    ProjectModel::current()->save();
}

QList<ProjectModelNodeModel *> modifiedModels()
{
    const ProjectModel *project = ProjectModel::current();
    const ModifiedNamespaces *modified = ModifiedNamespaces::getInstance();
    if (!project || !modified)
        return {};
    QList<ProjectModelNodeModel *> models = project->models();
    models.removeIf([modified](const ProjectModelNodeModel *model) {
        return model->namespaceIndex() < 0
            || !modified->isNamespaceModified(quint16(model->namespaceIndex()));
    });
    return models;
}

bool isWritable(const ProjectModelNodeModel *model)
{
    return ProjectModel::current()->isWritableModel(model->namespaceUri());
}

/// For a model whose file is never written. Of a standard model nobody expects that.
void leaveUnsaved(const ProjectModelNodeModel *model)
{
    if (!model->isStandard()) {
        Trace::writeLine(
            u"Model %1 is permanently locked: its file stays as it is."_s.arg(model->fileName()),
            Trace::Error);
    }
    ModifiedNamespaces::createInstance()->namespaceSaved(quint16(model->namespaceIndex()));
}

} // namespace

QList<ProjectModelNodeModel *> ModelSaving::unsavedModels()
{
    QList<ProjectModelNodeModel *> models = modifiedModels();
    models.removeIf(std::not_fn(isWritable));
    return models;
}

bool ModelSaving::saveModel(ProjectModelNodeModel *model)
{
    const WaitCursor cursor;
    const QString fileName = modelFile(model);
    const auto index = quint16(model->namespaceIndex());
    const bool hasDictionaries = saveDictionaries(fileName.chopped(modelSuffix.size()), index);
    if (!BinaryExporter().saveFile(fileName, model->namespaceUri())) {
        Trace::writeLine(u"Model %1 could not be saved"_s.arg(fileName), Trace::Error);
        return false;
    }
    Trace::writeLine(u"Model %1 saved"_s.arg(fileName), Trace::Info);
    setFileName(model, fileName);
    ModifiedNamespaces::createInstance()->namespaceSaved(index);
    if (!hasDictionaries) {
        ModifiedNamespaces::createInstance()->namespaceMofified(index); // for another attempt
        UserMessage::showWarning(tr("Output error"),
                                 tr("The type dictionaries of %1 could not be written. The Output "
                                    "pane says why.")
                                     .arg(model->namespaceUri()));
    }
    return hasDictionaries;
}

bool ModelSaving::sltSaveAllModels()
{
    emit statusChanged(tr("Saving Model..."), StatusTime::UntilNext);
    bool isComplete = true;
    for (ProjectModelNodeModel *model : modifiedModels()) {
        if (isWritable(model))
            isComplete = saveModel(model) && isComplete;
        else
            leaveUnsaved(model);
    }
    emit statusChanged(isComplete ? tr("Finished") : tr("Not everything could be saved."),
                       isComplete ? StatusTime::Short : StatusTime::UntilNext);
    return isComplete;
}

QString ModelSaving::exportFile(const ProjectModelNodeModel *model)
{
    return basePath(model) + ".xml"_L1;
}

bool ModelSaving::exportXml(const ProjectModelNodeModel *model)
{
    const WaitCursor cursor;
    const bool hasDictionaries = saveDictionaries(basePath(model), model->namespaceIndex());
    return AbstractXmlWriter::createInstance()->saveFile(exportFile(model), model->namespaceUri())
        && hasDictionaries;
}

bool ModelSaving::exportNodeIds(const ProjectModelNodeModel *model)
{
    return NodeIdsExporter().saveNodeIds(basePath(model) + ".csv"_L1,
                                         quint16(model->namespaceIndex()));
}

#include "moc_modelsaving.cpp"
