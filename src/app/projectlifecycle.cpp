/*
 * Holds the one open project and the information model built on its nodes, and takes them through
 * creating, loading, saving and closing. The ways that replace a project pass through
 * clearProject(), which asks about unsaved work first; loadProject() leaves that to its caller.
 * Loaded and new projects meet in openProject(), which builds the tree model, records the path in
 * the settings and in crash recovery, and then emits projectOpened(). The nodes live outside this
 * class among the loaded models, so the order in which things are let go matters.
 */
#include "projectlifecycle.h"

#include "app/browsetrees.h"
#include "app/crashrecovery.h"
#include "app/modelsaving.h"
#include "app/savequestion.h"
#include "app/statustime.h"
#include "app/windowsettings.h"
#include "core/knownfiles.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "dialogs/project/dialognewproject.h"
#include "nodes/zuvidenode.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/modeloutput.h"
#include "project/projectpaths.h"
#include "project/projectreader.h"
#include "services/instances/inheritedrecord.h"
#include "tree/uainformationmodel.h"
#include "widgets/waitcursor.h"
#include "wizards/wizardproject.h"
#include "wizards/wizardtemplateset.h"

#include <QAction>
#include <QFileDialog>

#include <algorithm>

using namespace Qt::StringLiterals;
using Answer = UserMessage::Answer;

namespace {

/// Opening a project tidies its file up, but only when it can be written and lacks no model.
bool mayWriteAtOnce(const ProjectModel *project)
{
    // The counts differ when a listed model could not be loaded: with three listed and two loaded,
    // the file is left as it is. The folder has to be writable as well as the file.
    const QFileInfo file(project->projectFile());
    return project->listedModels().size() == project->models().size() && file.isWritable()
        && QFileInfo(file.path()).isWritable();
}

bool askWhetherToReplace(const QString &path)
{
    const UserMessage question{ .kind = UserMessage::Kind::Question,
                                .title = ProjectLifeCycle::tr("Project already exists"),
                                .text = ProjectLifeCycle::tr("%1 already exists. Do you want to "
                                                             "replace it?")
                                            .arg(path),
                                .answers = { Answer::Yes, Answer::No },
                                .harmlessAnswer = Answer::No };
    return question.show() == Answer::Yes;
}

} // namespace

ProjectLifeCycle::ProjectLifeCycle(ModelSaving *saving, CrashRecovery *recovery,
                                   WindowSettings *settings, QWidget *window)
    : QObject(window)
    , m_pSaving(saving)
    , m_pRecovery(recovery)
    , m_pSettings(settings)
    , m_pWindow(window)
{}

ProjectLifeCycle::~ProjectLifeCycle() = default;

bool ProjectLifeCycle::loadProject(const QString &path)
{
    if (path.isEmpty())
        return false;
    emit statusChanged(tr("Loading Project..."), StatusTime::UntilNext);
    const WaitCursor cursor;
    Trace::writeLine(u"ProjectFile "_s + path, Trace::Info);
    m_pProject = ProjectReader().readProjectFile(path);
    if (!m_pProject) {
        // Reading may fail after some models were loaded. Clearing without a question removes
        // them, so that the next project starts from nothing.
        clearProject(false);
        emit statusChanged(tr("Aborted."), StatusTime::Short);
        Trace::writeLine(u"Loading Project Aborted."_s, Trace::Info);
        return false;
    }
    openProject();
    ModelLocking::createInstace()->prepare();
    Trace::writeLine(u"Project Loaded."_s, Trace::Info);
    return true;
}

void ProjectLifeCycle::checkClearLoad(const QString &path)
{
    if (clearProject(true))
        loadProject(path);
}

// With ask set to false there is no question and the result is true. The order matters: listeners
// are told while the nodes and the project still exist, then the trees and the information model
// that refer to nodes go, then the project, and the loaded models last.
bool ProjectLifeCycle::clearProject(bool ask)
{
    if (ask && !checkAndSaveModels())
        return false;
    const WaitCursor cursor;
    emit projectClosing();
    clearBrowseTrees();
    m_pInformationModel.reset();
    m_pProject.reset();
    clearLoadedModels();
    m_pRecovery->clear();
    return true;
}

bool ProjectLifeCycle::checkAndSaveModels()
{
    if (m_checkDocuments && !m_checkDocuments())
        return false;
    // Nothing is lost when another branch of a repository lacks the whole project.
    if (m_pProject && QFile::exists(m_pProject->projectFile()))
        ModelSaving::markLostModels();
    // Cancelling at the third model ends the whole round, but the first two stay saved if the user
    // chose so. The project file is asked about only after the models.
    for (ProjectModelNodeModel *model : ModelSaving::unsavedModels()) {
        if (!checkAndSaveModel(model))
            return false;
    }
    if (!m_pProject || !m_pProject->isModified())
        return true;
    const Answer answer
        = askToSave(tr("The project \"%1\" has been modified.").arg(m_pProject->projectFile()));
    // A save that fails counts like a cancel, so the caller keeps the project open and the changes
    // are not lost.
    return answer == Answer::Discard || (answer == Answer::Save && m_pProject->save());
}

bool ProjectLifeCycle::checkAndSaveModel(ProjectModelNodeModel *model)
{
    const Answer answer
        = askToSave(KnownFiles::isGone(model->fileName())
                        ? tr("The file %1 is gone: only this window still has the model.")
                              .arg(model->fileName())
                        : tr("The model with namespace URI \"%1\" has been modified.")
                              .arg(model->namespaceUri()));
    // Set only after the answer, so that the wait cursor does not stand over the question.
    const WaitCursor cursor;
    return answer == Answer::Discard || (answer == Answer::Save && ModelOutput::saveModel(model));
}

void ProjectLifeCycle::sltNewProjectWizard()
{
    // The wizard gets the closing of the open project as a function, so that it can ask at the
    // point where it needs to. That is why nothing is cleared here after it was accepted.
    WizardProject wizard([this] { return clearProject(true); }, m_pWindow);
    if (wizard.exec() != QDialog::Accepted)
        return;
    if (std::unique_ptr<ProjectModel> project = wizard.projectModel()) {
        m_pProject = std::move(project);
        openNewProject();
    }
}

void ProjectLifeCycle::sltNewProject()
{
    DialogNewProject dialog(m_pProject ? m_pProject->outputPath() : QString(), m_pWindow);
    // The open project is cleared only once the dialog is accepted, so cancelling the dialog
    // leaves it alone. Cancelling the question about unsaved work does the same.
    if (dialog.exec() != QDialog::Accepted || !clearProject(true))
        return;
    // Has to follow clearProject(), which resets this pointer.
    m_pProject = dialog.projectModel();
    openNewProject();
    emit firstModelWanted();
}

void ProjectLifeCycle::sltChangeTemplateSet()
{
    if (!m_pProject)
        return;
    WizardTemplateSet wizard(m_pProject.get(), {}, m_pWindow);
    if (wizard.exec() != QDialog::Accepted)
        return;
    // The open document may belong to one of them.
    if (wizard.locksModels() && m_checkDocuments && !m_checkDocuments())
        return;
    // Reached only when the question about the documents was not cancelled, so a cancel there
    // leaves the variables unset.
    wizard.setVariables();
    // When the file could not be written, the change exists only in memory, and the signal tells
    // the window so.
    if (!sltSaveProject())
        emit projectModified();
}

void ProjectLifeCycle::sltLoadProject()
{
    const QString file = QFileDialog::getOpenFileName(
        m_pWindow, tr("Load Project"), QFileInfo(m_pSettings->lastProjectFile).path(),
        tr("Codegenerator Project Files") + " (*.tt2pro)"_L1);
    // A cancelled dialog returns an empty name, which does not exist as a file, so nothing happens
    // then.
    if (QFile::exists(file))
        checkClearLoad(file);
}

void ProjectLifeCycle::sltLoadProjectAction(const QAction *action)
{
    const QString path = action->data().toString();
    if (QFile::exists(path)) {
        checkClearLoad(path);
        return;
    }
    UserMessage{ .title = tr("Load Project"),
                 .text = tr("The project \"%1\" does not exist anymore").arg(path),
                 .informativeText = tr("Project wil be removed from the list") }
        .show();
    emit projectNamed();
}

bool ProjectLifeCycle::sltSaveProject()
{
    // No open project counts as success, so that sltSaveAll() does not fail for the lack of one.
    return !m_pProject || m_pProject->write();
}

void ProjectLifeCycle::sltSaveProjectAs()
{
    if (!m_pProject)
        return;
    QFileDialog dialog(m_pWindow, tr("Save Project File As"),
                       QFileInfo(m_pProject->projectFile()).path(),
                       tr("Quorvane Project Files") + " (*.tt2pro)"_L1);
    dialog.setAcceptMode(QFileDialog::AcceptSave);
    dialog.setDefaultSuffix(u"tt2pro"_s);
    // It would ask about the name as it was typed, and the suffix comes behind that: always in the
    // dialogs of some desktops, and in Qt's own after a name like "Plant 1.2".
    dialog.setOption(QFileDialog::DontConfirmOverwrite);
    if (dialog.exec() != QDialog::Accepted)
        return;
    const QString path = ProjectPaths::withSuffix(dialog.selectedFiles().constFirst());
    if (!QFile::exists(path) || askWhetherToReplace(path))
        saveProjectAs(path);
}

void ProjectLifeCycle::saveProjectAs(const QString &path)
{
    const QString oldFile = m_pProject->projectFile();
    const QString oldName = m_pProject->name();
    KnownFiles::remember(path); // who chose a taken name has agreed to replace that file
    m_pProject->setProjectFile(path);
    // Only the last suffix is cut off: "Plant 1.2.tt2pro" gives the name "Plant 1.2".
    m_pProject->setName(QFileInfo(path).completeBaseName());
    // save() writes to the file that the project names, so path and name have to be changed before
    // it. If it fails, both are put back and the project goes on with its old file.
    if (!m_pProject->save()) {
        m_pProject->setProjectFile(oldFile);
        m_pProject->setName(oldName);
        return;
    }
    // The recent projects and crash recovery learn of the new path only now that the file has been
    // written.
    nameProject(path);
    m_pRecovery->setProject(path);
    UserMessage{
        .title = tr("Project cloned."),
        .text
        = tr("The project file is cloned. To clone the models, too, trigger the \"Rename...\" "
             "action in the context menu of the model and choose a new filename for the "
             "model. Otherwise you are still working with the same model.\nYou can call "
             "\"Project -> Project Settings...\" to select another template set.")
    }
        .show();
}

bool ProjectLifeCycle::sltSaveAll()
{
    // The result is kept instead of returned at once, so that the project file is written even
    // when a model could not be saved. everythingSaved() needs both to succeed.
    const bool areModelsSaved = m_pSaving->sltSaveAllModels();
    if (!sltSaveProject() || !areModelsSaved)
        return false;
    emit everythingSaved();
    return true;
}

/// Its files come first: recovery after a crash starts from them.
void ProjectLifeCycle::openNewProject()
{
    const WaitCursor cursor;
    sltSaveAll();
    openProject();
}

/// For a project whose models are loaded.
void ProjectLifeCycle::openProject()
{
    const QString path = m_pProject->projectFile();
    nameProject(path);
    if (const QList<ProjectModelNodeModel *> models = m_pProject->models(); !models.isEmpty())
        m_pSettings->lastModelFile = models.last()->fileName();
    // Comes before the check below, which relies on the information model: a project without the
    // base model has none, and its file is not tidied up.
    showModel();
    if (m_pInformationModel && mayWriteAtOnce(m_pProject.get()))
        sltSaveProject();
    m_pRecovery->projectOpened(path);
    emit projectOpened();
    emit statusChanged(tr("Finished."), StatusTime::Short);
}

/// Without the base model there is nothing to show.
void ProjectLifeCycle::showModel()
{
    clearBrowseTrees();
    ZuVideNode *root = ZuVideNode::findNode(BaseNodeId::RootFolder);
    if (!root)
        return;
    // The models are completed and the records handed out before the information model is built on
    // the root, so that it starts from finished nodes.
    completeLoadedModels();
    InheritedRecord::handOut();
    m_pInformationModel = std::make_unique<UaInformationModel>(root);
}

void ProjectLifeCycle::nameProject(const QString &path)
{
    m_pSettings->addRecentProject(path);
    m_pSettings->lastProjectFile = path;
    emit projectNamed();
}

#include "moc_projectlifecycle.cpp"
