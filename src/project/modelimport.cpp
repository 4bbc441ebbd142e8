/*
 * Adds the models of one file to an open project. The constructor only reads which namespaces the
 * file defines, uses and needs; checkModels() and then import() work on those lists, and import()
 * needs at least one defined namespace. It inserts the namespaces, reads the nodes, finds or
 * writes a file for each model and makes a project entry from each. The list of files and that of
 * model URIs run in parallel, so position i means the same model in both. If reading or providing
 * files fails, the namespaces are removed again.
 */
#include "modelimport.h"

#include "core/availablefeatures.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "modelfiles/abstractimporter.h"
#include "modelfiles/binaryexporter.h"
#include "nodes/awaitedreferences.h"
#include "project/loadedmodels.h"
#include "project/modelnames.h"
#include "project/nodesetconversion.h"
#include "project/projectmodel.h"
#include "project/projectupdate.h"
#include "services/instances/inheritedrecord.h"

#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

/// With their nodes, the last one first.
static void removeNamespaces(const QStringList &uris)
{
    // The index is looked up just before each removal, so that it holds even if an earlier removal
    // moved the others.
    for (auto uri = uris.crbegin(); uri != uris.crend(); ++uri)
        ProjectUpdate::createInstance()->removeModel(quint16(UaNodeId::namespaceIndex(*uri)));
}

ModelImport::ModelImport(ProjectModel *project, const QString &fileName)
    : m_pProject(project)
    , m_strFileName(fileName)
    , m_pReader(AbstractImporter::createReader(fileName))
{
    if (!m_pReader)
        return;
    m_pReader->readNamespaceUris(fileName, m_lstModelUris, m_lstUsedUris);
    m_lstModelUris.removeAll(QString());
    m_lstModelUris.removeDuplicates();
    m_lstNeededUris = m_pReader->requiredNamespaceUris(fileName);
}

ModelImport::~ModelImport() = default;

quint16 ModelImport::lowestIndex() const
{
    // Unknown namespaces have a negative index and do not count. With used namespaces at 0 and 3
    // the result is 4; with none it is 1, above the base model.
    int highest = 0;
    for (const QString &uri : m_lstUsedUris)
        highest = qMax(highest, UaNodeId::namespaceIndex(uri));
    return quint16(highest + 1);
}

bool ModelImport::checkModels() const
{
    if (m_lstModelUris.size() > 1
        && !AvailableFeatures::haveImportXmlFilesWithMultipleNamespaces()) {
        UserMessage::showWarning(
            tr("Invalid Input"),
            tr("Selected file contains nodes for multiple namespaces. Cannot import file."));
        return false;
    }
    const auto hasModel = [this](const QString &uri) { return m_pProject->modelOfUri(uri); };
    // A file that would be converted ends up as the model file beside it, so that one is looked
    // for in the project as well.
    if (std::ranges::any_of(m_lstModelUris, hasModel) || isInProject(m_strFileName)
        || (needsConversion() && isInProject(NodeSetConversion::modelFileBeside(m_strFileName)))) {
        tellAlreadyImported();
        return false;
    }
    return true;
}

bool ModelImport::import(quint16 index, const QMap<QString, QString> &variables)
{
    if (!checkUsedModels() || !load(index))
        return false;
    const QStringList files = provideFiles();
    if (files.isEmpty()) {
        // The nodes are read by now, so they have to go again with their namespaces.
        removeNamespaces(m_lstModelUris);
        UserMessage::showWarning(
            tr("Cannot import file"),
            tr("The models of %1 were not added: a project needs a model file for each of them.")
                .arg(m_strFileName));
        return false;
    }

    const QString name = QFileInfo(files.first()).fileName();
    addEntry(name, files.first(), m_lstModelUris.first())->addVariables(variables);
    // The others are shown under the first name with a number: after m.ua come m.ua1 and m.ua2.
    for (qsizetype i = 1; i < files.size(); ++i)
        addEntry(name + QString::number(i), files.at(i), m_lstModelUris.at(i));
    if (files.size() > 1) {
        UserMessage::showWarning(
            tr("Defining multiple namespaces."),
            tr("File %1 is defining more than one namespace.").arg(files.first()));
    }
    decodeWaitingValues();
    completeLoadedModels();
    InheritedRecord::handOut();
    return true;
}

void ModelImport::tellUnreadable(const QString &fileName)
{
    UserMessage::showWarning(tr("Invalid File"), tr("Could not read file %1").arg(fileName));
}

void ModelImport::tellAlreadyImported()
{
    UserMessage::showWarning(tr("Model already imported"), tr("Cannot add already imported model"));
}

/// A file that the project lists and could not load may still be added.
bool ModelImport::isInProject(const QString &fileName) const
{
    return m_pProject->models().contains(m_pProject->listedModel(fileName));
}

bool ModelImport::needsConversion() const
{
    return m_strFileName.endsWith(".xml"_L1) || m_lstModelUris.size() > 1;
}

bool ModelImport::checkUsedModels() const
{
    // A namespace whose nodes the file names must belong to a model in the project; for one that
    // is merely listed, an index in the table is enough.
    const auto missing = std::ranges::find_if(m_lstUsedUris, [this](const QString &uri) {
        return m_lstNeededUris.contains(uri) ? !m_pProject->modelOfUri(uri)
                                             : UaNodeId::namespaceIndex(uri) < 0;
    });
    if (missing == m_lstUsedUris.end())
        return true;
    const QStringList lines{
        tr("Cannot import file. Either namespace is missing or file is defining more than one "
           "namespace."),
        tr("Please check if namespace %1 can be imported before importing this file.").arg(*missing)
    };
    for (const QString &line : lines)
        Trace::writeLine(line, Trace::Info);
    UserMessage::showWarning(tr("Cannot import file"), lines.join(u'\n'));
    return false;
}

bool ModelImport::load(quint16 index)
{
    // Indices leave no gap: with three namespaces in the table, a wish for 7 becomes 3, the next
    // free one.
    index = qMin(index, quint16(UaNodeId::namespaceNumber())); // the base model comes first
    QStringList inserted;
    for (const QString &uri : std::as_const(m_lstModelUris)) {
        // Only insertions that succeed move the index on: starting at 4 with the second of three
        // URIs already known, the first gets 4 and the third 5.
        if (ProjectUpdate::createInstance()->insertNamespace(quint16(index + inserted.size()), uri))
            inserted.append(uri);
        else
            Trace::writeLine(u"Model with namespace %1 already exists"_s.arg(uri), Trace::Info);
    }
    if (!m_pReader->readFile(m_strFileName)) {
        removeNamespaces(inserted);
        tellUnreadable(m_strFileName);
        return false;
    }
    AwaitedReferences::connect();
    return true;
}

/// Else a form would show them as empty, and who enters one field would lose the others.
void ModelImport::decodeWaitingValues() const
{
    for (const ProjectModelNodeModel *model : m_pProject->models()) {
        // Only the other models are gone through: the new data types may fit values that could not
        // be decoded so far.
        if (!m_lstModelUris.contains(model->namespaceUri()))
            m_pReader->decodeExtensionObject(quint16(model->namespaceIndex()));
    }
}

QStringList ModelImport::higherNeededUris() const
{
    QStringList uris = m_lstNeededUris;
    uris.removeIf([this](const QString &needed) {
        // A needed namespace drops out only if it lies below all models of the file. With own
        // models at 3 and 5, a needed one at 2 goes, but one at 4 stays, being above 3.
        return std::ranges::all_of(m_lstModelUris, [&needed](const QString &own) {
            return UaNodeId::namespaceIndex(own) > UaNodeId::namespaceIndex(needed);
        });
    });
    return uris;
}

// Falls back on the imported file itself if no conversion is needed, possible or successful. That
// works for one model only; with several the list is empty, and import() gives up.
QStringList ModelImport::provideFiles() const
{
    // A model file cannot hold references to higher models.
    if (!needsConversion() || !higherNeededUris().isEmpty()
        || !NodeSetConversion::convert(m_strFileName, m_lstModelUris.first()))
        return m_lstModelUris.size() > 1 ? QStringList() : QStringList(m_strFileName);

    QStringList files{ NodeSetConversion::modelFileBeside(m_strFileName) };
    for (const QString &uri : m_lstModelUris.sliced(1)) {
        const QString guess = ProjectModel::guessFilenameForNamespace(m_strFileName, uri);
        files.append(ModelNames::freeModelFile(ModelNames::withoutSuffix(guess)));
        if (!BinaryExporter().saveFile(files.last(), uri))
            return {};
    }
    return files;
}

ProjectModelNodeModel *ModelImport::addEntry(const QString &displayName, const QString &fileName,
                                             const QString &uri) const
{
    // Under the name that the project lists, the entry gets back what the project says about it.
    const ProjectModelNodeModel *unloaded = m_pProject->listedModel(fileName);
    auto model = std::make_unique<ProjectModelNodeModel>(
        displayName, unloaded ? unloaded->fileName() : fileName, uri);
    // The namespace index decides the row, since an import can insert models between others.
    const int row = m_pProject->rowForNamespace(model->namespaceIndex());
    QMap<QString, QString> variables;
    const bool isStandard = m_pProject->isStandardModel(m_strFileName, variables);
    model->setGenerate(!isStandard);
    model->setLackingUris(higherNeededUris());

    ProjectModelNodeModel *added = isStandard
        ? m_pProject->insertStandardModel(row, std::move(model))
        : m_pProject->insertModel(row, std::move(model));
    ProjectModel::lockIncompleteModel(added);
    ProjectModel::lockInstalledModel(added);
    return added;
}
