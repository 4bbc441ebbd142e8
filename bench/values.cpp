/*
 * Prints mean times for small operations on UaNodeId and UaValue, namely comparing, copying and
 * creating them. The operands are built beforehand, so they do not count.
 */
#include "bench/groups.h"
#include "bench/measure.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uavalue.h"

using namespace Qt::StringLiterals;

void benchValues()
{
    std::puts("Values");
    const UaNodeId low(5001, 2);
    const UaNodeId high(5002, 2);
    printMeanTime("UaNodeId: order of two numbers", [&] { keep(low < high); });
    // Both strings begin with Line.Motor. and first differ at their twelfth character, S against
    // T.
    const UaNodeId first(u"Line.Motor.Speed"_s, 2);
    const UaNodeId second(u"Line.Motor.Torque"_s, 2);
    printMeanTime("UaNodeId: order of two strings", [&] { keep(first < second); });

    const UaValue number(2.5);
    printMeanTime("UaValue: copy of a number", [&] { keep(UaValue(number)); });
    const UaValue text(UaLocalizedText(u"Motor"_s, u"en"_s));
    printMeanTime("UaValue: copy of a localized text", [&] { keep(UaValue(text)); });
    printMeanTime("UaValue: empty value", [] { keep(UaValue()); });
}
