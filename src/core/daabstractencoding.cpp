/*
 * Keeps the qualified name and the symbolic name of a definition together and writes both ahead of
 * what derived classes add. setName() fills both members, so a symbolic name that differs has to
 * be set after it, as setNames() does.
 */
#include "daabstractencoding.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/symbolicnamevalidator.h"
#include "core/xmltext.h"

using namespace Qt::StringLiterals;

void DaAbstractEncoding::setName(const UaQualifiedName &name)
{
    m_name = name;
    m_strSymbolicName = SymbolicNameValidator().repalceInvalidChars(name.name());
}

void DaAbstractEncoding::setNames(const UaQualifiedName &browseName, const QString &symbolicName)
{
    setName(browseName);
    // When both texts are equal, the name that setName() has just derived stays, with invalid
    // characters replaced.
    if (symbolicName != browseName.name())
        setSymbolicName(symbolicName);
}

QString DaAbstractEncoding::symbolicName() const
{
    return m_strSymbolicName.isEmpty() ? m_name.name() : m_strSymbolicName;
}

QString DaAbstractEncoding::elementName() const
{
    // A name that XML does not allow gives way to the symbolic one.
    return XmlText::isElementName(m_name.name()) ? m_name.name() : symbolicName();
}

void DaAbstractEncoding::encode(AbstractEncoder *encoder) const
{
    encoder->writeQualifiedName(u"Name"_s, m_name);
    encoder->writeString(u"SymbolicName"_s, m_strSymbolicName);
}

void DaAbstractEncoding::decode(AbstractDecoder *decoder)
{
    decoder->readQualifiedName(u"Name"_s, m_name);
    decoder->readString(u"SymbolicName"_s, m_strSymbolicName);
}
