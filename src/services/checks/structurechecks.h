#pragma once

#include "services/datatypes/fieldentry.h"

#include <QList>

class UaDataType;
class ZuVideNode;

/// What an edit of a structure's fields or supertype must not do.
namespace StructureChecks {

/// The name of a field that the structure, or one of its subtypes, would get twice with that
/// supertype and those fields; empty when there is none. The type is null when it is new itself.
[[nodiscard]] QString repeatedField(const UaDataType *type, const ZuVideNode *supertype,
                                    const QList<FieldEntry> &newFields);
/// A node of a locked model with a value that holds the structure or a subtype of it; null when
/// there is none.
[[nodiscard]] const ZuVideNode *lockedValue(const UaDataType *type);

} // namespace StructureChecks
