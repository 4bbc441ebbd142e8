#include "bench/values.h"

#include <QHashSeed>

int main()
{
    QHashSeed::setDeterministicGlobalSeed();
    benchValues();
    return 0;
}
