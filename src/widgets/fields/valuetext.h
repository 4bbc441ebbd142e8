#pragma once

#include "core/uavalue.h"

#include <QStringList>

/// How the Booleans, numbers or Strings of one value type are written as text and read from it.
struct ValueText
{
    /// Null for the other value types.
    [[nodiscard]] static const ValueText *of(UaValue::ValueType type);

    bool (*isValid)(const QString &text);
    /// One text for a scalar, and one for each element of an array.
    QStringList (*texts)(const UaValue &value);
    // A number that does not fit keeps its low bits; what is no number counts as 0.
    UaValue (*scalar)(const QString &text);
    UaValue (*array)(const QStringList &texts);
};
