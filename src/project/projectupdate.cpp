#include "projectupdate.h"

#include "core/openproject.h"
#include "core/progress.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "modelfiles/abstractimporter.h"
#include "modelfiles/importerutils.h"
#include "nodes/categoryfactory.h"
#include "nodes/modelnodes.h"
#include "nodes/renumbering.h"
#include "nodes/uadatatype.h"
#include "project/keptreferences.h"
#include "services/modeldependencies.h"
#include "services/modelextensions.h"
#include "services/modifiednamespaces.h"

#include <QSet>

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

/// Why the file can't take the place of the model; empty when it can.
QString refusalOf(quint16 index, const QString &fileName, AbstractImporter *reader)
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

    others.removeIf([](const QString &uri) { return UaNodeId::namespaceIndex(uri) >= 0; });
    if (others.isEmpty())
        return {};
    return u"%1 Model is depending on namespaces that are not imported yet:"_s.arg(base) + u'\n'
        + others.join(u'\n');
}

/// Null after telling the user why the file is refused.
std::unique_ptr<AbstractImporter> createImporter(quint16 index, const QString &fileName)
{
    std::unique_ptr<AbstractImporter> reader(AbstractImporter::createReader(fileName));
    const QString refusal = refusalOf(index, fileName, reader.get());
    if (refusal.isEmpty())
        return reader;
    showError(refusal);
    return nullptr;
}

/// The nodes of other models below which the model's nodes stand.
void addParents(quint16 index, Parents &parents)
{
    for (const ZuVideNode *node : modelNodes(index)) {
        for (const QPointer<UaReference> &reference : node->references()) {
            if (reference && reference->target() == node && reference->source()
                && reference->sourceNodeId().namespaceIndex() != index
                && reference->createsAddressSpace()) {
                parents.insert(reference->sourceNodeId(), true);
            }
        }
    }
}

/// With what is kept for the model besides its nodes.
void deleteModelNodes(quint16 index)
{
    QList<UaNodeId> ids;
    for (const ZuVideNode *node : modelNodes(index))
        ids.append(node->nodeId());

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

/// A model that fails to load leaves no nodes.
bool readModel(AbstractImporter *reader, const QString &fileName)
{
    Trace::writeLine(u"Loading model %1 ..."_s.arg(fileName), Trace::Info);
    const bool loaded = reader->readFile(fileName);
    const QString result = loaded ? u"Model %1 loaded."_s : u"Loading model %1 failed."_s;
    Trace::writeLine(result.arg(fileName), Trace::Info);
    return loaded;
}

/// For a model that lost what it builds on. Always false.
bool leaveOut(quint16 index)
{
    ModifiedNamespaces::createInstance()->namespaceSaved(index);
    Trace::writeLine(u"Model %1 is not loaded either: it builds on the others."_s.arg(
                         UaNodeId::namespaceUri(index)),
                     Trace::Error);
    return false;
}

/// Loads the model from its file in the project.
bool reloadModel(quint16 index)
{
    const QString uri = UaNodeId::namespaceUri(index);
    const QString fileName
        = OpenProject::current() ? OpenProject::current()->modelFile(uri) : QString();
    const std::unique_ptr<AbstractImporter> reader(AbstractImporter::createReader(fileName));
    const QString refusal = refusalOf(index, fileName, reader.get());
    const bool loaded = refusal.isEmpty() && readModel(reader.get(), fileName);
    // What is left of a model that can't be loaded must not be written over its file.
    ModifiedNamespaces::createInstance()->namespaceSaved(index);
    if (!loaded) {
        showError(
            u"The model %1 is not loaded any more. Its file was left as it is. Open the project "
            "again once the file is in order. %2"_s.arg(uri, refusal)
                .trimmed());
    }
    return loaded;
}

/// Reads the file in place of the model; when that fails, the model's own file again.
bool replaceModel(quint16 index, AbstractImporter *reader, const QString &fileName)
{
    if (!readModel(reader, fileName))
        return reloadModel(index);
    ModifiedNamespaces::createInstance()->namespaceMofified(index);
    return true;
}

/// Takes leave of a model in the others: their files must not name it any more, and their nodes
/// keep the names that they have from it.
void releaseModel(quint16 index)
{
    ModifiedNamespaceList changed;
    for (const ZuVideNode *node : modelNodes(index))
        ModelDependencies::addReferringModels(node, changed);
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes()) {
        const quint16 own = node ? node->nodeId().namespaceIndex() : index;
        if (own == index || node->browseName().namespaceIndex() != index)
            continue;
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
    QList<quint16> reloaded = higher;
    reloaded.removeAll(index);
    std::ranges::sort(reloaded);
    const QList<quint16> replaced = QList<quint16>{ index } + reloaded;

    KeptReferences kept;
    kept.remember(replaced);
    Parents parents;
    for (const quint16 model : replaced) {
        addParents(model, parents);
        deleteModelNodes(model);
    }

    bool allLoaded = replaceModel(index, reader.get(), fileName);
    for (const quint16 model : std::as_const(reloaded))
        allLoaded = allLoaded ? reloadModel(model) : leaveOut(model);
    // A model that could not be read may come back: no file gives up its references to it yet.
    const ModifiedNamespaceList losers = kept.restore();
    if (allLoaded)
        ModifiedNamespaces::createInstance()->namespacesModified(losers);
    for (const quint16 model : replaced)
        ImporterUtils::removeIncompleteReferences(model);
    addParents(index, parents);
    return parents.keys();
}

QList<UaNodeId> ProjectUpdate::removeModel(quint16 index)
{
    Parents parents;
    addParents(index, parents);
    releaseModel(index);
    deleteModelNodes(index);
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
