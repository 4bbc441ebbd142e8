#include "bench/addressspace.h"
#include "bench/generation.h"
#include "bench/instances.h"
#include "bench/modelfiles.h"
#include "bench/modelservices.h"
#include "bench/projects.h"
#include "bench/values.h"

#include <QCoreApplication>
#include <QHashSeed>

int main(int argc, char *argv[])
{
    QHashSeed::setDeterministicGlobalSeed();
    const QCoreApplication application(argc, argv);
    benchModelFiles(); // first: the memory of its processes counts from ours on
    benchValues();
    benchAddressSpace();
    benchInstances();
    benchModelServices();
    benchProjects();
    benchGeneration();
    return 0;
}
