#pragma once

#include <QList>

class DaField;
class DaStructure;
class UaDataType;

/// What one data type of a supertype chain adds to the values of a structure.
struct StructureLevel
{
    const UaDataType *dataType;
    /// Null when the data type adds no fields.
    const DaStructure *definition;

    /// The levels below Structure, base type first.
    [[nodiscard]] static QList<StructureLevel> of(const UaDataType *dataType);
    /// The fields of all levels in that order, which is that of the values too.
    [[nodiscard]] static QList<const DaField *> fieldsOf(const UaDataType *dataType);
    /// Whether all data types are loaded by which a value of this one is read. Null is none.
    [[nodiscard]] static bool isWhole(const UaDataType *dataType);
    /// Whether values of the type can be held. A few types with several fields of each other ask
    /// for millions of parts, even in a value that states none.
    [[nodiscard]] static bool hasBoundedValues(const UaDataType *dataType);
};
