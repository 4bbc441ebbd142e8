/*
 * Keeps the two limits of a range in private data that copies can share, and reads and writes them
 * as the fields Low and High. Getters read the data in place, setters detach it first. The limits
 * are not checked against each other, so callers must not rely on low being below high.
 */
#include "uarange.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/textforms.h"

using namespace Qt::StringLiterals;

class UaRangePrivate final : public ZuVideStructurePrivate
{
public:
    [[nodiscard]] Kind kind() const override { return Range; }
    [[nodiscard]] UaNodeId xmlIdentifier() const override { return BaseNodeId::RangeXml; }
    // Gives a field as text by its exact, case-sensitive name; another key yields an empty string.
    [[nodiscard]] QString read(const QString &key) const override
    {
        if (key == "Low"_L1)
            return TextForms::fromNumber(m_dLow);
        if (key == "High"_L1)
            return TextForms::fromNumber(m_dHigh);
        return {};
    }

    double m_dLow = 0.0;
    double m_dHigh = 0.0;
};

UaRange::UaRange()
    : ZuVideStructure(sharedEmpty<UaRangePrivate>())
{}

UaRange::UaRange(double low, double high)
    : ZuVideStructure(new UaRangePrivate)
{
    auto *data = m_pPrivate.detachedAs<UaRangePrivate>();
    data->m_dLow = low;
    data->m_dHigh = high;
}

// Only data of the kind Range is shared, since the accessors read it as UaRangePrivate.
UaRange::UaRange(const ZuVideStructure &structure)
    : ZuVideStructure(structure.kind() == ZuVideStructurePrivate::Range ? structure : UaRange())
{}

double UaRange::low() const
{
    return m_pPrivate.as<UaRangePrivate>()->m_dLow;
}

void UaRange::setLow(double low)
{
    m_pPrivate.detachedAs<UaRangePrivate>()->m_dLow = low;
}

double UaRange::high() const
{
    return m_pPrivate.as<UaRangePrivate>()->m_dHigh;
}

void UaRange::setHigh(double high)
{
    m_pPrivate.detachedAs<UaRangePrivate>()->m_dHigh = high;
}

bool UaRange::operator==(const UaRange &other) const
{
    // Doubles are compared exactly. Shared data is equal even if a limit is NaN, which the second
    // test would deny.
    return m_pPrivate == other.m_pPrivate || (low() == other.low() && high() == other.high());
}

void UaRange::encode(AbstractEncoder *encoder) const
{
    encoder->writeDouble(u"Low"_s, low());
    encoder->writeDouble(u"High"_s, high());
}

void UaRange::decode(AbstractDecoder *decoder)
{
    // Both limits are read first, in the order encode() writes them, and then replace the old ones
    // together.
    double low = 0.0;
    double high = 0.0;
    decoder->readDouble(u"Low"_s, low);
    decoder->readDouble(u"High"_s, high);
    *this = UaRange(low, high);
}
