#pragma once

#include <QString>

/// Tells whether a text can be an identifier in generated code, and makes one from any text.
class SymbolicNameValidator
{
public:
    enum Result : int { Valid = 0, NoIdentifier = 1, ReservedWord = 2, Empty = 3 };

    [[nodiscard]] int validate(const QString &name) const;
    /// A valid text stays as it is. The result is mostly valid, but not for every text: validate it
    /// where that matters.
    [[nodiscard]] QString repalceInvalidChars(const QString &text) const;

    /// Always an identifier, whatever a file holds. One that is an identifier stays as it is.
    [[nodiscard]] static QString toIdentifier(const QString &text);
    /// Letters, digits and marks of all languages stay.
    [[nodiscard]] static QString replaceNonWordChars(QString text);
};
