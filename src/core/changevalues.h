#pragma once

#include <functional>

class UaExtensionObject;
class UaNodeId;
class UaValue;

// Each calls the function for what the value holds, an outer structure before those in its fields.
// It answers whether it changed what it got, and so do these.

/// For the value itself and for the values in structures.
bool changeValues(UaValue &value, const std::function<bool(UaValue &)> &change);
bool changeExtensionObjects(UaValue &value, const std::function<bool(UaExtensionObject &)> &change);
/// Also told is the data type: the given one for the value itself, that of its field for the
/// others.
bool changeTypedValues(UaValue &value, const UaNodeId &dataTypeId,
                       const std::function<bool(UaValue &, const UaNodeId &)> &change);
/// Only for the objects that the value itself holds.
bool changeOwnObjects(UaValue &value, const std::function<bool(UaExtensionObject &)> &change);
