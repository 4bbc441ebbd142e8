/*
 * Turns versions into text and back, orders them and stores them as three whole numbers.
 * Comparison goes by number and not by text, so 1.10.0 comes after 1.9.9.
 */
#include "versionnumber.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"

#include <QStringList>

#include <tuple>

using namespace Qt::StringLiterals;

VersionNumber VersionNumber::fromString(const QString &text)
{
    const QStringList parts = text.split(u'.');
    if (parts.size() != 3)
        return {};
    // A part that is no number counts as 0 on its own: "1.x.2" gives 1.0.2.
    return { parts.at(0).toInt(), parts.at(1).toInt(), parts.at(2).toInt() };
}

QString VersionNumber::toString() const
{
    return u"%1.%2.%3"_s.arg(m_iMajor).arg(m_iMinor).arg(m_iPatch);
}

bool VersionNumber::needsProgramUpdate(const VersionNumber &version)
{
    return VersionNumber(1, 3, 1) < version;
}

bool VersionNumber::operator==(const VersionNumber &other) const
{
    return m_iMajor == other.m_iMajor && m_iMinor == other.m_iMinor && m_iPatch == other.m_iPatch;
}

bool VersionNumber::operator<(const VersionNumber &other) const
{
    return std::tie(m_iMajor, m_iMinor, m_iPatch)
        < std::tie(other.m_iMajor, other.m_iMinor, other.m_iPatch);
}

void VersionNumber::encode(AbstractEncoder *encoder) const
{
    encoder->writeInt32(u"Major"_s, m_iMajor);
    encoder->writeInt32(u"Minor"_s, m_iMinor);
    encoder->writeInt32(u"Patch"_s, m_iPatch);
}

// Reads the fields under the same names and in the same order as encode() writes them; both must
// change together.
void VersionNumber::decode(AbstractDecoder *decoder)
{
    decoder->readInt32(u"Major"_s, m_iMajor);
    decoder->readInt32(u"Minor"_s, m_iMinor);
    decoder->readInt32(u"Patch"_s, m_iPatch);
}
