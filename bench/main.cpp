#include "bench/addressspace.h"
#include "bench/modelservices.h"
#include "bench/values.h"

#include <QHashSeed>

int main()
{
    QHashSeed::setDeterministicGlobalSeed();
    benchValues();
    benchAddressSpace();
    benchModelServices();
    return 0;
}
