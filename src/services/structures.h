#pragma once

#include "services/fieldentry.h"

#include <QList>

class UaDataType;
class ZuVideNode;

/// The fields of structures and unions.
namespace Structures {

/// Without the inherited ones.
[[nodiscard]] QList<FieldEntry> fields(const UaDataType *type);
/// The fields of the supertype and of those above it, then the given ones.
[[nodiscard]] QList<FieldEntry> withInherited(const ZuVideNode *supertype,
                                              QList<FieldEntry> fields);
/// Whether its definition says so.
[[nodiscard]] bool isUnion(const UaDataType *type);

/// Whether the values of the type, which hold their fields by position, would still be right with
/// that supertype and those fields.
[[nodiscard]] bool keepsValues(const UaDataType *type, const ZuVideNode *supertype,
                               const QList<FieldEntry> &newFields, bool asUnion);
/// Those of the type, of its subtypes and of the structures that contain one of them.
void clearValues(const UaDataType *type);

/// Values that no longer fit have to be cleared before.
void setFields(UaDataType *type, const QList<FieldEntry> &newFields, bool asUnion);

/// Whether a structure with that field would contain itself, so that no value of it could end.
[[nodiscard]] bool makesLoop(const FieldEntry &field, const UaNodeId &structureId);

} // namespace Structures
