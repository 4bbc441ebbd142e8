/*
 * Loads the models that a project file lists and enters them into the project. load() first reads
 * the namespaces of each file, then sorts the files so that needed ones come before those that
 * build on them, reads them one by one, connects the references between them, and last adds
 * entries in the order of the list. The sources are shared by these steps and carry their state
 * along; pointers to them are taken once the list is complete, so it must not grow after that. A
 * step that returns false ends the loading, while a missing or removed file does not.
 */
#include "modelloader.h"

#include "core/batchmode.h"
#include "core/filepaths.h"
#include "core/namespaceglobals.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "nodes/awaitedreferences.h"
#include "nodes/nodesofmodel.h"
#include "nodes/zuvidenode.h"
#include "nodeset/abstractxmlreader.h"
#include "project/nodesetconversion.h"
#include "project/projectmodel.h"

#include <QFileInfo>

#include <algorithm>

using namespace Qt::StringLiterals;

// One file of the project on its way through load(), which fills in the members step by step.
struct ModelLoader::Source
{
    enum class State {
        Waiting,
        Loaded,
        Missing, ///< stays in the project file
        Removed
    };

    QString listedName;
    QString fileName;
    std::unique_ptr<AbstractImporter> reader = nullptr;
    // The file's own namespaces; once it is loaded, the first is the main one that stands for the
    // model.
    QStringList uris = {};
    /// Those of other models, whether the file uses them or not.
    QStringList namedUris = {};
    QStringList neededUris = {};
    State state = State::Waiting;
    // Goes to the project entry, where completeLoadedModels() looks for it.
    bool hasLostReferences = false;
};

namespace {

/// Old projects name official models by files that are called otherwise today. A file of the user's
/// own stays what it is.
QString currentFile(const QString &listedName)
{
    if (QFileInfo::exists(listedName)
        && FilePaths::pathBelow(FilePaths::installedModels(), listedName).isEmpty())
        return listedName;
    // Tried from top to bottom, so a .ua file is preferred to an .xml file for the same old name.
    static constexpr std::pair<QLatin1StringView, QLatin1StringView> newEnds[]{
        { "Opc.Ua.NodeSet.xml"_L1, "Opc.Ua.NodeSet2.ua"_L1 },
        { "Opc.Ua.NodeSet.xml"_L1, "Opc.Ua.NodeSet2.xml"_L1 },
        { "Opc.Ua.NodeSet.ua"_L1, "Opc.Ua.NodeSet2.ua"_L1 },
        { "Opc.Ua.NodeSet2.xml"_L1, "Opc.Ua.NodeSet2.ua"_L1 },
        { "Opc.Ua.Di.NodeSet.xml"_L1, "Opc.Ua.Di.NodeSet2.ua"_L1 },
        { "Opc.Ua.Di.NodeSet.xml"_L1, "Opc.Ua.Di.NodeSet2.xml"_L1 },
        { "Opc.Ua.Di.NodeSet.ua"_L1, "Opc.Ua.Di.NodeSet2.ua"_L1 },
        { "Opc.Ua.Di.NodeSet2.xml"_L1, "Opc.Ua.Di.NodeSet2.ua"_L1 },
        { "Opc.Ua.PLCopen.NodeSet.xml"_L1, "Opc.Ua.PLCopen.NodeSet.ua"_L1 },
        { "Opc.Ua.PLCopen.NodeSet2.xml"_L1, "Opc.Ua.PLCopen.NodeSet2.ua"_L1 },
    };
    for (const auto &[oldEnd, newEnd] : newEnds) {
        if (!listedName.endsWith(oldEnd))
            continue;
        // For a listed dir/Opc.Ua.NodeSet.ua the end is cut off and dir/Opc.Ua.NodeSet2.ua is
        // tried. If no candidate exists, the listed name stays.
        if (QString path = listedName.chopped(oldEnd.size()) + newEnd; QFileInfo::exists(path))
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
        // isListed() compares this path, so two listed names that lead to the same file give one
        // source.
        const QString file = currentFile(name);
        if (!NodeSetConversion::isNodeSet(file) && !file.endsWith(".ua"_L1, Qt::CaseInsensitive))
            m_pProject->addIgnoredFile(name);
        else if (!isListed(file))
            m_lstSources.push_back({ .listedName = name, .fileName = file });
    }
    for (Source &source : m_lstSources) {
        if (!readNamespaces(source))
            return false;
    }
    QList<Source *> order;
    for (Source &source : m_lstSources)
        appendWithNeeds(source, order);
    for (; !order.isEmpty(); order.removeFirst()) {
        // Done again before each file, for those that are still to be read, as each file names
        // namespaces of its own.
        reserveNamespaces(order);
        if (!readModel(*order.constFirst()))
            return false;
    }
    if (!checkNamespaces())
        return false;

    AwaitedReferences::connect(); // some models need each other
    for (Source &source : m_lstSources) {
        if (source.state == Source::State::Removed)
            continue;
        // The order matters: checkReferences() still has to see the file that was read, and
        // convert() may change the name that addToProject() enters.
        checkReferences(source);
        convert(source);
        ProjectModelNodeModel *model = addToProject(source);
        // Under both names, so that model() finds the entry by what the project lists and by what
        // was loaded.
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
    // A file listed as XML may have been replaced by the model file beside it, so that is tried
    // before the renamed official files.
    const QString modelFile = NodeSetConversion::modelFileBeside(fileName);
    return m_mapModels.value(modelFile, m_mapModels.value(currentFile(fileName)));
}

ProjectModelNodeModel *ModelLoader::modelAt(int position) const
{
    const bool exists = position >= 0 && position < int(m_lstSources.size());
    // Positions count the sources, without ignored or repeated files. A removed one has no entry
    // and gives null.
    return exists ? m_mapModels.value(m_lstSources[position].listedName) : nullptr;
}

void ModelLoader::lockIncompleteModels() const
{
    for (ProjectModelNodeModel *model : m_pProject->models())
        ProjectModel::lockIncompleteModel(model);
}

/// The readers keep the files open for readModel().
bool ModelLoader::readNamespaces(Source &source)
{
    if (!QFileInfo::exists(source.fileName)) {
        askAboutMissing(source);
        return true;
    }
    source.reader = AbstractImporter::createReader(source.fileName);
    if (!source.reader)
        return leaveOut(source);
    source.reader->readNamespaceUris(source.fileName, source.uris, source.namedUris);
    // The first namespace stands for the model later on, so a file without one is treated like an
    // unreadable one.
    if (source.uris.isEmpty() || source.uris.first().isEmpty())
        return leaveOut(source);
    source.neededUris = source.reader->requiredNamespaceUris(source.fileName);
    return true;
}

QList<ModelLoader::Source *> ModelLoader::neededSources(const Source &source)
{
    QList<Source *> sources;
    for (const QString &uri : source.neededUris) {
        // The first file that defines the namespace is taken. A file that does not exist has no
        // namespaces here and is not found.
        const auto needed = std::ranges::find_if(
            m_lstSources, [&](const Source &other) { return other.uris.contains(uri); });
        if (needed != m_lstSources.end())
            sources.append(&*needed);
    }
    return sources;
}

bool ModelLoader::buildsOn(const Source &source, const Source &other)
{
    // The list grows while it is walked, and contains() keeps circles from running forever. If A
    // needs B and B needs C, starting at A gives A, B, C, so A builds on C; a source also counts
    // as building on itself.
    QList<const Source *> reached{ &source };
    for (qsizetype i = 0; i < reached.size(); ++i) {
        for (const Source *needed : neededSources(*reached.at(i))) {
            if (!reached.contains(needed))
                reached.append(needed);
        }
    }
    return reached.contains(&other);
}

/// Models that need each other stay in the order of the list.
void ModelLoader::appendWithNeeds(Source &source, QList<Source *> &order)
{
    if (source.state != Source::State::Waiting || order.contains(&source))
        return;
    for (Source *needed : neededSources(source)) {
        // Addresses follow the order of the list. If A and B need each other and A is listed
        // first, A skips B, as B builds on A, and is appended; B then finds A in place. A file
        // that needs itself is skipped in the same way.
        const bool isListedEarlier = needed < &source;
        if (isListedEarlier || !buildsOn(*needed, source))
            appendWithNeeds(*needed, order);
    }
    order.append(&source);
}

/// Reading the first file gives an index to every namespace that it names. A model must not get one
/// below those that it builds on: its model file could not hold what it has from them. Those that
/// the project lacks count, too.
void ModelLoader::reserveNamespaces(const QList<Source *> &order)
{
    const QStringList &named = order.constFirst()->namedUris;
    const auto isNamed = [&named](const QString &uri) { return named.contains(uri); };
    QStringList uris{ NamespaceGlobals::OPC_UA };
    qsizetype count = 0;
    // Everything up to the last file that the first one names is reserved, the files between
    // included, since later ones may build on them.
    for (const Source *source : order) {
        uris += source->uris;
        if (std::ranges::any_of(source->uris, isNamed))
            count = uris.size();
    }
    QStringList lacking = named;
    lacking.removeIf([&uris](const QString &uri) { return uris.contains(uri); });
    // If the files to read are A, B, C and D, and A names C and an X that none defines, an empty
    // table gets the base namespace at 0, X at 1, then A, B and C at 2 to 4. D waits for its turn.
    // Namespaces that have an index keep it, such as those of files already read, which also turn
    // up among the lacking.
    for (const QString &uri : uris.first(1) + lacking + uris.first(count)) {
        if (UaNodeId::namespaceIndex(uri) < 0)
            UaNodeId::createNamespaces(uri);
    }
}

bool ModelLoader::readModel(Source &source)
{
    // Saving the model would write both files.
    if (std::ranges::all_of(source.uris, [this](const QString &uri) { return isLoaded(uri); })) {
        // Missing keeps the file as an unloaded entry, and the rest is still loaded. A file that
        // defines at least one new namespace does not end up here.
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
    // The main namespace moves to the front, as constFirst() is taken for the model from here on:
    // with b as the main one, the list a, b becomes b, a.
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
    // Cancel gives false, which ends the whole loading.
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
    // Files are counted here, not the namespaces that they define.
    const auto models = std::ranges::count(m_lstSources, Source::State::Loaded, &Source::state);
    const int namespaces = UaNodeId::namespaceNumber();
    if (namespaces <= models)
        return true;
    QStringList unused;
    for (int index = 0; index < namespaces; ++index) {
        if (!hasNodes(index))
            unused.append(UaNodeId::namespaceUri(quint16(index)));
    }
    // With 3 files and 5 namespaces, two unused ones leave 3, and loading goes on with an entry in
    // the log; with only one unused, 4 used namespaces stand against 3 files and loading stops.
    if (models < namespaces - unused.size()) {
        Trace::writeLine(u"More namespaces than models are defined. Aborted."_s, Trace::Error);
        return false;
    }
    for (const QString &uri : std::as_const(unused))
        Trace::writeLine(u"Namespace %1 is defined but not used."_s.arg(uri), Trace::Info);
    Trace::writeLine(u"More namespaces than models are defined. Check for manual resolving."_s,
                     Trace::Error);
    return true;
}

bool ModelLoader::isListed(const QString &fileName) const
{
    return std::ranges::find(m_lstSources, fileName, &Source::fileName) != m_lstSources.end();
}

bool ModelLoader::isIncomplete(const Source &source) const
{
    // A namespace can also be lacking because no listed file defines it. That alone does not make
    // the model incomplete: some file must have dropped out, too.
    const bool anyMissing = std::ranges::any_of(m_lstSources, [](const Source &other) {
        return other.state == Source::State::Missing || other.state == Source::State::Removed;
    });
    return anyMissing && !lackingUris(source).isEmpty();
}

QStringList ModelLoader::lackingUris(const Source &source) const
{
    QStringList uris = source.neededUris;
    uris.removeIf([this](const QString &uri) { return isLoaded(uri); });
    return uris;
}

/// Goes on without the references to models that are not in the project.
void ModelLoader::checkReferences(Source &source)
{
    const QStringList uris = lackingUris(source);
    if (source.state != Source::State::Loaded || uris.isEmpty())
        return;
    QList<quint16> lacking;
    for (const QString &uri : uris)
        lacking.append(quint16(UaNodeId::namespaceIndex(uri)));
    const auto index = quint16(UaNodeId::namespaceIndex(source.uris.constFirst()));
    // A model file also lists the namespaces of mere names, which need no model.
    if (!AwaitedReferences::giveUp(index, lacking)
        && !NodeSetConversion::isNodeSet(source.fileName))
        return;
    source.hasLostReferences = true;
    Trace::writeLine(
        tr("Model %1 builds on %2. Without that in the project, its references to it are left out.")
            .arg(source.fileName, uris.join(", "_L1)),
        Trace::Error);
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
    if (source.state != Source::State::Loaded || !NodeSetConversion::isNodeSet(source.fileName)
        || BatchMode::isActive() || source.uris.size() > 1 || !lackingUris(source).isEmpty())
        return;
    // If the model file is a source of its own or the conversion fails, the node set stays the
    // model's file.
    const QString modelFile = NodeSetConversion::modelFileBeside(source.fileName);
    if (isListed(modelFile)
        || !NodeSetConversion::convert(source.fileName, source.uris.constFirst()))
        return;
    source.fileName = modelFile;
}

ProjectModelNodeModel *ModelLoader::addToProject(const Source &source)
{
    const QString displayName = QFileInfo(source.fileName).fileName();
    // An unloaded entry carries the name as the project lists it, not that of a renamed file, and
    // goes to the end of the listed models, which keeps their order.
    if (source.state != Source::State::Loaded) {
        return m_pProject->addUnloadedModel(
            int(m_pProject->listedModels().size()),
            std::make_unique<ProjectModelNodeModel>(displayName, source.listedName, QString()));
    }
    auto model = std::make_unique<ProjectModelNodeModel>(displayName, source.fileName,
                                                         source.uris.constFirst());
    model->setLostReferences(source.hasLostReferences);
    if (isIncomplete(source))
        model->setLackingUris(lackingUris(source));
    QMap<QString, QString> variables;
    if (m_pProject->isStandardModel(source.fileName, variables))
        return m_pProject->addStandardModel(std::move(model));
    ProjectModelNodeModel *added = m_pProject->addModel(std::move(model));
    if (added)
        ProjectModel::lockInstalledModel(added);
    return added;
}
