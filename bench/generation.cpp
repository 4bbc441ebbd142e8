#include "bench/generation.h"

#include "app/codegenerationrun.h"
#include "bench/measure.h"
#include "generator/addressspaceaccess.h"
#include "nodes/zuvidenode.h"
#include "project/loadedmodels.h"
#include "project/projectreader.h"

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>

using namespace Qt::StringLiterals;

namespace {

/// The C++ headers of all models that come with the program, or of the base model alone.
QString writeProject(const QDir &target, bool allModels)
{
    const QDir models(QCoreApplication::applicationDirPath() + "/models"_L1);
    QStringList files;
    QString variables;
    for (const QString &name : models.entryList({ u"*.ua"_s })) {
        if (!allModels && name != "Opc.Ua.NodeSet2.ua"_L1)
            continue;
        files.append("($MODELS)/"_L1 + name);
        variables
            += "VARIABLES += %1: NamespacePrefix=M%2;\n"_L1.arg(files.last()).arg(files.size());
    }
    QFile file(target.filePath(u"all.tt2pro"_s));
    if (file.open(QIODevice::WriteOnly))
        file.write(("TEMPLATESET = ($TEMPLATES)/cpp/cpp.tt2set\nOUTPUTPATH = .\nMODELS += "_L1
                    + files.join(" \\\n"_L1) + u'\n' + variables)
                       .toUtf8());
    return file.fileName();
}

void generate(bool allModels)
{
    const QTemporaryDir target;
    const std::unique_ptr<ProjectModel> project
        = ProjectReader().readProjectFile(writeProject(QDir(target.path()), allModels));
    if (!project)
        return;
    for (ProjectModelNodeModel *model : project->models())
        model->setGenerate(true);
    std::printf("C++ headers and NodeSet files of %d nodes\n", int(ZuVideNode::allNodes().size()));
    AddressSpaceAccess access;
    QElapsedTimer lap;
    for (const char *name : { "  generate", "  generate again" }) {
        CodeGenerationRun run(project.get(), &access, target.path());
        lap.start();
        keep(run.run());
        printLap(name, lap);
    }
}

} // namespace

void benchGeneration()
{
    for (const bool allModels : { false, true }) {
        generate(allModels);
        clearLoadedModels();
    }
}
