/*
 * Turns value handlings into text and back; a text other than the exact "asb" gives the default
 * handling.
 */
#include "uavariable.h"

using namespace Qt::StringLiterals;

QString UaVariable::valueHandlingToString(ValueHandling handling)
{
    switch (handling) {
    case DefaultHandling:
        return u"ABC"_s;
    case AlternativeHandling:
        return u"asb"_s;
    }
    return {};
}

UaVariable::ValueHandling UaVariable::valueHandlingFromString(const QString &text)
{
    return text == "asb"_L1 ? AlternativeHandling : DefaultHandling;
}
