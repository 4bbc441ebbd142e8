#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

class UaExtensionObject;
class ZuVideNode;

[[nodiscard]] bool isSignedInteger(UaValue::ValueType type);
[[nodiscard]] bool isUnsignedInteger(UaValue::ValueType type);

/// Whether the value can stay in the variable when the variable's data type or value rank changed.
/// A data type that is not loaded takes any value.
[[nodiscard]] bool valueFitsVariable(const UaValue &value, const ZuVideNode *variable);
/// Whether the structure is one of the data type or of a subtype. Option sets are not looked at.
[[nodiscard]] bool hasStructureOf(const UaExtensionObject &value, const UaNodeId &dataTypeId);
