/*
 * Carries out the window's commands for generating code. sltCompile() goes through its checks,
 * saves the models, generates, and reports each stage by signals; the work itself is done by a
 * CodeGenerationRun that run() keeps as a local object. m_pRun points to it just for that time,
 * and sltCancel() and abort() reach the generation through it. m_bRunning covers the longer
 * stretch from before started() until just before finished(), saving included.
 */
#include "codegeneration.h"

#include "app/codegenerationrun.h"
#include "app/crashrecovery.h"
#include "app/nodedocuments.h"
#include "app/projectlifecycle.h"
#include "app/statustime.h"
#include "core/knownfiles.h"
#include "core/trace.h"
#include "core/usermessage.h"
#include "dialogs/project/dialogcopytempfiles.h"
#include "dialogs/project/dialogoutputpath.h"
#include "dialogs/project/dialogoverwritefiles.h"
#include "project/projectmodel.h"
#include "tree/uainformationmodel.h"
#include "widgets/desktop.h"

#include <QApplication>
#include <QDir>
#include <QFileInfo>
#include <QUrl>

using namespace Qt::StringLiterals;

/// Others may put newer files there, by git for instance. Said at the end, where it stays in sight.
static void tellChangedModels(const ProjectModel *project)
{
    for (const ProjectModelNodeModel *model : project->listedModels())
        KnownFiles::tellIfChanged(model->fileName(), u"code"_s);
}

CodeGeneration::CodeGeneration(ProjectLifeCycle *lifeCycle, CrashRecovery *recovery,
                               NodeDocuments *documents, QWidget *window)
    : QObject(window)
    , m_pLifeCycle(lifeCycle)
    , m_pRecovery(recovery)
    , m_pDocuments(documents)
    , m_pWindow(window)
{}

void CodeGeneration::sltCompile()
{
    const ProjectModel *project = m_pLifeCycle->project();
    // A second call during a run would set m_pRun to its own run and then to null, and the first
    // one could no longer be cancelled.
    if (!project || !m_pLifeCycle->informationModel() || m_bRunning)
        return;
    // This and the checks below come before started(), so that a refusal never leaves a started()
    // without its finished().
    if (!m_pDocuments->checkDocuments())
        return;
    if (const QString obstacle = CodeGenerationRun::obstacle(project); !obstacle.isEmpty()) {
        Trace::writeLine(obstacle, Trace::Error);
        return;
    }
    // Comes last because it may open dialogs: nobody is asked for a folder when the project cannot
    // be generated anyway.
    if (!provideOutputPath())
        return;

    // Set before the signal, so that whoever reacts to started() already finds isRunning() true.
    // In the same way it is cleared before finished().
    m_bRunning = true;
    emit started();
    emit statusChanged(tr("Saving changes..."), StatusTime::UntilNext);
    m_pLifeCycle->sltSaveAll();
    emit statusChanged(tr("Generating code..."), StatusTime::UntilNext);
    QApplication::setOverrideCursor(Qt::BusyCursor);
    const bool isComplete = run();
    tellChangedModels(project);
    QApplication::restoreOverrideCursor();
    if (isComplete)
        emit statusChanged(tr("Finished."), StatusTime::Short);
    else
        emit statusChanged(tr("Not all code was generated."), StatusTime::UntilNext);
    m_bRunning = false;
    emit finished();
}

void CodeGeneration::sltCancel()
{
    if (m_pRun)
        m_pRun->sltCancel();
}

void CodeGeneration::abort()
{
    if (m_pRun)
        m_pRun->abort();
}

void CodeGeneration::sltSetOutputPath()
{
    ProjectModel *project = m_pLifeCycle->project();
    if (!project)
        return;
    const QString folder = QFileInfo(project->projectFile()).absolutePath();
    DialogOutputpath dialog(project->outputPath(), folder, m_pWindow);
    if (dialog.exec() != QDialog::Accepted)
        return;
    // A cancelled dialog has changed nothing up to here. The project is saved before the signal
    // goes out.
    project->setOutputPath(dialog.outputPath());
    project->save();
    emit projectModified();
}

void CodeGeneration::sltOpenOutputPath()
{
    if (const ProjectModel *project = m_pLifeCycle->project())
        Desktop::open(QUrl::fromLocalFile(project->outputPath()));
}

void CodeGeneration::sltCopyTempFiles()
{
    const ProjectModel *project = m_pLifeCycle->project();
    const QString workFolder = m_pRecovery->generatedFolder();
    if (!project)
        return;
    // The first test protects the second: QDir takes an empty path for the current directory,
    // whose files would then be offered.
    if (workFolder.isEmpty() || QDir(workFolder).entryList(QDir::Files).isEmpty())
        emit statusChanged(tr("No generated file waits to be overwritten."), StatusTime::Long);
    else
        DialogCopyTempFiles(workFolder, project->outputPath(), m_pWindow).exec();
}

/// False when the project has no folder for the code and gets none.
bool CodeGeneration::provideOutputPath()
{
    const ProjectModel *project = m_pLifeCycle->project();
    if (QFileInfo(project->outputPath()).isDir())
        return true;
    UserMessage{ .kind = UserMessage::Kind::Warning,
                 .title = tr("Warning"),
                 .text = tr("Output Path does not exist"),
                 .informativeText = tr("Please specify an available path for the generated code.") }
        .show();
    sltSetOutputPath();
    // The path is read again since the dialog may have changed it. After a cancelled dialog the
    // old one fails here once more, and sltCompile() gives up.
    return QFileInfo(project->outputPath()).isDir(); // it may be the same one, made anew
}

bool CodeGeneration::run()
{
    ProjectModel *project = m_pLifeCycle->project();
    project->addNewVariables();
    CodeGenerationRun run(project, m_pLifeCycle->informationModel(), project->outputPath());
    OverwriteFilesQuestion question;
    run.processor().setWorkFolder(m_pRecovery->generatedFolder());
    run.processor().setOverwriteQuestion(&question);
    // Cleared right after the run, because the object dies with this method and the pointer would
    // dangle.
    m_pRun = &run;
    const bool isComplete = run.run();
    m_pRun = nullptr;
    return isComplete;
}

#include "moc_codegeneration.cpp"
