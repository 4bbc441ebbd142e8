#include "bench/modelservices.h"
#include "bench/values.h"

#include <QHashSeed>

int main()
{
    QHashSeed::setDeterministicGlobalSeed();
    benchValues();
    benchModelServices();
    return 0;
}
