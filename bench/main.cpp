#include "bench/addressspace.h"
#include "bench/modelfiles.h"
#include "bench/modelservices.h"
#include "bench/values.h"

#include <QCoreApplication>
#include <QHashSeed>

int main(int argc, char *argv[])
{
    QHashSeed::setDeterministicGlobalSeed();
    const QCoreApplication application(argc, argv);
    benchValues();
    benchAddressSpace();
    benchModelServices();
    benchModelFiles();
    return 0;
}
