#include "bench/projects.h"

#include "bench/measure.h"
#include "modelfiles/binaryimporter.h"
#include "nodes/zuvidenode.h"
#include "project/loadedmodels.h"
#include "project/modellocking.h"
#include "project/projectreader.h"

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

/// Copies of all models that come with the program, which are not locked for good then.
QString writeProject(const QDir &target)
{
    const QDir models(QCoreApplication::applicationDirPath() + "/models"_L1);
    const QStringList names = models.entryList({ u"*.ua"_s });
    for (const QString &name : names)
        QFile::copy(models.filePath(name), target.filePath(name));
    QFile file(target.filePath(u"all.tt2pro"_s));
    if (file.open(QIODevice::WriteOnly))
        file.write("MODELS += " + names.join(" \\\n"_L1).toUtf8());
    return file.fileName();
}

} // namespace

void benchProjects()
{
    const QTemporaryDir target;
    const QString file = writeProject(QDir(target.path()));
    QElapsedTimer lap;
    lap.start();
    std::unique_ptr<ProjectModel> project = ProjectReader().readProjectFile(file);
    if (!project)
        return;
    std::printf("Project of %d models, %d nodes\n", int(project->models().size()),
                int(ZuVideNode::allNodes().size()));
    printLap("  open", lap);

    ModelLocking *locking = ModelLocking::createInstace();
    for (int index = 1; index < UaNodeId::namespaceNumber(); ++index)
        keep(locking->lockModel(quint16(index)));
    lap.start();
    int editable = 0;
    for (const QPointer<ZuVideNode> &node : ZuVideNode::allNodes())
        editable += locking->canEditNode(node) ? 1 : 0;
    printLap("  ask for every node below locked models", lap);
    std::printf("  %d nodes can be edited\n", editable);
    keep(project->save());
    printLap("  save", lap);

    QMap<int, QString> files;
    for (const ProjectModelNodeModel *model : project->models())
        files.insert(model->namespaceIndex(), model->fileName());
    project.reset();
    clearLoadedModels();
    lap.start();
    for (const QString &name : std::as_const(files))
        keep(BinaryImporter().readFile(name));
    printLap("  read the same files without a project", lap);
    clearLoadedModels();
}
