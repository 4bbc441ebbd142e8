#pragma once

#include <functional>

class UaExtensionObject;
class UaValue;

// Each calls the function for what the value holds, an outer structure before those in its fields.
// It answers whether it changed what it got, and so do these.

/// For the value itself and for the values in structures.
bool changeValues(UaValue &value, const std::function<bool(UaValue &)> &change);
bool changeExtensionObjects(UaValue &value, const std::function<bool(UaExtensionObject &)> &change);
/// Only for the objects that the value itself holds.
bool changeOwnObjects(UaValue &value, const std::function<bool(UaExtensionObject &)> &change);
