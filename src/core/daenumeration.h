#pragma once

#include "core/daabstractencoding.h"
#include "core/daenumvalue.h"

#include <QList>

#include <memory>

/// The definition of an enumeration, or of the bits of an option set. Owns its values.
class DaEnumeration : public DaAbstractEncoding
{
public:
    DaEnumeration() = default;
    ~DaEnumeration() override;

    [[nodiscard]] Type type() const override { return Enumeration; }
    [[nodiscard]] int numChildren() const override { return int(m_lstValues.size()); }
    [[nodiscard]] DaEnumValue *child(int index) const override { return m_lstValues.at(index); }

    /// Takes ownership.
    void addEnumValue(DaEnumValue *value);
    void clearValues();

    /// Expires with this definition, which values refer to but do not own.
    [[nodiscard]] std::weak_ptr<const void> lifetime() const { return m_pLifetime; }

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

private:
    QList<DaEnumValue *> m_lstValues;
    std::shared_ptr<const void> m_pLifetime = std::make_shared<char>();
};
