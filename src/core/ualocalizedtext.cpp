#include "ualocalizedtext.h"

#include "core/abstractdecoder.h"
#include "core/abstractencoder.h"
#include "core/refcounted.h"

using namespace Qt::StringLiterals;

/// Files tell an empty string from none. Equal texts are written alike.
static QString withoutEmpty(const QString &string)
{
    return string.isEmpty() ? QString() : string;
}

class UaLocalizedTextPrivate final : public RefCounted
{
public:
    UaLocalizedTextPrivate() = default;
    UaLocalizedTextPrivate(const QString &text, const QString &locale)
        : m_strText(withoutEmpty(text))
        , m_strLocale(withoutEmpty(locale))
    {}

    QString m_strText;
    QString m_strLocale;
};

const QString UaLocalizedText::defaultLocale;

UaLocalizedText::UaLocalizedText()
    : m_pPrivate(sharedEmpty<UaLocalizedTextPrivate>())
{}

UaLocalizedText::UaLocalizedText(const QString &text, const QString &locale)
    : m_pPrivate(new UaLocalizedTextPrivate(text, locale))
{}

UaLocalizedText::UaLocalizedText(const char *text)
    : UaLocalizedText(QString::fromLatin1(text), defaultLocale)
{}

UaLocalizedText::UaLocalizedText(const UaLocalizedText &other) = default;
UaLocalizedText &UaLocalizedText::operator=(const UaLocalizedText &other) = default;
UaLocalizedText::~UaLocalizedText() = default;

QString UaLocalizedText::text() const
{
    return m_pPrivate->m_strText;
}

void UaLocalizedText::setText(const QString &text)
{
    if (text != m_pPrivate->m_strText)
        m_pPrivate.detached()->m_strText = withoutEmpty(text);
}

QString UaLocalizedText::locale() const
{
    return m_pPrivate->m_strLocale;
}

void UaLocalizedText::setLocale(const QString &locale)
{
    if (locale != m_pPrivate->m_strLocale)
        m_pPrivate.detached()->m_strLocale = withoutEmpty(locale);
}

bool UaLocalizedText::isEmpty() const
{
    return m_pPrivate->m_strText.isEmpty()
        && (m_pPrivate->m_strLocale.isEmpty() || m_pPrivate->m_strLocale == defaultLocale);
}

void UaLocalizedText::clear()
{
    *this = UaLocalizedText();
}

bool UaLocalizedText::operator==(const UaLocalizedText &other) const
{
    return m_pPrivate == other.m_pPrivate
        || (m_pPrivate->m_strText == other.m_pPrivate->m_strText
            && m_pPrivate->m_strLocale == other.m_pPrivate->m_strLocale);
}

bool UaLocalizedText::operator<(const UaLocalizedText &other) const
{
    const int order = m_pPrivate->m_strText.compare(other.m_pPrivate->m_strText);
    return order != 0 ? order < 0 : m_pPrivate->m_strLocale < other.m_pPrivate->m_strLocale;
}

void UaLocalizedText::encode(AbstractEncoder *encoder) const
{
    encoder->writeString(u"Locale"_s, locale());
    encoder->writeString(u"Text"_s, text());
}

void UaLocalizedText::decode(AbstractDecoder *decoder)
{
    QString locale;
    QString text;
    decoder->readString(u"Locale"_s, locale);
    decoder->readString(u"Text"_s, text);
    setLocale(locale);
    setText(text);
}
