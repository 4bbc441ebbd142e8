/*
 * Converts NodeSet files (.xml) into model files (.ua) that stand beside them. The constructor
 * reads which namespaces each file holds and needs; run() registers these and then converts file
 * by file, each after the models it requires. If a model file exists and the NodeSet is a lossless
 * export of this version, the result is postponed. At the end all models are dropped, the existing
 * model files are loaded instead, and digests show whether they need replacing. m_loadedUris and
 * m_bAllRead steer provide(), through which both passes get their models.
 */
#include "modelconversion.h"

#include "core/filepaths.h"
#include "core/namespaceglobals.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "core/uanodeid.h"
#include "core/usermessage.h"
#include "modelfiles/binaryexporter.h"
#include "modelfiles/binaryimporter.h"
#include "nodeset/abstractxmlreader.h"
#include "nodeset/documenthash.h"
#include "nodeset/earlierexport.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/loadedmodels.h"
#include "services/checks/missingnodes.h"
#include "services/models/modelinformation.h"

#include <QDateTime>
#include <QDir>

#include <cstdio>
#include <filesystem>

using namespace Qt::StringLiterals;

namespace {

constexpr auto s_suffix = ".xml"_L1;

/// Answers false.
bool refuse(const QString &title, const QString &text)
{
    UserMessage::showError(title, text);
    return false;
}

// A negative index means that the URI is not registered yet; the check keeps it from being created
// twice.
void addNamespace(const QString &uri)
{
    if (UaNodeId::namespaceIndex(uri) < 0)
        UaNodeId::createNamespaces(uri);
}

// Expects a name that ends in .xml, as it cuts off four characters unseen: "a/b.xml" becomes
// "a/b.ua".
QString modelFileOf(const QString &nodeSetFile)
{
    return nodeSetFile.chopped(s_suffix.size()) + ".ua"_L1;
}

/// Whether the model file may be the later one. Git gives both the time of the checkout: then the
/// one that was exported from the other is the older one.
bool mayBeNewer(const QString &modelFile, const QString &nodeSetFile, quint16 namespaceIndex)
{
    const bool isExport = ModelInformations::modelInformation(namespaceIndex).creationMode()
        == ModelInformation::XmlFileCreatedByTool;
    const QFileInfo model(modelFile);
    // Positive if the NodeSet file is the younger one, in milliseconds.
    const qint64 youngerBy = model.lastModified().msecsTo(QFileInfo(nodeSetFile).lastModified());
    // Equal times give 0 and count as maybe newer. An exported NodeSet file must be at least two
    // seconds younger: with 1500 ms the model file may still be newer, while for another NodeSet
    // file 1 ms is enough to rule that out. A model file that doesn't exist is never newer.
    return model.exists() && youngerBy < (isExport ? 2000 : 1);
}

/// Of a NodeSet file that can be read.
QString digestOf(const QString &fileName)
{
    QFile file(fileName);
    // Empty if the file can't be opened; writePostponed() takes care that an empty digest matches
    // nothing.
    return file.open(QIODevice::ReadOnly) ? DocumentHash::ofXml(file.readAll()) : QString();
}

/// For a model file that holds what the NodeSet file does, and maybe more. Tools like make see by
/// its time that it was looked after.
void keep(const QString &modelFile)
{
    Trace::writeLine(u"%1 is up to date"_s.arg(modelFile), Trace::Info);
    std::error_code error;
    // With an error code the call doesn't throw. A time that can't be set is no reason to fail, as
    // the content is right.
    std::filesystem::last_write_time(QFile::encodeName(modelFile).toStdString(),
                                     std::filesystem::file_time_type::clock::now(), error);
}

} // namespace

ModelConversion::ModelConversion(const QStringList &fileNames)
    : m_sources(size_t(fileNames.size()))
{
    // The list has its full size from the start, because m_mapSources keeps pointers to its
    // elements; it must not grow later.
    for (qsizetype i = 0; i < fileNames.size(); ++i) {
        Source &source = m_sources[size_t(i)];
        source.fileName = fileNames.at(i);
        // A file with another suffix, or without a reader, stays in the list, so that convert()
        // can refuse it with a message.
        if (!source.fileName.endsWith(s_suffix))
            continue;
        source.reader = AbstractXmlReader::createReader(source.fileName);
        if (!source.reader)
            continue;
        source.reader->readNamespaceUris(source.fileName, source.ownUris, source.otherUris);
        source.requiredUris = source.reader->requiredNamespaceUris(source.fileName);
        // If two files hold the same URI, the later one takes the place in the map.
        for (const QString &uri : std::as_const(source.ownUris))
            m_mapSources.insert(uri, &source);
    }
}

ModelConversion::~ModelConversion() = default;

bool ModelConversion::run()
{
    numberNamespaces();
    // Stops at the first file that fails; tellUntried() then names those that were not reached.
    const bool areAllConverted
        = std::ranges::all_of(m_sources, [this](Source &source) { return convert(source); });
    if (!areAllConverted)
        tellUntried();
    // Also after a failure, for the files that had been converted until then.
    writePostponed();
    return areAllConverted && m_bAllWritten;
}

void ModelConversion::tellUntried()
{
    QStringList untried;
    for (const Source &source : m_sources) {
        // The file that failed has been started and had its own message, so it isn't listed.
        if (!source.isStarted)
            untried.append(source.fileName);
    }
    if (!untried.isEmpty())
        refuse(tr("Conversion stopped"), tr("Not tried: %1").arg(untried.join(u", "_s)));
}

void ModelConversion::numberNamespaces()
{
    // Registered before the namespaces of the files, which build on it.
    addNamespace(NamespaceGlobals::OPC_UA);
    for (const Source &source : m_sources) {
        for (const QString &uri : source.ownUris)
            numberNamespace(uri);
    }
}

// Goes depth first, so that required models are registered before those that need them. If A
// requires B, a call for A adds B and then A.
void ModelConversion::numberNamespace(const QString &namespaceUri)
{
    if (m_numberedUris.contains(namespaceUri))
        return;
    // Noted before the recursion, which ends circles: if B requires A again, the inner call
    // returns at once.
    m_numberedUris.insert(namespaceUri);
    const Source *source = m_mapSources.value(namespaceUri);
    // A URI that is neither in a source nor installed gives an empty list and is registered alone.
    const QStringList required
        = source ? source->requiredUris : installedModel(namespaceUri).requiredUris;
    for (const QString &uri : required)
        numberNamespace(uri);
    // A file may use only names of a model, which then need not be loaded.
    for (const QString &uri : source ? source->otherUris : QStringList()) {
        // A namespace with a source of its own is left to its own turn, after what it requires.
        if (!m_mapSources.contains(uri))
            addNamespace(uri);
    }
    addNamespace(namespaceUri);
}

bool ModelConversion::convert(Source &source)
{
    // True also for a file that is still being converted or has failed, so true doesn't mean
    // loaded, and provide() checks m_loadedUris as well. If A needs B and B needs A, the inner
    // convert(A) returns true, but A isn't loaded yet, and B is refused.
    if (std::exchange(source.isStarted, true))
        return true;
    if (!source.fileName.endsWith(s_suffix)) {
        std::printf("Usage: For converting model must be valid xml files");
        return false;
    }
    if (!source.reader)
        return refuse(tr("Invalid XML file"), tr("Could not read file %1").arg(source.fileName));
    // Brings in the required models first, which may convert other sources recursively.
    for (const QString &uri : std::as_const(source.requiredUris)) {
        if (!provide(uri))
            return refuse(
                tr("Missing model"),
                tr("%1 needs the model %2, which could not be loaded. Models that don't come with "
                   "Quorvane are converted together.")
                    .arg(source.fileName, uri));
    }
    // In this order, because save() exports the model that load() has put into memory.
    if (!load(source) || !save(source))
        return false;
    // The reader is done with its file. The later steps use just the file name and the URIs, which
    // stay in the source.
    source.reader.reset();
    return true;
}

bool ModelConversion::load(const Source &source)
{
    Trace::writeLine(u"Converting %1"_s.arg(source.fileName), Trace::Info);
    if (!source.reader->readFile(source.fileName))
        return refuse(tr("Invalid model"), tr("Could not load file %1").arg(source.fileName));
    // Possible only after readFile(): the check looks for types that the loaded nodes need and
    // that no loaded model provides.
    for (const QString &uri : source.reader->namespaceUris()) {
        const QString types = MissingNodes::missingTypes(quint16(UaNodeId::namespaceIndex(uri)));
        if (!types.isEmpty())
            return refuse(tr("Missing types"),
                          tr("%1 may need other versions of the models that it builds on. %2")
                              .arg(source.fileName, types));
    }
    return true;
}

bool ModelConversion::save(const Source &source)
{
    const QStringList uris = source.reader->namespaceUris();
    if (uris.size() > 1)
        return refuse(tr("Several models"),
                      tr("%1 holds several models, but a model file can only hold one.")
                          .arg(source.fileName));
    const QString target = modelFileOf(source.fileName);
    const auto index = quint16(UaNodeId::namespaceIndex(uris.first()));
    // From here on other sources can build on the model, even if its file is kept or postponed.
    m_loadedUris.insert(uris.first());
    // The file already holds this content, so a new time is enough.
    if (BinaryExporter::isSavedIn(target, index)) {
        keep(target);
        return true;
    }
    // The content is taken now, because writePostponed() clears the loaded models before it
    // writes.
    Result result{
        &source, BinaryExporter::fileContent(index), mayBeNewer(target, source.fileName, index), {}
    };
    // Comparing makes sense only with an existing model file and a NodeSet that lost nothing in
    // the export. Otherwise the file is written at once.
    if (!QFileInfo::exists(target) || !isExport(source))
        return write(result);
    // Lower models may have been changed since the export.
    result.digests = { digestOf(source.fileName), XmlWriterNewSchema().digestOf(uris.first()) };
    // Carries two digests, of the NodeSet file as it stands and of the model as it was loaded. A
    // match with either one will do later.
    m_lstPostponed.append(std::move(result));
    return true;
}

bool ModelConversion::isExport(const Source &source)
{
    const EarlierExport nodeSet(source.fileName, { source.ownUris });
    return nodeSet.isOfThisVersion() && nodeSet.loss().isEmpty();
}

bool ModelConversion::write(const Result &result)
{
    const QString &nodeSet = result.source->fileName;
    const QString target = modelFileOf(nodeSet);
    // The message doesn't stop the conversion: true lets the next files go on, while
    // m_bAllWritten, set to false by refuse(), makes run() fail in the end.
    if (result.fileMayBeNewer) {
        m_bAllWritten = refuse(tr("Newer model file"),
                               tr("%1 holds something else than %2, and may be the newer one. It "
                                  "stays as it is: move it away if %2 shall replace it.")
                                   .arg(target, nodeSet));
        return true;
    }
    Trace::writeLine(QFileInfo::exists(target),
                     u"%1 is younger than %2, and replaces it"_s.arg(nodeSet, target), Trace::Info);
    // An empty text means success.
    const QString error = saveFile(target, result.content);
    return error.isEmpty()
        || refuse(tr("File not written"), tr("Could not write file %1: %2").arg(target, error));
}

void ModelConversion::writePostponed()
{
    if (m_lstPostponed.isEmpty())
        return;
    // From now on provide() loads the model files beside the sources and converts nothing.
    m_bAllRead = true;
    clearLoadedModels();
    // Without this numberNamespaces() would skip every URI as done, and provide() would take the
    // cleared models for loaded.
    m_numberedUris.clear();
    m_loadedUris.clear();
    // Has to be read again, because loadModelFile() removed the entries it tried in the first
    // pass.
    m_installedModels.reset();
    numberNamespaces();
    for (const Result &result : std::as_const(m_lstPostponed)) {
        const QString &nodeSet = result.source->fileName;
        const QString &uri = result.source->ownUris.first();
        // Describes the existing model file, not the new result; empty if the file or a model it
        // requires can't be loaded.
        const QString digest = provide(uri) ? XmlWriterNewSchema().digestOf(uri) : QString();
        // The test for empty keeps a model file that can't be loaded from matching a NodeSet file
        // that couldn't be read. With a match the model file stays, and only its time is renewed.
        if (!digest.isEmpty() && result.digests.contains(digest))
            keep(modelFileOf(nodeSet));
        else if (!write(result))
            m_bAllWritten = false;
    }
}

// Makes sure that a model is in memory: already loaded, converted from its source in the first
// pass, or read from a model file.
bool ModelConversion::provide(const QString &namespaceUri)
{
    if (m_loadedUris.contains(namespaceUri))
        return true;
    Source *source = m_mapSources.value(namespaceUri);
    if (source && !m_bAllRead)
        return convert(*source) && m_loadedUris.contains(namespaceUri);
    return loadModelFile(namespaceUri);
}

ModelConversion::ModelFile ModelConversion::installedModel(const QString &namespaceUri)
{
    // The folder is read at the first call and then kept until writePostponed() resets it. An
    // unknown URI gives a ModelFile with an empty name.
    if (!m_installedModels) {
        m_installedModels.emplace();
        const QDir folder(FilePaths::installedModels());
        for (const QString &name : folder.entryList({ u"*.ua"_s }, QDir::Files)) {
            ModelFile model{ folder.filePath(name), {} };
            QString uri;
            BinaryImporter().readNamespaceUris(model.fileName, uri, model.requiredUris);
            m_installedModels->insert(uri, model);
        }
    }
    return m_installedModels->value(namespaceUri);
}

bool ModelConversion::loadModelFile(const QString &namespaceUri)
{
    const Source *source = m_mapSources.value(namespaceUri);
    // A copy, so it survives the removal from the map below.
    const ModelFile model = source
        ? ModelFile{ modelFileOf(source->fileName), source->requiredUris }
        : installedModel(namespaceUri);
    // The map exists here, since installedModel() has just filled it. The removal also ends
    // circles: a second request finds no file name and fails.
    if (!source)
        m_installedModels->remove(namespaceUri); // each is tried once
    // The order matters: the required models are loaded before the file that builds on them is
    // read, and a failure among them spares the reading.
    if (model.fileName.isEmpty()
        || !std::ranges::all_of(model.requiredUris,
                                [this](const QString &uri) { return provide(uri); })
        || !BinaryImporter().readFile(model.fileName))
        return false;
    // Noted only after success, so that a failed model isn't taken for loaded.
    m_loadedUris.insert(namespaceUri);
    return true;
}
