#pragma once

#include "core/iencodeable.h"
#include "core/ualocalizedtext.h"
#include "core/zuvidestructure.h"

/// The OPC UA structure EnumValueType: one value of an enumeration.
class UaEnumValueType : public IEncodeable, public ZuVideStructure
{
public:
    UaEnumValueType();
    UaEnumValueType(qint64 value, const UaLocalizedText &displayName,
                    const UaLocalizedText &description);
    /// Shares the structure's data when it is an enumeration value, else empty.
    explicit UaEnumValueType(const ZuVideStructure &structure);

    [[nodiscard]] qint64 value() const;
    void setValue(qint64 value);
    [[nodiscard]] UaLocalizedText displayName() const;
    void setDisplayName(const UaLocalizedText &name);
    [[nodiscard]] UaLocalizedText description() const;
    void setDescription(const UaLocalizedText &description);
    bool operator==(const UaEnumValueType &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
