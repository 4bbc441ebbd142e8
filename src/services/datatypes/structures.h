#pragma once

#include "services/datatypes/fieldentry.h"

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
/// Those that subtypes add.
[[nodiscard]] QList<FieldEntry> fieldsBelow(const UaDataType *type);
/// Whether its definition says so.
[[nodiscard]] bool isUnion(const UaDataType *type);

/// The fields as values hold them. Of a simple data type nothing counts but the built-in one.
[[nodiscard]] QList<FieldEntry> asHeld(QList<FieldEntry> fields);
/// Whether values of a structure or union with these fields read the same when others follow.
[[nodiscard]] bool mayFollow(const QList<FieldEntry> &added, const QList<FieldEntry> &fields,
                             bool isUnion);
/// Whether the values of the type, which hold their fields by position, would still be right with
/// that supertype and those fields, whatever their names.
[[nodiscard]] bool keepsValues(const UaDataType *type, const ZuVideNode *supertype,
                               const QList<FieldEntry> &newFields, bool asUnion);
/// The variables with a value of the type, of its subtypes or of a structure that contains one of
/// them. Walks all nodes.
[[nodiscard]] QList<ZuVideNode *> holders(const UaDataType *type);
/// Whether fields that stay get other names, which values show in an exported file.
[[nodiscard]] bool renamesFields(const UaDataType *type, const QList<FieldEntry> &newFields);
/// The values of holders().
void clearValues(const UaDataType *type);

/// Values that no longer fit have to be cleared before.
void setFields(UaDataType *type, const QList<FieldEntry> &newFields, bool asUnion);

/// Whether a structure with that field would contain itself, so that no value of it could end.
[[nodiscard]] bool makesLoop(const FieldEntry &field, const UaNodeId &structureId);

} // namespace Structures
