#pragma once

#include "core/iencodeable.h"
#include "core/zuvidestructure.h"

/// The OPC UA structure Range.
class UaRange : public ZuVideStructure, public IEncodeable
{
public:
    UaRange();
    UaRange(double low, double high);
    /// Shares the structure's data when it is a range, else empty.
    explicit UaRange(const ZuVideStructure &structure);

    [[nodiscard]] double low() const;
    void setLow(double low);
    [[nodiscard]] double high() const;
    void setHigh(double high);
    bool operator==(const UaRange &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;
};
