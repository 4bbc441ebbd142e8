/*
 * Owns the fields of a structure and stores them as a count, the children and then the base type's
 * name. Unions inherit all of this and differ in type() alone.
 */
#include "dastructure.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"

#include <algorithm>

using namespace Qt::StringLiterals;

DaStructure::~DaStructure()
{
    qDeleteAll(m_lstFields);
}

void DaStructure::addField(DaField *field)
{
    m_lstFields.append(field);
}

void DaStructure::clearFields()
{
    qDeleteAll(m_lstFields);
    // The pointers are dangling after qDeleteAll(), so the list has to be emptied as well.
    m_lstFields.clear();
}

int DaStructure::numOptional() const
{
    return int(std::ranges::count_if(m_lstFields, &DaField::isOptional));
}

void DaStructure::encode(AbstractEncoder *encoder) const
{
    DaAbstractEncoding::encode(encoder);
    encoder->writeUInt32(u"NoOfChildren"_s, quint32(m_lstFields.size()));
    for (const DaField *field : m_lstFields)
        encoder->writeEncodeable(u"Child"_s, field);
    encoder->writeQualifiedName(u"BaseType"_s, m_baseType);
}

void DaStructure::decode(AbstractDecoder *decoder)
{
    DaAbstractEncoding::decode(decoder);
    quint32 count = 0;
    // Goes on with no fields instead of returning, so that the base type is still read.
    if (!decoder->readUInt32(u"NoOfChildren"_s, count))
        count = 0;
    for (quint32 i = 0; i < count; ++i) {
        auto field = std::make_unique<DaField>(QString());
        if (!decoder->readEncodeable(u"Child"_s, field.get())) {
            // The rest can't be relied on after a broken child; fields read before it stay.
            decoder->setCorrupt();
            return;
        }
        addField(field.release());
    }
    decoder->readQualifiedName(u"BaseType"_s, m_baseType);
}
