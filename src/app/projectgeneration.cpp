/*
 * Reads a project file in batch mode, looks for anything that would keep its code from being
 * generated, and then runs the generators into the output folder. Each outcome found here is
 * written to the trace, and the result tells the caller whether the run succeeded.
 */
#include "projectgeneration.h"

#include "app/codegenerationrun.h"
#include "core/batchmode.h"
#include "core/trace.h"
#include "generator/addressspaceaccess.h"
#include "project/loadedmodels.h"
#include "project/projectreader.h"

#include <QFileInfo>

using namespace Qt::StringLiterals;

namespace {

/// What keeps the project from being generated, else empty.
QString obstacle(const ProjectModel &project, const ProjectReader &reader)
{
    // The first reason found is the one reported, so only one is shown at a time.
    if (QString reason = CodeGenerationRun::missingModels(&project); !reason.isEmpty())
        return reason;
    if (reader.hasUnknownGenerators())
        return u"Not all that GENERATE names is a model of the project."_s;
    if (const QStringList &files = reader.unreadDocumentations(); !files.isEmpty())
        return u"The documentation in %1 could not be read."_s.arg(files.join(", "_L1));
    if (!QFileInfo(project.outputPath()).isDir())
        return u"The output folder \"%1\" does not exist."_s.arg(project.outputPath());
    // A project without generators passes here with an empty text, because run() treats it as a
    // success and not as an error.
    return project.generators().isEmpty() ? QString() : CodeGenerationRun::obstacle(&project);
}

} // namespace

bool ProjectGeneration::run(const QString &projectFile)
{
    BatchMode::setActive(true);
    ProjectReader reader;
    const std::unique_ptr<ProjectModel> project = reader.readProjectFile(projectFile);
    if (!project)
        return false;
    completeLoadedModels();
    Trace::writeLine(u"Project Loaded."_s, Trace::Info);

    if (const QString reason = obstacle(*project, reader); !reason.isEmpty()) {
        Trace::writeLine(reason, Trace::Error);
        return false;
    }
    if (project->generators().isEmpty()) { // nothing was asked for, so nothing has failed
        // The same check supplies the text here, but it is written as information.
        Trace::writeLine(CodeGenerationRun::obstacle(project.get()), Trace::Info);
        return true;
    }
    AddressSpaceAccess model;
    return CodeGenerationRun(project.get(), &model, project->outputPath()).run();
}
