#pragma once

class AttributesModelNode;
class UaNodeId;
class UaValue;

/// Values in the attributes panel: each function gives a row its text and the rows below it.
namespace ValueRows {

/// The data type names the values of an enumeration.
void setValue(AttributesModelNode &row, const UaValue &value, const UaNodeId &dataTypeId);
/// "0:85", with its three parts.
void setNodeId(AttributesModelNode &row, const UaNodeId &id);

} // namespace ValueRows
