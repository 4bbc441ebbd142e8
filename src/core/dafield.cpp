/*
 * Stores a field's data type, rank and optional flag, and a nested structure that the field owns.
 * Both directions keep one order, in which a flag announces whether the nested structure follows.
 */
#include "dafield.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/dastructure.h"

using namespace Qt::StringLiterals;

DaField::DaField(const QString &name)
    : DaAbstractChild(name)
{}

// Defined here because the unique_ptr needs the complete DaStructure to delete it.
DaField::~DaField() = default;

void DaField::setSubStructure(DaStructure *structure)
{
    m_pSubStructure.reset(structure);
}

void DaField::encode(AbstractEncoder *encoder) const
{
    DaAbstractChild::encode(encoder);
    encoder->writeNodeId(u"DataTypeId"_s, m_dataTypeId);
    encoder->writeInt32(u"ValueRank"_s, m_iValueRank);
    encoder->writeBoolean(u"SubStructureSet"_s, m_pSubStructure != nullptr);
    if (m_pSubStructure)
        encoder->writeEncodeable(u"SubStructure"_s, m_pSubStructure.get());
    encoder->writeBoolean(u"Optional"_s, m_bOptional);
}

void DaField::decode(AbstractDecoder *decoder)
{
    DaAbstractChild::decode(decoder);
    decoder->readNodeId(u"DataTypeId"_s, m_dataTypeId);
    decoder->readInt32(u"ValueRank"_s, m_iValueRank);

    bool hasSubStructure = false;
    if (!decoder->readBoolean(u"SubStructureSet"_s, hasSubStructure))
        hasSubStructure = false;
    m_pSubStructure.reset(hasSubStructure ? new DaStructure : nullptr);
    if (hasSubStructure) {
        // Nested structures can hold fields with further ones, so the decoder may refuse to go
        // deeper; the field then keeps an empty structure.
        if (decoder->beginNesting())
            decoder->readEncodeable(u"SubStructure"_s, m_pSubStructure.get());
        decoder->endNesting();
    }

    // Version 0 has no such entry.
    if (decoder->encodingVersionDocument() > EncodingVersion0)
        decoder->readBoolean(u"Optional"_s, m_bOptional);
}
