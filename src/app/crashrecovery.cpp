#include "crashrecovery.h"

#include "app/recoveryfolder.h"
#include "core/batchmode.h"
#include "core/knownfiles.h"
#include "core/savefile.h"
#include "core/trace.h"
#include "core/uanodeid.h"
#include "core/usermessage.h"
#include "modelfiles/binaryexporter.h"
#include "nodes/zuvidenode.h"
#include "project/modeloutput.h"
#include "project/projectmodel.h"
#include "services/models/modifiednamespaces.h"

#include <QCryptographicHash>
#include <QDir>
#include <QEvent>

#include <cstdio>
#include <fcntl.h>

using namespace Qt::StringLiterals;

namespace {

/// Writing more nodes at once would take longer than a frame.
constexpr qsizetype mostNodesAtOnce = 2'000;
/// Writing more at every change would keep the machine busy.
constexpr qsizetype mostNodesEachTime = 10'000;
constexpr int waitingTime = 5'000; // milliseconds
constexpr int mostInterruptions = 20;
constexpr int mostWindows = 100;

/// Whoever counts all nodes of a large model blocks the window as well.
qsizetype countAtMost(qsizetype most, quint16 namespaceIndex)
{
    const ZuVideNode::NodeMap &all = ZuVideNode::allNodes();
    qsizetype count = 0;
    for (auto it = all.lowerBound(UaNodeId(0, namespaceIndex));
         count < most && it != all.cend() && it.key().namespaceIndex() == namespaceIndex; ++it)
        ++count;
    return count;
}

/// The former copy gets the other name, for the next one to be written over it.
bool takePlace(const QString &writtenFile, const QString &copy)
{
    const QByteArray from = QFile::encodeName(writtenFile);
    const QByteArray to = QFile::encodeName(copy);
    return ::renameat2(AT_FDCWD, from, AT_FDCWD, to, RENAME_EXCHANGE) == 0
        || std::rename(from, to) == 0; // there is none yet
}

/// The folders of further windows lie in that of the first.
QString windowFolder(const QString &root, int number)
{
    return number == 1 ? root : u"%1window%2/"_s.arg(root, QString::number(number));
}

} // namespace

CrashRecovery::CrashRecovery(QObject *parent)
    : QObject(parent)
{
    m_timer.setSingleShot(true);
    m_timer.setInterval(waitingTime);
    connect(&m_timer, &QTimer::timeout, this, &CrashRecovery::copyNextModel);
    connect(&m_writer, &CopyWriter::written, this, &CrashRecovery::sltCopyWritten);
    connect(&m_writer, &CopyWriter::failed, this, &CrashRecovery::sltCopyFailed);
    connect(&m_writer, &CopyWriter::interrupted, this, &CrashRecovery::sltCopyInterrupted);
    m_changeTimer.setSingleShot(true);
    connect(&m_changeTimer, &QTimer::timeout, this, &CrashRecovery::autoSave);
    if (BatchMode::isActive())
        return;

    takeFolder();
    if (!m_pLock)
        m_strFolder.clear();
}

CrashRecovery::~CrashRecovery() = default;

QString CrashRecovery::generatedFolder()
{
    if (!keepFolder())
        return {};
    const QByteArray project
        = QCryptographicHash::hash(m_strProject.toUtf8(), QCryptographicHash::Sha1).toHex();
    return u"%1generated/%2"_s.arg(m_strFolder, QString::fromLatin1(project));
}

/// Those with copies that no running window needs. The locks keep other windows out.
QList<RecoveryFolder>
CrashRecovery::leftFolders(std::vector<std::unique_ptr<WindowLock>> &locks) const
{
    QList<RecoveryFolder> folders;
    const QString root = m_strFolder.isEmpty() ? QString() : RecoveryFolder::root();
    for (int number = 1; !root.isEmpty() && number <= mostWindows; ++number) {
        const RecoveryFolder folder(windowFolder(root, number));
        auto lock = folder.lock();
        if (!lock)
            continue;
        folder.dropSavedCopies();
        if (!folder.hasCopies())
            continue;
        folders.append(folder);
        locks.push_back(std::move(lock));
    }
    return folders;
}

QString CrashRecovery::restoreModel()
{
    std::vector<std::unique_ptr<WindowLock>> locks;
    const QList<RecoveryFolder> folders = leftFolders(locks);
    if (folders.isEmpty())
        return {};

    using Answer = UserMessage::Answer;
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = tr("Restore Unsaved Project"),
                                .text = tr("Do you want to recover the project that is temporary "
                                           "stored on your computer?"),
                                .answers = { Answer::Yes, Answer::No },
                                .harmlessAnswer = Answer::Yes,
                                .closedAnswer = Answer::Cancel };
    const Answer answer = question.show();
    if (answer == Answer::Cancel) // the next start asks again
        return {};
    QString project;
    QStringList places;
    for (const RecoveryFolder &folder : folders) {
        if (answer == Answer::Yes) {
            places.append(folder.restore(m_lstRestoredFiles));
            if (project.isEmpty())
                project = folder.project();
        }
        if (answer == Answer::No || !folder.hasCopies())
            folder.clear();
    }
    if (!places.isEmpty())
        tellUnrestored(places);
    return project;
}

/// The lines of loading would push a line out of sight.
void CrashRecovery::tellUnrestored(const QStringList &places)
{
    const QString advice = tr(
        "\"Update From File...\" in the context menu of a model reads them, once their names end "
        "in \".ua\". It replaces all that was changed in the model since, and drops references to "
        "models that the project lacked. To look first, save the project file under another name, "
        "remove the model there, and read the file with \"Add Existing Model...\".");
    UserMessage{ .kind = UserMessage::Kind::Warning,
                 .title = tr("Not Restored"),
                 .text = tr("Not all changes could go back into the models of the project. These "
                            "files hold the others:\n%1")
                             .arg(places.join(u'\n')),
                 .informativeText = advice }
        .show();
}

void CrashRecovery::projectOpened(const QString &projectFile)
{
    if (m_strFolder.isEmpty())
        return;
    clear();
    setProject(projectFile);
    const ModifiedNamespaces *modified = ModifiedNamespaces::createInstance();
    // An edit may touch many nodes: they are copied together when it is done.
    connect(modified, &ModifiedNamespaces::changed, &m_changeTimer, qOverload<>(&QTimer::start));
    connect(modified, &ModifiedNamespaces::modificationStateChanged, this,
            &CrashRecovery::sltModificationStateChanged);
    saveRestoredModels();
}

/// A copy has the type dictionaries of the last saving, which lack what was entered since.
void CrashRecovery::saveRestoredModels()
{
    const ProjectModel *project = ProjectModel::current();
    for (const QString &file : std::exchange(m_lstRestoredFiles, {})) {
        ProjectModelNodeModel *model = project ? project->modelNode(file) : nullptr;
        if (model && project->isWritableModel(model->namespaceUri())
            && !ModelOutput::saveModel(model))
            ModifiedNamespaces::createInstance()->namespaceMofified(
                quint16(model->namespaceIndex()));
    }
}

void CrashRecovery::setProject(const QString &projectFile)
{
    if (!keepFolder())
        return;
    const QFileInfo file(projectFile);
    QFile::copy(projectFile, m_strFolder + file.fileName());
    m_strProject = file.absoluteFilePath();
    writeList();
}

void CrashRecovery::autoSave()
{
    ModifiedNamespaces *modified = ModifiedNamespaces::getInstance();
    const ProjectModel *project = ProjectModel::current();
    if (!modified || !project || m_strFolder.isEmpty())
        return;
    for (const quint16 index : modified->namespacesToAutoSave()) {
        const ProjectModelNodeModel *model = project->modelOfNamespace(index);
        if (!model || !project->isWritableModel(model->namespaceUri()))
            continue;
        const qsizetype nodes = countAtMost(mostNodesEachTime + 1, index);
        if (nodes <= mostNodesAtOnce) {
            writeCopy(model);
            continue;
        }
        m_setWaitingUris.insert(model->namespaceUri());
        if (nodes <= mostNodesEachTime)
            copyNextModel();
        else if (!m_timer.isActive())
            m_timer.start();
    }
}

/// Whether the changes were saved or given up: a crash must not bring them back.
void CrashRecovery::sltModificationStateChanged(quint16 index)
{
    if (ModifiedNamespaces::createInstance()->isNamespaceModified(index))
        return;
    const QString namespaceUri = UaNodeId::namespaceUri(index);
    if (!keepFolder())
        return;
    m_setWaitingUris.remove(namespaceUri);
    if (m_strCopiedUri == namespaceUri) {
        m_writer.stop();
        m_timer.start(); // for others that wait
    }
    const auto isOutdated = [&namespaceUri](const Copy &copy) {
        // The model may have been saved with another URI.
        return copy.namespaceUri == namespaceUri || UaNodeId::namespaceIndex(copy.namespaceUri) < 0;
    };
    for (const Copy &copy : std::as_const(m_lstCopies)) {
        if (isOutdated(copy))
            QFile::remove(m_strFolder + copy.file.name);
    }
    if (m_lstCopies.removeIf(isOutdated) > 0)
        writeList();
}

void CrashRecovery::clear()
{
    const bool hasFolder = keepFolder();
    m_timer.stop();
    m_changeTimer.stop();
    m_setWaitingUris.clear();
    m_writer.stop();
    m_lstCopies.clear();
    m_bListed = false;
    if (hasFolder)
        RecoveryFolder(m_strFolder).clear();
}

bool CrashRecovery::eventFilter(QObject *watched, QEvent *event)
{
    if (event->type() == QEvent::WindowBlocked) {
        autoSave();
        copyNextModel();
    }
    return QObject::eventFilter(watched, event);
}

const ProjectModelNodeModel *CrashRecovery::findModel(const QString &namespaceUri)
{
    const ProjectModel *project = ProjectModel::current();
    return project ? project->modelOfNamespace(UaNodeId::namespaceIndex(namespaceUri)) : nullptr;
}

/// One after the other.
void CrashRecovery::copyNextModel()
{
    m_timer.stop();
    while (!m_writer.isActive() && !m_setWaitingUris.isEmpty()) {
        m_strCopiedUri = *m_setWaitingUris.cbegin();
        m_setWaitingUris.remove(m_strCopiedUri);
        const ProjectModelNodeModel *model = findModel(m_strCopiedUri);
        if (model && keepFolder())
            m_writer.start(quint16(model->namespaceIndex()), m_strFolder + "unfinished"_L1);
    }
}

void CrashRecovery::sltCopyWritten(const QString &fileName)
{
    m_iInterruptions = 0;
    if (const ProjectModelNodeModel *model = findModel(m_strCopiedUri))
        writeCopy(model, fileName);
    copyNextModel();
}

/// Writing it at once tells the reason, if it fails as well.
void CrashRecovery::sltCopyFailed()
{
    sltCopyWritten({});
}

/// It is begun anew at once: the pauses of somebody at work are longer than a copy takes. Whoever
/// makes shorter ones, again and again, has to wait for a copy once.
void CrashRecovery::sltCopyInterrupted()
{
    if (++m_iInterruptions == mostInterruptions) {
        sltCopyWritten({});
        return;
    }
    autoSave(); // has yet to take note of the change, which would ask for one more copy
    m_setWaitingUris.insert(m_strCopiedUri);
    copyNextModel();
}

/// The first one that no window has, and where no copies wait for the user's answer. That may take
/// several starts.
void CrashRecovery::takeFolder()
{
    const QString root = RecoveryFolder::root();
    for (int number = 1; !root.isEmpty() && !m_pLock && number <= mostWindows; ++number) {
        m_strFolder = windowFolder(root, number);
        const RecoveryFolder folder(m_strFolder);
        if (QDir().mkpath(m_strFolder))
            m_pLock = folder.lock();
        if (folder.hasCopies())
            m_pLock.reset();
    }
    Trace::writeLine(
        !m_pLock,
        u"There is no safe folder in %1 for unsaved changes: a crash would lose them."_s.arg(
            QDir::tempPath()),
        Trace::Error);
}

/// By the same one unless another window has had it since.
void CrashRecovery::replaceFolder()
{
    const RecoveryFolder folder(m_strFolder);
    const bool isFree = m_pLock && !folder.wasLocked();
    m_pLock.reset();
    if (isFree && !RecoveryFolder::root().isEmpty() && QDir().mkpath(m_strFolder))
        m_pLock = folder.lock();
    if (!m_pLock)
        takeFolder();
}

/// Who cleans the folder of temporary files may do so below a window that is open for weeks. The
/// copies are then written anew, elsewhere when another window has got the folder since. False when
/// there is none for them.
bool CrashRecovery::keepFolder()
{
    if (m_strFolder.isEmpty())
        return false;
    const bool isOwn = m_pLock && m_pLock->renew();
    if (isOwn && RecoveryFolder(m_strFolder).renew(copiedFiles()))
        return true;
    if (!isOwn)
        replaceFolder();
    if (!m_pLock)
        return false;
    m_bListed = false;
    for (const Copy &copy : std::as_const(m_lstCopies))
        m_setWaitingUris.insert(copy.namespaceUri);
    m_timer.start();
    return true;
}

/// From the file that holds the content already, if there is one.
void CrashRecovery::writeCopy(const ProjectModelNodeModel *model, const QString &writtenFile)
{
    if (!keepFolder())
        return;
    const QString uri = model->namespaceUri();
    auto copy = std::ranges::find(m_lstCopies, uri, &Copy::namespaceUri);
    if (copy == m_lstCopies.end())
        copy = m_lstCopies.insert(
            copy, { .namespaceUri = uri, .file = { freeName(model->fileName()), {}, {} } });
    // Saving asks before a file loses references. No file has this hash, so its copy is set aside.
    const QByteArray sourceHash
        = model->hasLostReferences() ? "incomplete"_ba : KnownFiles::knownHash(model->fileName());
    if (copy->file.source != model->fileName() || copy->file.sourceHash != sourceHash) {
        copy->file.source = model->fileName();
        copy->file.sourceHash = sourceHash;
        m_bListed = false;
    }
    if (!m_bListed) // first the entry: of a copy without one nobody knows where it belongs
        writeList();
    const QString file = m_strFolder + copy->file.name;
    if (!writtenFile.isEmpty() && takePlace(writtenFile, file))
        return;
    const QString error
        = saveWithoutWaiting(file, BinaryExporter::fileContent(quint16(model->namespaceIndex())));
    if (error.isEmpty())
        return;
    Trace::writeLine(u"A crash would lose the changes of %1: %2"_s.arg(uri, error), Trace::Error);
    if (!QFile::exists(file)) { // else the former copy is still of use
        m_lstCopies.erase(copy);
        writeList();
    }
}

/// Models in different folders may have files of the same name.
QString CrashRecovery::freeName(const QString &source) const
{
    const QString base = QFileInfo(source).completeBaseName();
    const auto isTaken = [this](const QString &name) {
        return std::ranges::any_of(m_lstCopies,
                                   [&](const Copy &copy) { return copy.file.name == name; });
    };
    QString name = base + ".ua"_L1;
    for (int number = 2; isTaken(name); ++number)
        name = u"%1-%2.ua"_s.arg(base, QString::number(number));
    return name;
}

QList<RecoveryFolder::Copy> CrashRecovery::copiedFiles() const
{
    QList<RecoveryFolder::Copy> files;
    for (const Copy &copy : m_lstCopies)
        files.append(copy.file);
    return files;
}

/// What fails is tried again with the next copy.
void CrashRecovery::writeList()
{
    const QString error = RecoveryFolder(m_strFolder).writeList(m_strProject, copiedFiles());
    m_bListed = error.isEmpty();
    Trace::writeLine(!m_bListed,
                     u"After a crash the program would not know what to restore: "_s + error,
                     Trace::Error);
}

#include "moc_crashrecovery.cpp"
