/*
 * Adds one 32-bit integer behind the fields of DaAbstractChild; decode() has to read in the order
 * that encode() writes.
 */
#include "daenumvalue.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"

using namespace Qt::StringLiterals;

void DaEnumValue::encode(AbstractEncoder *encoder) const
{
    DaAbstractChild::encode(encoder);
    encoder->writeInt32(u"Value"_s, m_iValue);
}

void DaEnumValue::decode(AbstractDecoder *decoder)
{
    DaAbstractChild::decode(decoder);
    decoder->readInt32(u"Value"_s, m_iValue);
}
