/*
 * Times the code generation for a project with the given companion models, twice in a row into the
 * same directory. Each call makes its own project, so the second title starts without the output
 * of the first.
 */
#include "app/codegenerationrun.h"
#include "bench/groups.h"
#include "bench/measure.h"
#include "generator/addressspaceaccess.h"
#include "support/testproject.h"

using namespace Qt::StringLiterals;

static void generate(const char *title, const QStringList &companionModels)
{
    const TestProject project({ .installed = companionModels });
    for (ProjectModelNodeModel *model : project.model()->models()) {
        // The index makes the prefix different for each model, for example Model2 for namespace 2.
        model->addVariable(u"NamespacePrefix"_s, u"Model%1"_s.arg(model->namespaceIndex()));
        model->setGenerate(true);
    }
    std::puts(title);
    AddressSpaceAccess access;
    // The second round finds the files of the first already in place.
    for (const char *name : { "generate", "generate again" }) {
        // A new run is made for each round, outside the measured time, while the access object is
        // shared by both.
        CodeGenerationRun run(project.model(), &access, project.path({}));
        printTime(name, timeOf([&run] { keep(run.run()); }));
    }
}

void benchGeneration()
{
    generate("C++ headers and NodeSet file of the base model", {});
    generate("The same of all official models", TestProject::companionModels());
}
