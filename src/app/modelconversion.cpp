#include "modelconversion.h"

#include "core/filepaths.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "modelfiles/binaryexporter.h"
#include "modelfiles/binaryimporter.h"
#include "nodeset/abstractxmlreader.h"

#include <QDir>

#include <cstdio>

using namespace Qt::StringLiterals;

namespace {

constexpr auto s_suffix = ".xml"_L1;

/// Answers false.
bool refuse(const QString &title, const QString &text)
{
    UserMessage::showError(title, text);
    return false;
}

QMap<QString, QString> installedModels()
{
    const QDir folder(FilePaths::installedModels());
    QMap<QString, QString> models;
    for (const QString &name : folder.entryList({ u"*.ua"_s }, QDir::Files)) {
        QString uri;
        QStringList others;
        BinaryImporter().readNamespaceUris(folder.filePath(name), uri, others);
        models.insert(uri, folder.filePath(name));
    }
    return models;
}

} // namespace

ModelConversion::ModelConversion(const QStringList &fileNames)
    : m_sources(size_t(fileNames.size()))
{
    for (qsizetype i = 0; i < fileNames.size(); ++i) {
        Source &source = m_sources[size_t(i)];
        source.fileName = fileNames.at(i);
        if (!source.fileName.endsWith(s_suffix))
            continue;
        source.reader = AbstractXmlReader::createReader(source.fileName);
        if (!source.reader)
            continue;
        QStringList uris;
        QStringList others;
        source.reader->readNamespaceUris(source.fileName, uris, others);
        for (const QString &uri : std::as_const(uris))
            m_mapSources.insert(uri, &source);
    }
}

ModelConversion::~ModelConversion() = default;

bool ModelConversion::run()
{
    return std::ranges::all_of(m_sources, [this](Source &source) { return convert(source); });
}

bool ModelConversion::convert(Source &source)
{
    if (std::exchange(source.isStarted, true))
        return true;
    if (!source.fileName.endsWith(s_suffix)) {
        std::printf("Usage: For converting model must be valid xml files");
        return false;
    }
    if (!source.reader)
        return refuse(tr("Invalid XML file"), tr("Could not read file %1").arg(source.fileName));
    for (const QString &uri : source.reader->requiredNamespaceUris(source.fileName)) {
        if (!provide(uri))
            return refuse(
                tr("Missing model"),
                tr("%1 needs the model %2, which could not be loaded. Models that don't come with "
                   "Quorvane are converted together.")
                    .arg(source.fileName, uri));
    }
    if (!load(source) || !save(source))
        return false;
    source.reader.reset();
    return true;
}

bool ModelConversion::load(const Source &source)
{
    Trace::writeLine(u"Converting %1"_s.arg(source.fileName), Trace::Info);
    if (!source.reader->readFile(source.fileName))
        return refuse(tr("Invalid model"), tr("Could not load file %1").arg(source.fileName));
    if (!source.reader->foundAllTypes())
        return refuse(tr("Missing types"),
                      tr("%1 builds on types that the models it needs do not have. It may need "
                         "other versions of them.")
                          .arg(source.fileName));
    return true;
}

bool ModelConversion::save(const Source &source)
{
    const QStringList uris = source.reader->namespaceUris();
    if (uris.size() > 1)
        return refuse(tr("Several models"),
                      tr("%1 holds several models, but a model file can only hold one.")
                          .arg(source.fileName));
    const QString target = source.fileName.chopped(s_suffix.size()) + ".ua"_L1;
    if (!BinaryExporter().saveFile(target, uris.first()))
        return refuse(tr("File not written"), tr("Could not write file %1").arg(target));
    m_loadedUris.insert(uris.first());
    return true;
}

bool ModelConversion::provide(const QString &namespaceUri)
{
    if (m_loadedUris.contains(namespaceUri))
        return true;
    if (Source *source = m_mapSources.value(namespaceUri))
        return convert(*source) && m_loadedUris.contains(namespaceUri);
    return loadInstalledModel(namespaceUri);
}

bool ModelConversion::loadInstalledModel(const QString &namespaceUri)
{
    if (m_mapInstalledModels.isEmpty())
        m_mapInstalledModels = installedModels();
    const QString fileName = m_mapInstalledModels.take(namespaceUri); // each is tried once
    if (fileName.isEmpty())
        return false;
    QString uri;
    QStringList others;
    BinaryImporter importer;
    importer.readNamespaceUris(fileName, uri, others);
    if (!std::ranges::all_of(others, [this](const QString &other) { return provide(other); })
        || !importer.readFile(fileName))
        return false;
    m_loadedUris.insert(namespaceUri);
    return true;
}
