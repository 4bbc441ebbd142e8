#pragma once

#include <QStringList>

class AbstractDecoder;
class DaField;
class UaDataType;

/// How XML calls the elements that hold the fields of a structure or union.
namespace ElementNames {

/// Whether an element can be called like the field.
[[nodiscard]] bool isAllowed(const QString &fieldName);

/// In schemas, and in the bodies that are written: like the field, or by its symbolic name where
/// XML does not allow that.
[[nodiscard]] QString of(const DaField *field, const UaDataType *structure);

/// In the body that is read, for all fields in the order of the values; none in a binary one. Those
/// that the body leaves out have no element. Earlier versions wrote symbolic names.
[[nodiscard]] QStringList inBody(const UaDataType *structure, AbstractDecoder *decoder,
                                 const QList<const DaField *> &leftOut = {});

} // namespace ElementNames
