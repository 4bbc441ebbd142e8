#include "modeloutput.h"

#include "core/knownfiles.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "modelfiles/abstractimporter.h"
#include "modelfiles/binaryexporter.h"
#include "modelfiles/nodeidsexporter.h"
#include "nodeset/earlierexport.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/modelnames.h"
#include "project/projectmodel.h"
#include "project/typedictionaries.h"
#include "services/checks/missingnodes.h"
#include "services/instances/inheritedrecord.h"
#include "services/models/modifiednamespaces.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// A model's file without its suffix.
QString basePath(const QString &fileName)
{
    for (const QLatin1StringView suffix : { ".ua"_L1, ".xml"_L1 }) {
        if (fileName.endsWith(suffix, Qt::CaseInsensitive))
            return fileName.chopped(suffix.size());
    }
    return fileName;
}

/// The project file has to name the new file before anything else happens. Who saves the project
/// afterwards asks about one that somebody else has changed.
void setFileName(ProjectModelNodeModel *model, const QString &fileName)
{
    if (model->fileName() == fileName)
        return;
    model->setFileName(fileName);
    model->setDisplayName(QFileInfo(fileName).fileName());
    ProjectModel *project = ProjectModel::current();
    project->setModified(true);
    if (!KnownFiles::isChanged(project->projectFile()))
        project->save();
}

QString nodeIdsFile(const ProjectModelNodeModel *model)
{
    return basePath(model->fileName()) + ".csv"_L1;
}

QStringList namespaceUris(const QList<const ProjectModelNodeModel *> &models)
{
    QStringList uris;
    for (const ProjectModelNodeModel *model : models)
        uris.append(model->namespaceUri());
    return uris;
}

/// The type dictionaries beside the file of a model that the program has never saved.
QStringList foreignSchemas(const ProjectModelNodeModel *model)
{
    QStringList files;
    if (model->fileName().endsWith(".ua"_L1))
        return files;
    for (const QLatin1StringView suffix : { ".bsd"_L1, ".xsd"_L1 }) {
        if (const QString file = basePath(model->fileName()) + suffix; QFileInfo::exists(file))
            files.append(file);
    }
    return files;
}

QString foreignFiles(const QStringList &files)
{
    const QString text = files.size() > 1 ? ModelOutput::tr("%1 were not written by Quorvane.")
                                          : ModelOutput::tr("%1 was not written by Quorvane.");
    return files.isEmpty() ? QString() : text.arg(files.join(", "_L1));
}

/// Asks before an export of the models replaces what it could not give back.
bool mayReplaceExport(const QString &fileName, const QList<const ProjectModelNodeModel *> &models,
                      const QStringList &schemas = {})
{
    if (!QFileInfo::exists(fileName))
        return true;
    QList<QStringList> uris;
    for (const ProjectModelNodeModel *model : models)
        uris.append(model->namespaceUris());
    const EarlierExport file(fileName, uris);
    return file.loss().isEmpty() ? KnownFiles::mayReplace(fileName)
                                 : file.mayReplace(foreignFiles(schemas));
}

void tellModelFile(const QString &fileName)
{
    UserMessage::showWarning(
        ModelOutput::tr("Cannot export models."),
        ModelOutput::tr("%1 is the file of a model of the project. \"Export Models...\" writes to "
                        "any other file.")
            .arg(fileName));
}

} // namespace

bool ModelOutput::saveModel(ProjectModelNodeModel *model)
{
    return saveModelAs(model, modelFile(model)) == Result::Saved;
}

ModelOutput::Result ModelOutput::saveModelAs(ProjectModelNodeModel *model, const QString &fileName)
{
    if (!maySave(model, fileName))
        return Result::Refused;
    const auto index = quint16(model->namespaceIndex());
    AbstractImporter::checkAndUpdateDictionaryUris(index); // else loading would change the model
    InheritedRecord::beginIfClear(index);
    const bool hasDictionaries = TypeDictionaries::save(basePath(fileName), index);
    if (!BinaryExporter().saveFile(fileName, model->namespaceUri())) {
        Trace::writeLine(u"Model %1 could not be saved"_s.arg(fileName), Trace::Error);
        return Result::Failed;
    }
    Trace::writeLine(u"Model %1 saved"_s.arg(fileName), Trace::Info);
    model->setLostReferences(false); // the file has none either
    setFileName(model, fileName);
    ModifiedNamespaces::createInstance()->namespaceSaved(index);
    if (hasDictionaries)
        return Result::Saved;
    ModifiedNamespaces::createInstance()->namespaceMofified(index); // for another attempt
    UserMessage::showWarning(
        tr("Output error"),
        tr("The type dictionaries of %1 could not be written. The Output pane says why.")
            .arg(model->namespaceUri()));
    return Result::SavedWithoutDictionaries;
}

bool ModelOutput::maySave(const ProjectModelNodeModel *model, const QString &fileName)
{
    using Answer = UserMessage::Answer;
    if (!KnownFiles::mayReplace(fileName))
        return false;
    if (!model->hasLostReferences())
        return true;
    const UserMessage question{
        .kind = UserMessage::Kind::Question,
        .title = tr("Save Model"),
        .text = tr("%1 has references to a model that was not in the project when it was opened.")
                    .arg(model->fileName()),
        .informativeText = tr("The saved file will lack them. Do you want to save anyway?"),
        .answers = { Answer::Yes, Answer::No },
        .harmlessAnswer = Answer::No
    };
    return question.show() == Answer::Yes;
}

QString ModelOutput::modelFile(const ProjectModelNodeModel *model)
{
    const QString fileName = model->fileName();
    return fileName.endsWith(".ua"_L1) ? fileName : ModelNames::freeModelFile(basePath(fileName));
}

bool ModelOutput::saveDictionaries(const ProjectModelNodeModel *model)
{
    return TypeDictionaries::save(basePath(model->fileName()), quint16(model->namespaceIndex()));
}

bool ModelOutput::mayExport(const ProjectModelNodeModel *model)
{
    QString obstacle = model->isIncomplete()
        ? tr("The model %1 is incomplete: an export would lack its references to these models, "
             "which were not loaded before it.\n%2")
              .arg(model->namespaceUri(), model->lackingUris().join(u'\n'))
        : MissingNodes::missingTypes(quint16(model->namespaceIndex()));
    if (obstacle.isEmpty())
        obstacle = model->lostReferencesObstacle();
    if (!obstacle.isEmpty())
        UserMessage::showWarning(tr("Cannot export model."), obstacle);
    return obstacle.isEmpty();
}

bool ModelOutput::mayExportXml(const ProjectModelNodeModel *model)
{
    const QString fileName = exportFile(model);
    const ProjectModelNodeModel *owner = ProjectModel::current()->listedModel(fileName);
    if (!owner || owner == model)
        return mayReplaceExport(fileName, { model }, foreignSchemas(model));
    tellModelFile(fileName);
    return false;
}

bool ModelOutput::mayExportXml(const QList<const ProjectModelNodeModel *> &models,
                               const QString &fileName)
{
    if (!ProjectModel::current()->isModelFile(fileName))
        return mayReplaceExport(fileName, models);
    tellModelFile(fileName);
    return false;
}

QString ModelOutput::exportFile(const ProjectModelNodeModel *model)
{
    return basePath(model->fileName()) + ".xml"_L1;
}

bool ModelOutput::exportXml(const ProjectModelNodeModel *model)
{
    KnownFiles::tellIfChanged(model->fileName(), u"export"_s);
    const bool hasDictionaries = saveDictionaries(model);
    return AbstractXmlWriter::createInstance()->saveFile(exportFile(model), model->namespaceUri())
        && hasDictionaries;
}

bool ModelOutput::exportXml(const QList<const ProjectModelNodeModel *> &models,
                            const QString &fileName)
{
    for (const ProjectModelNodeModel *model : models) {
        KnownFiles::tellIfChanged(model->fileName(), u"export"_s);
        // The dictionaries in a model are as old as its last saving.
        const auto index = quint16(model->namespaceIndex());
        if (ModifiedNamespaces::createInstance()->isNamespaceModified(index)
            && ProjectModel::current()->isWritableModel(model->namespaceUri())
            && !saveDictionaries(model))
            return false;
    }
    return XmlWriterNewSchema().saveFile(fileName, namespaceUris(models));
}

bool ModelOutput::mayExportNodeIds(const ProjectModelNodeModel *model)
{
    using enum UserMessage::Answer;
    const QString fileName = nodeIdsFile(model);
    if (!QFileInfo::exists(fileName) || NodeIdsExporter::isOwnExport(fileName))
        return true;
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = tr("Export NodeIds"),
                                .text = foreignFiles({ fileName }),
                                .informativeText = tr("Do you want to replace what is there?"),
                                .answers = { Yes, No },
                                .harmlessAnswer = No };
    return question.show() == Yes;
}

bool ModelOutput::exportNodeIds(const ProjectModelNodeModel *model)
{
    KnownFiles::tellIfChanged(model->fileName(), u"export"_s);
    return NodeIdsExporter().saveNodeIds(nodeIdsFile(model), quint16(model->namespaceIndex()));
}
