/*
 * Holds the decoder's parts that do not depend on the format: corrupt state, nesting depth and
 * reports.
 */
#include "abstractdecoder.h"

#include "core/iencodeable.h"
#include "core/trace.h"

bool AbstractDecoder::readEncodeable(const QString & /*name*/, IEncodeable *object)
{
    object->decode(this);
    return !isCorrupt();
}

bool AbstractDecoder::beginNesting()
{
    static constexpr int maximumDepth = 100;
    // Level 100 still passes; level 101 marks the data corrupt.
    if (++m_iDepth > maximumDepth)
        setCorrupt();
    return !isCorrupt();
}

void AbstractDecoder::report(const QString &text)
{
    if (m_pReports)
        m_pReports->append(text);
    else
        Trace::writeLine(text, Trace::Info);
}
