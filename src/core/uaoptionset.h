#pragma once

#include "core/iencodeable.h"
#include "core/zuvidestructure.h"

#include <QByteArray>

class DaEnumeration;

/// The OPC UA structure OptionSet: bits, the mask of those that exist, and what names them.
///
/// The first option is the lowest bit of the first byte.
class UaOptionSet : public ZuVideStructure, public IEncodeable
{
public:
    UaOptionSet();
    UaOptionSet(const QByteArray &value, const QByteArray &validBits);
    /// All options of the enumeration, none of them set.
    explicit UaOptionSet(const DaEnumeration *enumeration);
    UaOptionSet(const QByteArray &value, const DaEnumeration *enumeration);
    /// Shares the structure's data when it is an option set, else empty.
    explicit UaOptionSet(const ZuVideStructure &structure);

    [[nodiscard]] QByteArray value() const;
    void setValue(const QByteArray &value);
    [[nodiscard]] QByteArray validBits() const;
    void setValidBits(const QByteArray &validBits);
    /// Not owned; null when nothing names the bits, or no longer.
    [[nodiscard]] const DaEnumeration *enumeration() const;
    /// Clears every option.
    void setEnumeration(const DaEnumeration *enumeration);
    /// Each value of the enumeration gets a valid bit; without one nothing changes.
    void validBitsFromEnumeration();
    bool operator==(const UaOptionSet &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
