#include "abstractdecoder.h"

#include "core/iencodeable.h"

bool AbstractDecoder::readEncodeable(const QString & /*name*/, IEncodeable *object)
{
    object->decode(this);
    return !isCorrupt();
}

bool AbstractDecoder::beginNesting()
{
    static constexpr int maximumDepth = 100;
    if (++m_iDepth > maximumDepth)
        setCorrupt();
    return !isCorrupt();
}
