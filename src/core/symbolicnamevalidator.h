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

    /// Letters, digits and marks of all languages stay.
    [[nodiscard]] static QString replaceNonWordChars(QString text);
};
