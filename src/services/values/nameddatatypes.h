#pragma once

#include <QList>

class UaNodeId;
class ZuVideNode;

/// The data type of a Variable or VariableType with those of the arguments in its value, or the
/// data types of the fields of a structure. They need not be loaded.
[[nodiscard]] QList<UaNodeId> namedDataTypes(const ZuVideNode *node);
