#pragma once

#include "core/daabstractencoding.h"
#include "core/dafield.h"

#include <QList>

/// The definition of a structure. Owns its fields; those of base types are not among them.
class DaStructure : public DaAbstractEncoding
{
public:
    DaStructure() = default;
    ~DaStructure() override;

    [[nodiscard]] Type type() const override { return Structure; }
    [[nodiscard]] int numChildren() const override { return int(m_lstFields.size()); }
    [[nodiscard]] DaField *child(int index) const override { return m_lstFields.at(index); }

    /// Takes ownership.
    virtual void addField(DaField *field);
    void clearFields();
    [[nodiscard]] int numOptional() const;

    /// The name of the base data type.
    [[nodiscard]] UaQualifiedName baseType() const { return m_baseType; }
    void setBaseType(const UaQualifiedName &name) { m_baseType = name; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    QList<DaField *> m_lstFields;
    UaQualifiedName m_baseType;
};
