#pragma once

#include "core/iencodeable.h"
#include "core/sharedvalueptr.h"

#include <QString>

class UaLocalizedTextPrivate;

/// A text and the locale it is written in.
class UaLocalizedText : public IEncodeable
{
public:
    UaLocalizedText();
    UaLocalizedText(const QString &text, const QString &locale);
    /// A text that the program makes itself, with the default locale.
    explicit UaLocalizedText(const char *text);
    UaLocalizedText(const UaLocalizedText &other);
    UaLocalizedText &operator=(const UaLocalizedText &other);
    ~UaLocalizedText() override;

    [[nodiscard]] QString text() const;
    void setText(const QString &text);
    [[nodiscard]] QString locale() const;
    void setLocale(const QString &locale);

    /// A locale other than the default one makes a text without characters not empty.
    [[nodiscard]] bool isEmpty() const;
    void clear();

    bool operator==(const UaLocalizedText &other) const;
    bool operator<(const UaLocalizedText &other) const;

    void encode(AbstractEncoder *encoder) const override;
    void decode(AbstractDecoder *decoder) override;

    /// Empty.
    static const QString defaultLocale;

private:
    SharedValuePtr<UaLocalizedTextPrivate> m_pPrivate;
};
