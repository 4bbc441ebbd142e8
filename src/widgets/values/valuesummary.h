#pragma once

#include <QString>

class UaNodeId;
class UaValue;

/// A value of the data type in one line, for a cell that has no rows below it: "Running",
/// "0 … 100", "(1.5; 2)".
[[nodiscard]] QString valueSummary(const UaValue &value, const UaNodeId &dataTypeId);
