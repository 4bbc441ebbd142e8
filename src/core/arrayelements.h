#pragma once

#include "core/uavalue.h"

#include <QList>

/// Takes arrays apart into single values, and puts them together again.
namespace ArrayElements {

/// The elements of the array as scalars of the type.
[[nodiscard]] QList<UaValue> split(const UaValue &array, UaValue::ValueType type);
/// The Null value for a type of which there are no arrays.
[[nodiscard]] UaValue join(const QList<UaValue> &elements, UaValue::ValueType type);

} // namespace ArrayElements
