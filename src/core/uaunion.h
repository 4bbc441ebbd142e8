#pragma once

#include "core/uaabstractgenericvalue.h"

#include <QByteArray>
#include <QList>

class QDomNode;

/// A value of a union data type: one of its fields, or none.
class UaUnion : public UaAbstractGenericValue
{
public:
    UaUnion();
    explicit UaUnion(const UaNodeId &dataTypeId);
    /// Decodes the body of an extension object. The map gives the loaded namespace index for each
    /// one of the body. Without data type when a binary body does not fit it.
    UaUnion(const UaNodeId &encodingId, const QList<quint16> &namespaceMap, const QDomNode &body);
    UaUnion(const UaNodeId &encodingId, const QList<quint16> &namespaceMap, const QByteArray &body);
    /// Shares the structure's data when it is a union, else empty.
    explicit UaUnion(const ZuVideStructure &structure);

    void setDataType(const UaNodeId &id) override;
    [[nodiscard]] UaValue value() const;
    /// The selected field of the definition; null when none is selected.
    [[nodiscard]] DaField *field() const;
    /// Selects the field; nothing is selected when the definition does not have it.
    void setField(const QString &name, const UaValue &value);
    void setField(const DaField *field, const UaValue &value);
    bool operator==(const UaUnion &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
