#include "modelloader.h"

#include "core/batchmode.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "modelfiles/binaryexporter.h"
#include "nodes/modelnodes.h"
#include "nodes/zuvidenode.h"
#include "nodeset/abstractxmlreader.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"

#include <QCoreApplication>
#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

struct ModelLoader::Source
{
    enum class State {
        Waiting,
        Loading,
        Loaded,
        Missing, ///< stays in the project file
        Removed
    };

    QString listedName;
    QString fileName;
    std::unique_ptr<AbstractImporter> reader = nullptr;
    QStringList uris = {};
    QStringList neededUris = {};
    State state = State::Waiting;
};

namespace {

QString tr(const char *text)
{
    return QCoreApplication::translate("ModelLoader", text);
}

bool isNodeSet(const QString &fileName)
{
    return fileName.endsWith(".xml"_L1, Qt::CaseInsensitive);
}

QString modelFileBeside(const QString &nodeSet)
{
    return nodeSet.chopped(4) + ".ua"_L1;
}

/// Old projects name official models by files that are called otherwise today.
QString currentFile(const QString &listedName)
{
    static const QMap<QString, QStringList> newNames{
        { u"Opc.Ua.NodeSet.xml"_s, { u"Opc.Ua.NodeSet2.ua"_s, u"Opc.Ua.NodeSet2.xml"_s } },
        { u"Opc.Ua.NodeSet.ua"_s, { u"Opc.Ua.NodeSet2.ua"_s } },
        { u"Opc.Ua.NodeSet2.xml"_s, { u"Opc.Ua.NodeSet2.ua"_s } },
        { u"Opc.Ua.Di.NodeSet.xml"_s, { u"Opc.Ua.Di.NodeSet2.ua"_s, u"Opc.Ua.Di.NodeSet2.xml"_s } },
        { u"Opc.Ua.Di.NodeSet.ua"_s, { u"Opc.Ua.Di.NodeSet2.ua"_s } },
        { u"Opc.Ua.Di.NodeSet2.xml"_s, { u"Opc.Ua.Di.NodeSet2.ua"_s } },
        { u"Opc.Ua.PLCopen.NodeSet.xml"_s, { u"Opc.Ua.PLCopen.NodeSet.ua"_s } },
    };
    const QFileInfo file(listedName);
    for (const QString &name : newNames.value(file.fileName())) {
        QString path = file.path() + u'/' + name;
        if (QFileInfo::exists(path))
            return path;
    }
    return listedName;
}

} // namespace

ModelLoader::ModelLoader(ProjectModel *project)
    : m_pProject(project)
{}

ModelLoader::~ModelLoader() = default;

bool ModelLoader::load(const QStringList &fileNames)
{
    for (const QString &name : fileNames) {
        const QString file = currentFile(name);
        if (!isNodeSet(file) && !file.endsWith(".ua"_L1, Qt::CaseInsensitive))
            m_pProject->addIgnoredFile(name);
        else if (std::ranges::find(m_lstSources, file, &Source::fileName) == m_lstSources.end())
            m_lstSources.push_back({ .listedName = name, .fileName = file });
    }
    for (Source &source : m_lstSources) {
        if (!readNamespaces(source))
            return false;
    }
    for (Source &source : m_lstSources) {
        if (!loadWithNeeds(source))
            return false;
    }
    if (!checkNamespaces())
        return false;

    for (Source &source : m_lstSources) {
        if (source.state == Source::State::Removed)
            continue;
        convert(source);
        ProjectModelNodeModel *model = addToProject(source);
        m_mapModels.insert(source.listedName, model);
        m_mapModels.insert(source.fileName, model);
        m_bOtherFiles |= source.fileName != source.listedName;
    }
    return true;
}

ProjectModelNodeModel *ModelLoader::model(const QString &fileName) const
{
    if (ProjectModelNodeModel *model = m_mapModels.value(fileName))
        return model;
    const QString modelFile = isNodeSet(fileName) ? modelFileBeside(fileName) : fileName;
    return m_mapModels.value(modelFile, m_mapModels.value(currentFile(fileName)));
}

void ModelLoader::lockIncompleteModels() const
{
    ModelLocking *locking = ModelLocking::createInstace();
    for (ProjectModelNodeModel *model : m_pProject->models()) {
        if (!model->isIncomplete())
            continue;
        const auto index = quint16(model->namespaceIndex());
        model->setLocked(locking->lockedModels().contains(index));
        locking->lockModel(index);
        locking->setPermanentlyLockedModel(index);
        Trace::writeLine(tr("Model %1 is locked until the project is opened again: models that it "
                            "builds on could not be loaded.")
                             .arg(model->fileName()),
                         Trace::Error);
    }
}

/// The readers keep the files open for loadWithNeeds().
bool ModelLoader::readNamespaces(Source &source)
{
    if (!QFileInfo::exists(source.fileName)) {
        askAboutMissing(source);
        return true;
    }
    source.reader = AbstractImporter::createReader(source.fileName);
    if (!source.reader)
        return leaveOut(source);
    source.reader->readNamespaceUris(source.fileName, source.uris, source.neededUris);
    if (source.uris.isEmpty() || source.uris.first().isEmpty())
        return leaveOut(source);
    // NodeSet files may list more than they use.
    if (auto *nodeSet = dynamic_cast<AbstractXmlReader *>(source.reader.get()))
        source.neededUris = nodeSet->requiredNamespaceUris(source.fileName);
    return true;
}

bool ModelLoader::loadWithNeeds(Source &source)
{
    if (source.state != Source::State::Waiting)
        return true;
    source.state = Source::State::Loading;
    for (const QString &uri : std::as_const(source.neededUris)) {
        const auto needed = std::ranges::find_if(
            m_lstSources, [&](const Source &other) { return other.uris.contains(uri); });
        if (needed != m_lstSources.end() && !loadWithNeeds(*needed))
            return false;
    }

    // Saving the model would write both files.
    if (std::ranges::all_of(source.uris, [this](const QString &uri) { return isLoaded(uri); })) {
        source.state = Source::State::Missing;
        UserMessage::showWarning(tr("Invalid File"),
                                 tr("The model %1 cannot be loaded: the project has another file "
                                    "with the namespace %2.")
                                     .arg(source.fileName, source.uris.constFirst()));
        return true;
    }

    Trace::writeLine(u"Loading model %1 ..."_s.arg(source.fileName), Trace::Info);
    if (!source.reader->readFile(source.fileName))
        return leaveOut(source);
    source.uris = source.reader->namespaceUris();
    source.uris.removeAll(source.reader->namespaceUri());
    source.uris.prepend(source.reader->namespaceUri());
    source.reader.reset();
    source.state = Source::State::Loaded;
    if (source.uris.size() > 1) {
        Trace::writeLine(
            u"Warning: File %1 is defining more than one namespace uri:"_s.arg(source.fileName),
            Trace::Info);
        for (const QString &uri : std::as_const(source.uris))
            Trace::writeLine(u"  - %1"_s.arg(uri), Trace::Info);
    }
    Trace::writeLine(u"Model %1 loaded."_s.arg(QFileInfo(source.fileName).fileName()), Trace::Info);
    return true;
}

/// The file may come back, with the drive that it lies on.
void ModelLoader::askAboutMissing(Source &source)
{
    using enum UserMessage::Answer;
    source.state = Source::State::Missing;
    const UserMessage question{
        .kind = UserMessage::Kind::Warning,
        .title = tr("Non existing model"),
        .text = tr("The model %1 does not exist. It cannot be loaded.").arg(source.fileName),
        .informativeText = tr("Should the model be removed from project?"),
        .answers = { Yes, No },
        .harmlessAnswer = No
    };
    if (question.show() == Yes)
        remove(source);
}

bool ModelLoader::leaveOut(Source &source)
{
    using enum UserMessage::Answer;
    const QString text = tr("Could not read file %1.").arg(source.fileName);
    Trace::writeLine(text, Trace::Info);
    const UserMessage::Answer answer
        = UserMessage{ .kind = UserMessage::Kind::Error,
                       .title = tr("Invalid File"),
                       .text = text + u' ' + tr("Should the model be removed from project?"),
                       .answers = { Yes, Cancel },
                       .harmlessAnswer = Cancel }
              .show();
    if (answer == Yes)
        remove(source);
    return answer == Yes;
}

void ModelLoader::remove(Source &source)
{
    Trace::writeLine(u"Model %1 removed from project."_s.arg(source.fileName), Trace::Info);
    source.state = Source::State::Removed;
    m_bOtherFiles = true;
}

bool ModelLoader::checkNamespaces() const
{
    const auto models = std::ranges::count(m_lstSources, Source::State::Loaded, &Source::state);
    const int namespaces = UaNodeId::namespaceNumber();
    if (namespaces <= models)
        return true;
    QStringList unused;
    for (int index = 0; index < namespaces; ++index) {
        if (!hasNodes(index))
            unused.append(UaNodeId::namespaceUri(quint16(index)));
    }
    if (models < namespaces - unused.size()) {
        Trace::writeLine(u"More namespaces than models are defined. Aborted."_s, Trace::Error);
        return false;
    }
    for (const QString &uri : std::as_const(unused))
        Trace::writeLine(u"Namespace %1 is defined but not used."_s.arg(uri), Trace::Info);
    return true;
}

bool ModelLoader::isIncomplete(const Source &source) const
{
    const bool anyMissing = std::ranges::any_of(m_lstSources, [](const Source &other) {
        return other.state == Source::State::Missing || other.state == Source::State::Removed;
    });
    return anyMissing && std::ranges::any_of(source.neededUris, [this](const QString &uri) {
               return !isLoaded(uri);
           });
}

bool ModelLoader::isLoaded(const QString &namespaceUri) const
{
    return std::ranges::any_of(m_lstSources, [&](const Source &source) {
        return source.state == Source::State::Loaded && source.uris.contains(namespaceUri);
    });
}

void ModelLoader::convert(Source &source)
{
    // A model file holds one model, and what is missing now would be missing there for good.
    if (source.state != Source::State::Loaded || !isNodeSet(source.fileName)
        || BatchMode::isActive() || source.uris.size() > 1 || isIncomplete(source))
        return;

    using enum UserMessage::Answer;
    const QString modelFile = modelFileBeside(source.fileName);
    UserMessage message{
        .title = tr("Format conversion"),
        .text = tr("The file %1 is saved in xml format.\nThe model will be converted to the "
                   "optimized Quorvane internal format. The original xml file will not be "
                   "modified.\nCall \"Export XML\" to save the model in xml format.")
                    .arg(source.fileName)
    };
    if (QFileInfo::exists(modelFile)) {
        message.kind = UserMessage::Kind::Question;
        message.text = tr("The file %1 is saved in xml format, but there is also a model file %2.")
                           .arg(source.fileName, modelFile);
        message.informativeText
            = tr("Should the model file be replaced by the content of the xml file?");
        message.answers = { Yes, No };
        message.harmlessAnswer = No;
    }
    if (message.show() != No && BinaryExporter().saveFile(modelFile, source.uris.constFirst()))
        source.fileName = modelFile;
}

ProjectModelNodeModel *ModelLoader::addToProject(const Source &source)
{
    const QString displayName = QFileInfo(source.fileName).fileName();
    if (source.state != Source::State::Loaded) {
        return m_pProject->addUnloadedModel(
            int(m_pProject->listedModels().size()),
            std::make_unique<ProjectModelNodeModel>(displayName, source.listedName, QString()));
    }
    auto model = std::make_unique<ProjectModelNodeModel>(displayName, source.fileName,
                                                         source.uris.constFirst());
    model->setIncomplete(isIncomplete(source));
    QMap<QString, QString> variables;
    if (m_pProject->isStandardModel(source.fileName, variables))
        return m_pProject->addStandardModel(std::move(model));
    ProjectModelNodeModel *added = m_pProject->addModel(std::move(model));
    if (added)
        ProjectModel::lockInstalledModel(added);
    return added;
}
