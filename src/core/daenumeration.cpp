/*
 * Holds enumeration values as raw pointers that it deletes itself, and stores them behind the base
 * part as a count followed by that many children. decode() appends to what the list already holds.
 */
#include "daenumeration.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"

using namespace Qt::StringLiterals;

DaEnumeration::~DaEnumeration()
{
    qDeleteAll(m_lstValues);
}

void DaEnumeration::addEnumValue(DaEnumValue *value)
{
    m_lstValues.append(value);
}

void DaEnumeration::clearValues()
{
    qDeleteAll(m_lstValues);
    m_lstValues.clear();
}

void DaEnumeration::encode(AbstractEncoder *encoder) const
{
    DaAbstractEncoding::encode(encoder);
    encoder->writeUInt32(u"NoOfChildren"_s, quint32(m_lstValues.size()));
    for (const DaEnumValue *value : m_lstValues)
        encoder->writeEncodeable(u"Child"_s, value);
}

void DaEnumeration::decode(AbstractDecoder *decoder)
{
    DaAbstractEncoding::decode(decoder);
    quint32 count = 0;
    // Without a count no child can be told apart, so no values are added.
    if (!decoder->readUInt32(u"NoOfChildren"_s, count))
        return;
    for (quint32 i = 0; i < count; ++i) {
        // The unique_ptr frees a half-read value on failure; release() hands over only complete
        // ones.
        auto value = std::make_unique<DaEnumValue>(QString());
        if (!decoder->readEncodeable(u"Child"_s, value.get())) {
            decoder->setCorrupt();
            return;
        }
        addEnumValue(value.release());
    }
}
