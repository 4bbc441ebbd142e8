#include "bench/values.h"

#include "bench/measure.h"
#include "core/ualocalizedtext.h"
#include "core/uanodeid.h"
#include "core/uavalue.h"

using namespace Qt::StringLiterals;

void benchValues()
{
    const UaNodeId low(5001, 2);
    const UaNodeId high(5002, 2);
    measure("UaNodeId: order of two numbers", [&] { keep(low < high); });
    const UaNodeId first(u"Line.Motor.Speed"_s, 2);
    const UaNodeId second(u"Line.Motor.Torque"_s, 2);
    measure("UaNodeId: order of two strings", [&] { keep(first < second); });

    const UaValue number(2.5);
    measure("UaValue: copy of a number", [&] { keep(UaValue(number)); });
    const UaValue text(UaLocalizedText(u"Motor"_s, u"en"_s));
    measure("UaValue: copy of a localized text", [&] { keep(UaValue(text)); });
    measure("UaValue: empty value", [] { keep(UaValue()); });
}
