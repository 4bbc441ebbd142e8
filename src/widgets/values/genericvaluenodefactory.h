#pragma once

#include "core/uavalue.h"

#include <memory>

class AbstractGenericValueNode;
class DaField;
class UaGenericValue;
class UaUnion;

/// Makes the rows that fit a value, with all rows below them.
namespace GenericValueNodeFactory {

/// No field gives the row "Null".
[[nodiscard]] std::unique_ptr<AbstractGenericValueNode> createNode(const DaField *field,
                                                                   const UaValue &value);
/// For a structure or union of the data type or of a subtype, or for an array of them.
[[nodiscard]] std::unique_ptr<AbstractGenericValueNode> createRoot(const UaValue &value,
                                                                   const UaNodeId &dataTypeId);
/// For an entry of such an array.
[[nodiscard]] std::unique_ptr<AbstractGenericValueNode>
createRootElement(const UaValue &value, const UaNodeId &dataTypeId);

/// What a new element or a newly selected field holds; Null when the data type does not tell, or
/// asks for more parts than a value can have.
[[nodiscard]] UaValue newValue(const UaNodeId &dataTypeId, int valueRank = -1);
[[nodiscard]] UaValue valueOf(const UaGenericValue &structure);
[[nodiscard]] UaValue valueOf(const UaUnion &genericUnion);

} // namespace GenericValueNodeFactory
