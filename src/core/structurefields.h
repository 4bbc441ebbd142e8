#pragma once

#include "core/uavalue.h"

#include <QList>

class AbstractDecoder;
class AbstractEncoder;
class DaAbstractEncoding;
class DaField;
class UaExtensionObject;

/// The fields of structured values. Writes and reads those whose data type is a structure itself, a
/// union or an option set.
namespace StructureFields {

/// False for the types of which there are no values: their fields stay Null.
[[nodiscard]] bool canHold(UaValue::ValueType type);

/// Whether an optional field with that content is there. An empty array of structures is, though
/// its isNull() answers true.
[[nodiscard]] bool isSet(const UaValue &value);

/// What the field's data type says of its content. Null for a field that holds whole extension
/// objects, each with a type of its own.
[[nodiscard]] const DaAbstractEncoding *definition(const DaField *field);

/// The content of a structure that has a class of its own, by the field names of its data type.
/// None for any other.
[[nodiscard]] QList<std::pair<QString, UaValue>> ofStandardType(const UaExtensionObject &object);

/// The name is that of the element in XML.
void encode(const DaField *field, const QString &name, const UaExtensionObject &object,
            AbstractEncoder *encoder);
void encodeArray(const DaField *field, const QString &name, const QList<UaExtensionObject> &objects,
                 AbstractEncoder *encoder);

/// The Null value when nothing was read.
[[nodiscard]] UaValue decode(const DaField *field, const QString &name, AbstractDecoder *decoder);
[[nodiscard]] UaValue decodeArray(const DaField *field, const QString &name,
                                  AbstractDecoder *decoder);

} // namespace StructureFields
