#include "bench/projects.h"

#include "bench/measure.h"
#include "nodes/zuvidenode.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/projectreader.h"

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

/// Opens a project with all models that come with the program.
void benchProjects()
{
    const QDir folder(QCoreApplication::applicationDirPath() + "/models"_L1);
    const QTemporaryDir target;
    QFile file(target.filePath(u"all.tt2pro"_s));
    if (!file.open(QIODevice::WriteOnly))
        return;
    file.write("MODELS += "
               + folder.entryList({ u"*.ua"_s })
                     .join(" \\\n($MODELS)/"_L1)
                     .prepend("($MODELS)/"_L1)
                     .toUtf8());
    file.close();

    QElapsedTimer lap;
    lap.start();
    const std::unique_ptr<ProjectModel> project = ProjectReader().readProjectFile(file.fileName());
    if (!project)
        return;
    std::printf("Project of %d models, %d nodes\n", int(project->models().size()),
                int(ZuVideNode::allNodes().size()));
    printLap("  open", lap);
    int editable = 0;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes())
        editable += ModelLocking::createInstace()->canEditNode(node) ? 1 : 0;
    printLap("  ask which nodes can be edited", lap);
    project->setModified(true);
    keep(project->save());
    printLap("  save", lap);
    keep(editable);
}
