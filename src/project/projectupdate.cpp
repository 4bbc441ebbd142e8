#include "projectupdate.h"

#include "core/knownfiles.h"
#include "core/openproject.h"
#include "core/progress.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "modelfiles/abstractimporter.h"
#include "modelfiles/importerutils.h"
#include "nodes/awaitedreferences.h"
#include "nodes/categoryfactory.h"
#include "nodes/forwardreferences.h"
#include "nodes/leaders.h"
#include "nodes/nodesofmodel.h"
#include "nodes/placeholders.h"
#include "nodes/renumbering.h"
#include "nodes/supertypes.h"
#include "nodes/uadatatype.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "services/datatypes/datatypelayouts.h"
#include "services/instances/givenreferences.h"
#include "services/instances/inheritedrecord.h"
#include "services/models/editablemodel.h"
#include "services/models/modeldependencies.h"
#include "services/models/modelextensions.h"
#include "services/models/modifiednamespaces.h"
#include "services/models/storingmodel.h"
#include "services/values/valuefit.h"
#include "services/values/variableshape.h"

#include <algorithm>
#include <memory>

using namespace Qt::StringLiterals;

ProjectUpdate *ProjectUpdate::s_pInstance = nullptr;

namespace {

using Parents = QMap<UaNodeId, bool>;

void showError(const QString &text)
{
    Trace::writeLine(text, Trace::Error);
    UserMessage::showError(u"Could not import model"_s, text);
}

/// Why the file can't take the place of the model; empty when it can. The missing models are in the
/// namespace table and not loaded.
QString refusalOf(quint16 index, const QString &fileName, AbstractImporter *reader,
                  const QStringList &missing = {})
{
    const QString base = u"Could not import model file."_s;
    if (!reader)
        return u"%1 Model %2 invalid."_s.arg(base, fileName);

    QStringList uris;
    QStringList others;
    reader->readNamespaceUris(fileName, uris, others);
    if (uris.size() > 1)
        return u"%1 File %2 is defining more than one namespace."_s.arg(base, fileName);
    if (uris.isEmpty() || uris.first().isEmpty())
        return u"%1 File %2 does not define a namespace."_s.arg(base, fileName);
    if (uris.first() != UaNodeId::namespaceUri(index)) {
        return u"%1 NamespaceUris do not match (%2 != %3)"_s.arg(base, uris.first(),
                                                                 UaNodeId::namespaceUri(index));
    }

    others.removeIf([&missing](const QString &uri) {
        return UaNodeId::namespaceIndex(uri) >= 0 && !missing.contains(uri);
    });
    if (others.isEmpty())
        return {};
    return u"%1 Model is depending on namespaces that are not imported yet:"_s.arg(base) + u'\n'
        + others.join(u'\n');
}

/// A model file can't hold what it has from higher models: it would be gone when the project is
/// opened again. Empty when the file needs none of them.
QString refusalOfHigherModels(quint16 index, QStringList needed)
{
    needed.removeIf([index](const QString &uri) { return UaNodeId::namespaceIndex(uri) < index; });
    if (needed.isEmpty())
        return {};
    return u"Could not import model file. It builds on models with a higher NamespaceIndex:\n%1\n"
           "Remove these and add them again with the NamespaceIndex %2. Or replace the file of the "
           "model outside of this program, and open the project again."_s.arg(
               needed.join(u'\n'), QString::number(index));
}

/// Null after telling the user why the file is refused.
std::unique_ptr<AbstractImporter> createImporter(quint16 index, const QString &fileName)
{
    std::unique_ptr<AbstractImporter> reader(AbstractImporter::createReader(fileName));
    QString refusal = refusalOf(index, fileName, reader.get());
    if (refusal.isEmpty())
        refusal = refusalOfHigherModels(index, reader->requiredNamespaceUris(fileName));
    if (refusal.isEmpty())
        return reader;
    showError(refusal);
    return nullptr;
}

/// The nodes of other models below which the model's nodes stand.
void addParents(quint16 index, Parents &parents)
{
    for (const ZuVideNode *node : nodesOfModel(index)) {
        for (const QPointer<UaReference> &reference : node->references()) {
            if (reference && reference->target() == node && reference->source()
                && reference->sourceNodeId().namespaceIndex() != index
                && reference->createsAddressSpace()) {
                parents.insert(reference->sourceNodeId(), true);
            }
        }
    }
}

/// A node would take its children and its instances in other models with it.
void unlinkOtherModels(const ZuVideNode *node)
{
    for (const QPointer<InternalReference> &link : node->internalReferences()) {
        if (link && link->sourceNodeId().namespaceIndex() != node->nodeId().namespaceIndex())
            delete link;
    }
}

/// With what is kept for the model besides its nodes.
void removeModelNodesInternal(quint16 index)
{
    AwaitedReferences::keepWithout(index);
    QList<UaNodeId> ids;
    for (const ZuVideNode *node : nodesOfModel(index)) {
        ids.append(node->nodeId());
        unlinkOtherModels(node);
    }

    Progress progress(u"Deleting nodes"_s, int(ids.size()));
    for (qsizetype i = 0; i < ids.size(); ++i) {
        delete ZuVideNode::findNode(ids.at(i)); // gone already when it stood below another one
        progress.setValue(int(ids.size() - i));
    }
    UaDataType::ms_lstNamespaces.removeAll(UaNodeId::namespaceUri(index));
    ModelExtensions::deleteExtensions(index);
    ModelExtensions::deleteNodeAccessInfo(index);
    Trace::writeLine(
        u"Model %1 (%2) removed. %3 nodes deleted."_s.arg(
            QString::number(index), UaNodeId::namespaceUri(index), QString::number(ids.size())),
        Trace::Info);
}

/// What is no part of another node, by name.
QMultiMap<QString, UaNodeId> typesAndObjects(quint16 index)
{
    QMultiMap<QString, UaNodeId> names;
    for (const ZuVideNode *node : nodesOfModel(index)) {
        if (!node->hasModelParent())
            names.insert(node->browseName().name(), node->nodeId());
    }
    return names;
}

/// The user may have added what the new file lacks, and it goes with the next save.
void writeWhatIsGone(quint16 index, const QMultiMap<QString, UaNodeId> &former)
{
    const QMultiMap<QString, UaNodeId> present = typesAndObjects(index);
    QStringList names = former.uniqueKeys();
    names.removeIf([&](const QString &name) {
        const auto isPartNow = [&name](const UaNodeId &id) {
            const ZuVideNode *node = ZuVideNode::findNode(id);
            return node && node->browseName().name() == name && !standsInType(node);
        };
        return present.contains(name) || std::ranges::all_of(former.values(name), isPartNow);
    });
    Trace::writeList(u"No longer in model %1"_s.arg(index), names, Trace::Info);
}

/// A model that fails to load leaves no nodes.
bool loadModel(AbstractImporter *reader, const QString &fileName)
{
    Trace::writeLine(u"Loading model %1 ..."_s.arg(fileName), Trace::Info);
    const bool loaded = reader->readFile(fileName);
    const QString result = loaded ? u"Model %1 loaded."_s : u"Loading model %1 failed."_s;
    Trace::writeLine(result.arg(fileName), Trace::Info);
    return loaded;
}

/// Loads the model from its file in the project, unless that names one of the missing models.
bool reloadModel(quint16 index, const QStringList &missing)
{
    const OpenProject *project = OpenProject::current();
    const QString fileName
        = project ? project->modelFile(UaNodeId::namespaceUri(index)) : QString();
    const std::unique_ptr<AbstractImporter> reader(AbstractImporter::createReader(fileName));
    const QString refusal = refusalOf(index, fileName, reader.get(), missing);
    Trace::writeLine(!refusal.isEmpty(), refusal, Trace::Error);
    const bool loaded = refusal.isEmpty() && loadModel(reader.get(), fileName);
    ModifiedNamespaces::createInstance()->namespaceSaved(index);
    return loaded;
}

/// Reads the new file for one of the models, and for the others, or when that fails, their own.
/// Returns the URIs of those that are not loaded afterwards.
QStringList loadModels(const QList<quint16> &models, quint16 index, AbstractImporter *reader,
                       const QString &fileName)
{
    QStringList missing;
    for (const quint16 model : models) {
        if (model == index && missing.isEmpty() && loadModel(reader, fileName))
            ModifiedNamespaces::createInstance()->namespaceMofified(index);
        else if (!reloadModel(model, missing))
            missing.append(UaNodeId::namespaceUri(model));
    }
    return missing;
}

/// What leads from the models to higher ones that stay waits for the new nodes: only the files of
/// those hold it, and they are not read again.
void keepReferences(const QList<quint16> &replaced)
{
    const auto keep = [&replaced](const auto &references) {
        for (const auto &reference : references) {
            if (!reference)
                continue;
            const UaNodeId source = reference->sourceNodeId();
            const UaNodeId target = reference->targetNodeId();
            if (!replaced.contains(storingModel(source, target)) && !isStandIn(reference))
                AwaitedReferences::add(source, target, reference->referenceType());
        }
    };
    for (const quint16 index : replaced) {
        for (const ZuVideNode *node : nodesOfModel(index)) {
            keep(node->references());
            keep(node->internalReferences());
        }
    }
}

/// For copies in other models, what their declarations in the model follow.
using FartherDeclarations = QMap<UaNodeId, QList<UaNodeId>>;

FartherDeclarations fartherDeclarations(quint16 index)
{
    const auto isPlaceholder
        = [](const ZuVideNode *node) { return Placeholders::isRule(node->modellingRule()); };
    FartherDeclarations declarations;
    for (const ZuVideNode *declaration : nodesOfModel(index)) {
        QList<UaNodeId> ids;
        for (const ZuVideNode *leader : leadersOf(declaration)) {
            if (isPlaceholder(leader) == isPlaceholder(declaration)) // else it never had that name
                ids.append(leader->nodeId());
        }
        if (ids.isEmpty())
            continue;
        for (const QPointer<ZuVideNode> &copy : declaration->similarNodes()) {
            if (copy->nodeId().namespaceIndex() != index)
                declarations.insert(copy->nodeId(), ids);
        }
    }
    return declarations;
}

/// Whether the copy keeps its class, type and value there.
bool mayStandFor(const ZuVideNode *copy, const ZuVideNode *declaration)
{
    return copy->nodeClass() == declaration->nodeClass()
        && typeFits(copy->typeDefinitionId(), declaration->typeDefinitionId())
        && !losesValue(copy, ValueShape::of(copy).within(ValueShape::of(declaration)));
}

/// Files often number what a type repeats of another one by its path. After that other one has
/// renamed a part, a copy finds its new name only there.
void followRenamed(const FartherDeclarations &declarations, ModifiedNamespaceList &changed)
{
    for (const auto &[id, leaders] : declarations.asKeyValueRange()) {
        ZuVideNode *copy = ZuVideNode::findNode(id);
        if (!copy || copy->instanceDeclarationNode())
            continue;
        const auto isThere = [](const UaNodeId &leader) { return ZuVideNode::findNode(leader); };
        const auto leader = std::ranges::find_if(leaders, isThere);
        ZuVideNode *declaration = leader == leaders.end() ? nullptr : ZuVideNode::findNode(*leader);
        if (!declaration || declaration->browseName() == copy->browseName())
            continue; // it has its place by its name, or waits for one
        const ZuVideNode *type = declaration->modelParent();
        if (type && forwardTarget(type, BaseNodeId::Aggregates, copy->browseName()))
            continue; // that has a part of the former name, too
        if (!mayStandFor(copy, declaration))
            continue; // another one got its NodeId
        copy->setInstanceDeclarationNode(declaration);
        if (isInEditableModel(copy))
            changed.addNamespace(id.namespaceIndex());
    }
}

/// The highest of the models that get content which the program has neither read nor written for
/// them last; 0 when there is none.
quint16 highestForeign(const QList<quint16> &replaced, quint16 index, const QString &fileName)
{
    const OpenProject *project = OpenProject::current();
    quint16 highest = 0;
    for (const quint16 model : replaced) {
        const QString own = project ? project->modelFile(UaNodeId::namespaceUri(model)) : QString();
        const QByteArray content = KnownFiles::currentHash(model == index ? fileName : own);
        if (!content.isEmpty() && content != KnownFiles::knownHash(own))
            highest = model;
    }
    return highest;
}

/// The data types by which the files go that are read again: those of the model, and of others with
/// unsaved changes, which stay as they are. A foreign file goes by none that were saved here.
ModifiedNamespaces::SavedLayouts savedLayouts(quint16 index, const QList<quint16> &replaced,
                                              quint16 foreign)
{
    ModifiedNamespaces::createInstance()->forgetLayoutsBelow(foreign);
    DataTypeLayouts::keep(index);
    ModifiedNamespaces::SavedLayouts layouts = ModifiedNamespaces::getInstance()->savedLayouts();
    layouts.removeIf(
        [&](const auto &entry) { return entry.key() != index && replaced.contains(entry.key()); });
    return layouts;
}

void followDataTypes(const ModifiedNamespaces::SavedLayouts &layouts, quint16 index,
                     const QList<quint16> &replaced, quint16 foreign,
                     ModifiedNamespaceList &changed)
{
    for (const auto &[model, saved] : layouts.asKeyValueRange()) {
        saved->updateValues(changed, model == index ? QList<quint16>() : replaced);
        // When no value had to follow, the files go by the new data types as well. Of other models,
        // that is known only for the files that were read again.
        const bool isNeeded = model != index || !changed.namespaces().isEmpty();
        if (isNeeded && model >= foreign) // the files above are as before
            ModifiedNamespaces::getInstance()->keepLayouts(model, saved->completed());
    }
}

/// Connects what has waited. A reference whose type is gone now waits in its turn.
void connectModels()
{
    AwaitedReferences::connect();
    for (int index = 0; index < UaNodeId::namespaceNumber(); ++index)
        ImporterUtils::removeIncompleteReferences(quint16(index));
    completeLoadedModels();
}

bool waitsForAny(quint16 index, const QStringList &missing)
{
    return std::ranges::any_of(
        AwaitedReferences::ofModel(index), [&missing](const AwaitedReference &awaited) {
            return missing.contains(UaNodeId::namespaceUri(awaited.otherId.namespaceIndex()));
        });
}

/// Nothing may be written over the files of models that could not be read, nor over those that
/// refer to them, unless these have changes to save.
void protectFiles(const QStringList &missing)
{
    ModelLocking *locking = ModelLocking::createInstace();
    for (const QString &uri : missing)
        locking->setPermanentlyLockedModel(quint16(UaNodeId::namespaceIndex(uri)));
    for (int number = 0; number < UaNodeId::namespaceNumber(); ++number) {
        const auto index = quint16(number);
        if (ModifiedNamespaces::createInstance()->isNamespaceModified(index)
            || !waitsForAny(index, missing))
            continue;
        locking->setPermanentlyLockedModel(index);
        Trace::writeLine(u"Model %1 is locked until the project is opened again: models that it "
                         "refers to are not loaded."_s.arg(UaNodeId::namespaceUri(index)),
                         Trace::Error);
    }
    showError(u"These models are not loaded any more. Their files were left as they are. Open the "
              "project again once the files are in order.\n"_s
              + missing.join(u'\n'));
}

/// Takes leave of a model in the others: their files must not name it any more, and their nodes
/// keep the names that they have from it.
void releaseModel(quint16 index)
{
    ModifiedNamespaceList changed;
    for (const quint16 model : ModelDependencies::referringModels(index)) {
        AwaitedReferences::giveUp(model, { index });
        changed.addNamespace(model);
    }
    for (ZuVideNode *node : ModelDependencies::nodesWithNamesIn(index)) {
        const quint16 own = node->nodeId().namespaceIndex();
        const QString symbolicName = node->storedSymbolicName();
        node->setBrowseName(UaQualifiedName(node->browseName().name(), own));
        if (!symbolicName.isEmpty())
            node->setSymbolicName(symbolicName);
        changed.addNamespace(own);
    }
    ModifiedNamespaces::createInstance()->namespacesModified(changed);
}

/// The namespaces from one index on move up or down.
void moveNamespaces(quint16 first, int distance, QMap<quint16, quint16> newIndexes = {})
{
    for (int old = first; old + distance < UaNodeId::namespaceNumber(); ++old)
        newIndexes.insert(quint16(old), quint16(old + distance));
    ZuVideNode::changeNamespaceIndexes(newIndexes);
}

} // namespace

ProjectUpdate *ProjectUpdate::createInstance()
{
    if (!s_pInstance)
        s_pInstance = new ProjectUpdate;
    return s_pInstance;
}

void ProjectUpdate::deleteInstance()
{
    delete s_pInstance;
    s_pInstance = nullptr;
}

QList<UaNodeId> ProjectUpdate::updateModel(quint16 index, const QString &fileName)
{
    return updateModelAndReloadHigher(index, fileName, {});
}

QList<UaNodeId> ProjectUpdate::updateModelAndReloadHigher(quint16 index, const QString &fileName,
                                                          const QList<quint16> &higher)
{
    const std::unique_ptr<AbstractImporter> reader = createImporter(index, fileName);
    if (!reader)
        return {};

    // A model is read after those that it builds on: they have lower indexes.
    QList<quint16> replaced = higher;
    if (!replaced.contains(index))
        replaced.append(index);
    std::ranges::sort(replaced);
    if (!hasNodes(index)) // an earlier attempt may have left it so
        ModelLocking::createInstace()->removePermanentLock(index);

    const QMultiMap<QString, UaNodeId> former = typesAndObjects(index);
    const quint16 foreign = highestForeign(replaced, index, fileName);
    const ModifiedNamespaces::SavedLayouts layouts = savedLayouts(index, replaced, foreign);
    const GivenReferences given(index);
    const FartherDeclarations farther = fartherDeclarations(index);
    for (int other = index + 1; other < UaNodeId::namespaceNumber(); ++other) {
        if (!replaced.contains(other))
            InheritedRecord::renew(quint16(other));
    }
    keepReferences(replaced);
    Parents parents;
    for (const quint16 model : std::as_const(replaced)) {
        addParents(model, parents);
        removeModelNodesInternal(model);
    }

    const QStringList missing = loadModels(replaced, index, reader.get(), fileName);
    connectModels();
    ModifiedNamespaceList changed;
    followDataTypes(layouts, index, replaced, foreign, changed);
    followRenamed(farther, changed);
    InheritedRecord::handOut();
    given.update(changed);
    addParents(index, parents);

    ModifiedNamespaces::createInstance()->namespacesModified(changed);
    writeWhatIsGone(index, former);
    if (!missing.isEmpty())
        protectFiles(missing);
    return parents.keys();
}

QList<UaNodeId> ProjectUpdate::removeModel(quint16 index)
{
    Parents parents;
    addParents(index, parents);
    releaseModel(index);
    removeModelNodesInternal(index);
    UaNodeId::removeNamespace(UaNodeId::namespaceUri(index));
    CategoryFactory::createInstace()->namespaceRemoved(index);
    moveNamespaces(index + 1, -1, { { index, Renumbering::NoNamespace } });
    emit modelRemoved(index);
    return parents.keys();
}

bool ProjectUpdate::insertNamespace(quint16 index, const QString &uri)
{
    if (!UaNodeId::insertNamespace(index, uri))
        return false;
    emit modelInserted(index);
    CategoryFactory::createInstace()->namespaceInserted(index);
    moveNamespaces(index, 1);
    return true;
}

#include "moc_projectupdate.cpp"
