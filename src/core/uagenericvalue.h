#pragma once

#include "core/uaabstractgenericvalue.h"

#include <QByteArray>
#include <QList>

class QDomNode;

/// A value of a structure data type: one value per field, those of base types first.
class UaGenericValue : public UaAbstractGenericValue
{
public:
    UaGenericValue();
    /// With the default value of every mandatory field.
    explicit UaGenericValue(const UaNodeId &dataTypeId);
    /// Decodes the body of an extension object. The map gives the loaded namespace index for each
    /// one of the body. Without data type when a binary body does not fit it.
    UaGenericValue(const UaNodeId &encodingId, const QList<quint16> &namespaceMap,
                   const QDomNode &body);
    UaGenericValue(const UaNodeId &encodingId, const QList<quint16> &namespaceMap,
                   const QByteArray &body);
    /// Shares the structure's data when it is a generic value, else empty.
    explicit UaGenericValue(const ZuVideStructure &structure);

    /// What a mandatory field of that data type and rank holds in a new structure.
    [[nodiscard]] static UaValue defaultValue(const UaNodeId &dataTypeId, int valueRank);

    void setDataType(const UaNodeId &id) override;
    [[nodiscard]] QList<UaValue> values() const;
    /// Also reaches the fields that bear the name of one before them.
    void setValues(const QList<UaValue> &values);
    /// Null when no field has the name or it is not set.
    [[nodiscard]] UaValue field(const QString &name) const;
    [[nodiscard]] UaValue field(const DaField *field) const;
    /// An unknown name changes nothing.
    void setField(const QString &name, const UaValue &value);
    void setField(const DaField *field, const UaValue &value);
    bool operator==(const UaGenericValue &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
    /// The binary body alone. The position of a loaded namespace index in the map is written.
    [[nodiscard]] QByteArray toByteArray(const QList<quint16> &namespaceMap) const;

private:
    /// A default value as a mandatory part of structures of the enclosing types.
    UaGenericValue(const UaNodeId &dataTypeId, const QList<UaNodeId> &enclosing);
    [[nodiscard]] static UaValue defaultValue(const DaField *field,
                                              const QList<UaNodeId> &enclosing);
    [[nodiscard]] bool setsInheritedFields() const;
    [[nodiscard]] static bool setsInheritedFields(const DaField *field, const UaValue &value);
    friend class UaUnion;
};
