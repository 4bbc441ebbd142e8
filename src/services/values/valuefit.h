#pragma once

#include "core/uanodeid.h"
#include "core/uavalue.h"

#include <set>

class UaDataType;
class UaExtensionObject;
class ZuVideNode;

[[nodiscard]] bool isSignedInteger(UaValue::ValueType type);
[[nodiscard]] bool isUnsignedInteger(UaValue::ValueType type);

/// Whether a variable of one of the abstract number types, or of any other, may hold such a value.
[[nodiscard]] bool fitsAbstractType(UaValue::ValueType type, const UaNodeId &dataTypeId);

/// Whether a node may have that type or DataType where its declaration or type has the bound. What
/// is not loaded forbids nothing, and stays.
[[nodiscard]] bool typeFits(const UaNodeId &typeId, const UaNodeId &bound);
/// Whether a variable or subtype may have that ValueRank where its type has the bound.
[[nodiscard]] bool rankFits(int valueRank, int bound);

/// Whether a variable with that data type and value rank may hold the value as it is.
/// A data type that is not loaded takes any value.
[[nodiscard]] bool valueFits(const UaValue &value, const UaNodeId &dataTypeId, int valueRank);

/// Whether the value is Null, an empty text, or holds only structures into which nobody entered
/// anything.
[[nodiscard]] bool isDefaultValue(const UaValue &value);
/// Numbers as the entries of an enumeration, if the data type is one. Files hold them as Int32.
[[nodiscard]] UaValue asEntries(const UaValue &value, const UaNodeId &dataTypeId);
/// The value as a variable with that data type and value rank holds it, where it keeps its meaning.
/// Null where it cannot be carried over. A former type that is not loaded may be any.
[[nodiscard]] UaValue carriedValue(const UaValue &value, const UaNodeId &formerDataTypeId,
                                   const UaNodeId &dataTypeId, int valueRank);
/// For a variable whose data type or value rank changed, which may have taken its value away. It
/// gets the carried one, else the other one and a line in the output.
void carryValue(ZuVideNode *variable, const UaValue &value, const UaNodeId &formerDataTypeId,
                const UaValue &otherwise = UaValue());
/// Writes the line that tells so.
void clearValue(ZuVideNode *variable, const UaValue &otherwise = UaValue());

/// The data type of a body that nobody can read until others are there, or that holds what the
/// program has no values for. Null for other objects.
[[nodiscard]] const UaDataType *waitingType(const UaExtensionObject &value);
/// Whether the structure is one of the data type or of a subtype. Option sets are not looked at.
[[nodiscard]] bool hasStructureOf(const UaExtensionObject &value, const UaNodeId &dataTypeId);
/// Whether the value holds a structure of one of these data types, at any depth.
[[nodiscard]] bool holdsStructureOf(UaValue value, const std::set<UaNodeId> &dataTypeIds);
