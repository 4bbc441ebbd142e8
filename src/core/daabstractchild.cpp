/*
 * Keeps the name, description and symbolic name of an entry and carries them through encoding and
 * decoding in one fixed order.
 */
#include "daabstractchild.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/symbolicnamevalidator.h"

using namespace Qt::StringLiterals;

DaAbstractChild::DaAbstractChild(const QString &name)
    : m_strName(name)
{}

void DaAbstractChild::setName(const QString &name)
{
    m_strName = name;
    // Replaces a symbolic name set earlier, so setSymbolicName() has to come after this call.
    m_strSymbolicName = SymbolicNameValidator::replaceNonWordChars(name);
}

QString DaAbstractChild::symbolicName() const
{
    return m_strSymbolicName.isEmpty() ? m_strName : m_strSymbolicName;
}

void DaAbstractChild::encode(AbstractEncoder *encoder) const
{
    encoder->writeString(u"Name"_s, m_strName);
    encoder->writeEncodeable(u"Description"_s, &m_description);
    // Writes the stored text rather than symbolicName(), so an unset one stays unset.
    encoder->writeString(u"SymbolicName"_s, m_strSymbolicName);
}

void DaAbstractChild::decode(AbstractDecoder *decoder)
{
    decoder->readString(u"Name"_s, m_strName);
    decoder->readEncodeable(u"Description"_s, &m_description);
    decoder->readString(u"SymbolicName"_s, m_strSymbolicName);
}
