/*
 * Compares the state of the open models with what was noted after earlier steps and reports to the
 * journal what got worse. check() runs after each step and leaves the costly searches out while
 * the revision of the modified namespaces and the list of models stay the same. Exports to XML are
 * compared more rarely, for locked models and for those that count as saved. What is found just
 * after loading becomes the base for later checks, so only what a step brought about is a fault.
 */
#include "modelwatch.h"

#include "journal.h"
#include "nodes/nodeclasses.h"
#include "nodeset/xmlwriternewschema.h"
#include "project/modellocking.h"
#include "project/projectmodel.h"
#include "services/models/modifiednamespaces.h"
#include "services/models/storingmodel.h"
#include "services/values/nameddatatypes.h"
#include "support/filecontent.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace {

// An export check at step 120 makes the next one due at step 180.
constexpr int stepsBetweenExports = 60;

/// The nodes that are named and not there, each with one that names it.
QMap<QString, QString> missingNodes()
{
    // Keyed by the missing node, so one that several nodes name appears once, with the last of
    // them. The URI is in the key because the identifier alone may occur in several namespaces.
    QMap<QString, QString> missing;
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        if (!node || node->nodeId().namespaceIndex() == 0)
            continue;
        QList<UaNodeId> ids = namedDataTypes(node);
        for (const UaReference *reference : node->references())
            ids << reference->sourceNodeId() << reference->targetNodeId()
                << reference->referenceType();
        for (const UaNodeId &id : std::as_const(ids)) {
            if (!id.isNull() && !ZuVideNode::findNode(id)) {
                missing.insert(id.identifierString() + " of "_L1
                                   + UaNodeId::namespaceUri(id.namespaceIndex()),
                               node->nodeId().toString() + u' ' + node->symbolicName());
            }
        }
    }
    return missing;
}

/// A model is loaded before those above it, so its file cannot name anything of theirs.
QStringList usesOfHigherModels()
{
    QStringList faults;
    for (const ZuVideNode *node : ZuVideNode::allNodes()) {
        const quint16 own = node->nodeId().namespaceIndex();
        // Relies on a higher namespace index meaning a later loaded model: a node of model 2 with
        // a type of model 3 is a fault, the reverse is not.
        const auto check = [&](const char *what, quint16 used, quint16 user) {
            if (used > user)
                faults << u"%1 %2 has a %3 of the higher model %4"_s.arg(
                    node->nodeId().toString(), node->symbolicName(), QLatin1StringView(what),
                    QString::number(used));
        };
        if (own == 0)
            continue;
        check("name", node->browseName().namespaceIndex(), own);
        if (node->nodeClass() & NodeClasses::Instances)
            check("type", node->typeDefinitionId().namespaceIndex(), own);
        const ZuVideNode *above
            = node->nodeClass() & NodeClasses::Types ? node->superType() : node->modelParent();
        check("parent", above ? above->nodeId().namespaceIndex() : 0, own);
        for (const UaNodeId &id : namedDataTypes(node))
            check("data type", id.namespaceIndex(), own);
        // A reference is judged by the model that stores it, not by the node's own. One that model
        // 3 stores at a node of model 2 may have a reference type of model 3.
        for (const UaReference *reference : node->references())
            check("reference type", reference->referenceType().namespaceIndex(),
                  storingModel(reference));
    }
    return faults;
}

QStringList modelUris()
{
    QStringList uris;
    if (const ProjectModel *project = ProjectModel::current()) {
        for (const ProjectModelNodeModel *model : project->models())
            uris.append(model->namespaceUri());
    }
    return uris;
}

QString firstDifference(const QString &before, const QString &after)
{
    const QStringList old = before.split(u'\n');
    const QStringList now = after.split(u'\n');
    QString node;
    // Runs to the end of the longer text. value() gives an empty line beyond the end of the
    // shorter one, so added or missing lines at the end count as a difference too.
    for (qsizetype i = 0; i < std::max(old.size(), now.size()); ++i) {
        // Remembered so that the report can name the node around a line that says little by
        // itself. It comes before the comparison, as the node's own line may be the one that
        // differs.
        if (old.value(i).contains(" NodeId="_L1))
            node = old.at(i);
        if (old.value(i) != now.value(i) && !old.value(i).startsWith("<UANodeSet"_L1))
            return u"%1\n-%2\n+%3"_s.arg(node, old.mid(i, 3).join("\n-"_L1).left(600),
                                         now.mid(i, 3).join("\n+"_L1).left(600));
    }
    return {};
}

} // namespace

ModelWatch::ModelWatch(MainWindow *window, Journal &journal, const QString &scratchFile)
    : m_journal(journal)
    , m_strScratchFile(scratchFile)
    , m_sideEffects(window, journal)
    , m_forgottenMarks(journal)
{}

void ModelWatch::forget()
{
    // With no URIs known, the next check() finds other models than before. It then restarts the
    // tally and the side effects, and checkMissingNodes() takes what is missing as given.
    m_lstUris.clear();
    m_mapLocked.clear();
    m_mapSaved.clear();
    m_forgottenMarks.forget();
}

void ModelWatch::check()
{
    followLocks();
    const ModifiedNamespaces *modified = ModifiedNamespaces::getInstance();
    // Has to be asked before checkMissingNodes(), which replaces m_lstUris by the present list.
    const bool hasSameModels = modelUris() == m_lstUris;
    if (!hasSameModels || m_journal.hasLoadedModels())
        m_forgottenMarks.forget();
    m_forgottenMarks.check();
    // Without a new revision nothing was marked as changed, so the searches through all nodes can
    // wait.
    if (!modified || (modified->revision() == m_revision && hasSameModels))
        return m_sideEffects.skip();
    m_revision = modified->revision();
    if (hasSameModels) {
        m_tally.countChanges();
        m_sideEffects.check();
    } else {
        m_tally.restart();
        m_sideEffects.restart();
    }
    checkMissingNodes();
    // The new list is stored and the former one kept here, so that each use is reported when it
    // first appears and not again after every step.
    const QStringList known = std::exchange(m_lstUsesOfHigherModels, usesOfHigherModels());
    for (const QString &use : std::as_const(m_lstUsesOfHigherModels)) {
        if (hasSameModels && !known.contains(use)) // else it came with a file
            m_journal.fault(use);
    }
    // A model marked as modified may differ from its saved export. Those that remain in the map
    // count as unchanged, and checkExports() holds them to that.
    m_mapSaved.removeIf([modified](Exports::iterator model) {
        return modified->isNamespaceModified(quint16(UaNodeId::namespaceIndex(model.key())));
    });
}

bool ModelWatch::isExportDue() const
{
    return m_journal.steps() >= m_iLastExport + stepsBetweenExports;
}

bool ModelWatch::checkExports()
{
    checkNow();
    const QStringList uris = modelUris();
    return std::ranges::any_of(uris, [this](const QString &uri) {
        return m_mapSaved.contains(uri) && m_mapSaved.value(uri) != exported(uri);
    });
}

void ModelWatch::noteSavedModels()
{
    for (const QString &uri : modelUris()) {
        // Models already in the map keep their older export. Replacing it would hide a change that
        // came about without a mark.
        if (!m_mapSaved.contains(uri) && ProjectModel::current()->isWritableModel(uri))
            m_mapSaved.insert(uri, exported(uri));
    }
}

void ModelWatch::checkNow()
{
    checkMissingNodes();
    checkLockedModels();
}

void ModelWatch::checkMissingNodes()
{
    const QStringList uris = modelUris();
    // What a file lacks when it is loaded is nobody's fault.
    const bool isNewlyLoaded = std::ranges::any_of(
        uris, [this](const QString &uri) { return !m_lstUris.contains(uri); });
    m_lstUris = uris;
    const QMap<QString, QString> missing = missingNodes();
    for (auto it = missing.begin(); it != missing.end(); ++it) {
        if (!isNewlyLoaded && !m_setMissingNodes.contains(it.key()))
            m_journal.fault(u"%1 names the node %2, which is gone"_s.arg(it.value(), it.key()));
    }
    // Replaced rather than added to, so that a node that came back and is lost again is reported
    // again.
    m_setMissingNodes = QSet(missing.keyBegin(), missing.keyEnd());
}

void ModelWatch::checkLockedModels()
{
    m_iLastExport = m_journal.steps();
    for (auto it = m_mapLocked.begin(); it != m_mapLocked.end(); ++it) {
        const QString now = exported(it.key());
        if (const QString change = it->changeIn(now); !change.isEmpty()) {
            // The changed state becomes the new base, or the same change would be reported at each
            // later check.
            m_journal.fault(u"The locked model %1 changed: %2"_s.arg(it.key(), change));
            *it = LockedExport(it.key(), now);
        }
    }
}

ModelWatch::Exports ModelWatch::exportWritableModels() const
{
    Exports exports;
    for (const QString &uri : modelUris()) {
        if (ProjectModel::current()->isWritableModel(uri))
            exports.insert(uri, exported(uri));
    }
    return exports;
}

void ModelWatch::compareWith(const Exports &saved)
{
    // What was just loaded also becomes the base for checkExports(). Only writable models are in
    // it, so a saved one that is no longer writable is reported like one that is absent.
    const Exports loaded = m_mapSaved = exportWritableModels();
    for (auto it = saved.begin(); it != saved.end(); ++it) {
        if (!loaded.contains(it.key()))
            m_journal.fault(u"%1 was saved, and does not load completely"_s.arg(it.key()));
        else if (loaded.value(it.key()) != it.value())
            m_journal.fault(u"%1 is not what was saved:\n%2"_s.arg(
                it.key(), firstDifference(it.value(), loaded.value(it.key()))));
    }
}

void ModelWatch::followLocks()
{
    // Built anew, so unlocked models drop out and one that is locked again later gets a fresh
    // export. Those that stayed locked keep their old export; a new one here would cover up a
    // change.
    QMap<QString, LockedExport> locked;
    for (const quint16 index : ModelLocking::createInstace()->lockedModels()) {
        const QString uri = UaNodeId::namespaceUri(index);
        if (m_mapLocked.contains(uri))
            locked.insert(uri, m_mapLocked.value(uri));
        // One that was locked with unsaved changes gets its dictionaries mended when it is saved.
        else if (!ModifiedNamespaces::createInstance()->isNamespaceModified(index))
            locked.insert(uri, LockedExport(uri, exported(uri)));
    }
    m_mapLocked = locked;
}

QString ModelWatch::exported(const QString &uri) const
{
    if (!XmlWriterNewSchema().saveFile(m_strScratchFile, uri))
        m_journal.fault(u"%1 cannot be exported"_s.arg(uri));
    // The texts of the dictionaries, which "Export XML" renews without that being a change, and
    // the hash, which would hide where a difference lies.
    static const QRegularExpression derived(
        uR"re( *<Value>\s*<uax:ByteString[^>]*>(PG9wYzpUeXBlRGljdGlvbmFy|PHhzOnNjaGVt))re"
        uR"re([^<]*</uax:ByteString>\s*</Value>\n| Hash="[^"]*")re"_s);
    // The pattern takes the line break after a dictionary's value along. No empty line stays
    // behind, and firstDifference() can go on comparing line by line.
    return QString::fromUtf8(fileContent(m_strScratchFile)).remove(derived);
}
