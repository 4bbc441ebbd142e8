#pragma once

class QVariant;
class UaValue;

/// Like ==, but NaN is the same as NaN, also inside of arrays and structures: for telling whether
/// the user changed something.
[[nodiscard]] bool isSameValue(const UaValue &first, const UaValue &second);
/// The same for variants, which may hold numbers, lists or a UaValue.
[[nodiscard]] bool isSameValue(const QVariant &first, const QVariant &second);
