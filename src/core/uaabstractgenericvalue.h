#pragma once

#include "core/iencodeable.h"
#include "core/zuvidestructure.h"

class DaField;
class DaStructure;
class UaAbstractGenericValuePrivate;
class UaDataType;
class UaValue;

/// A value that follows the definition of its data type instead of a class of its own.
class UaAbstractGenericValue : public ZuVideStructure, public IEncodeable
{
public:
    /// Null when the type is unknown or was deleted.
    [[nodiscard]] UaDataType *dataType() const;
    [[nodiscard]] UaNodeId dataTypeId() const;
    /// Empties the value when the type changes.
    virtual void setDataType(const UaNodeId &id) = 0;
    /// The "Default Binary" encoding of the data type; null when there is none.
    [[nodiscard]] UaNodeId binaryIdentifier() const;
    /// The structure or union definition of the data type; null when it has none.
    [[nodiscard]] DaStructure *daStructure() const;

    void encodeField(const DaField *field, const UaValue &value, AbstractEncoder *encoder) const;
    /// The name is that of the element in XML. The Null value when nothing was read.
    [[nodiscard]] UaValue decodeField(const DaField *field, const QString &name,
                                      AbstractDecoder *decoder) const;

protected:
    explicit UaAbstractGenericValue(UaAbstractGenericValuePrivate *shared);
};
