#pragma once

#include <functional>

class UaExtensionObject;
class UaValue;

/// Calls the function for every extension object in the value, an outer structure before those in
/// its fields. It answers whether it changed the object, and so does this.
bool changeExtensionObjects(UaValue &value, const std::function<bool(UaExtensionObject &)> &change);
