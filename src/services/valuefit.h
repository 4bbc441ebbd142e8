#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

#include <set>

class UaExtensionObject;
class ZuVideNode;

[[nodiscard]] bool isSignedInteger(UaValue::ValueType type);
[[nodiscard]] bool isUnsignedInteger(UaValue::ValueType type);

/// Whether a variable or subtype may have that ValueRank where its type has the bound.
[[nodiscard]] bool rankFits(int valueRank, int bound);

/// Whether the value can stay in the variable when the variable's data type or value rank changed.
/// A data type that is not loaded takes any value.
[[nodiscard]] bool valueFitsVariable(const UaValue &value, const ZuVideNode *variable);
[[nodiscard]] bool valueFits(const UaValue &value, const UaNodeId &dataTypeId, int valueRank);
/// Whether the structure is one of the data type or of a subtype. Option sets are not looked at.
[[nodiscard]] bool hasStructureOf(const UaExtensionObject &value, const UaNodeId &dataTypeId);
/// Whether the value holds a structure of one of these data types, at any depth.
[[nodiscard]] bool holdsStructureOf(UaValue value, const std::set<UaNodeId> &dataTypeIds);
