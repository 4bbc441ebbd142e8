#pragma once

#include <QSet>
#include <QStringList>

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
    [[nodiscard]] static QString repaired(const QString &text)
    {
        return SymbolicNameValidator().repalceInvalidChars(text);
    }
    /// What a definition stores for a name: valid, or a reserved word in capitals, so that files
    /// take it over. Only an empty name stays empty.
    [[nodiscard]] static QString toStoredName(const QString &text);

    /// Repairs can make the names of siblings alike: then the position follows.
    [[nodiscard]] static QString distinctName(QString identifier, const QSet<QString> &taken,
                                              qsizetype position);
    /// The repaired names of siblings, each unlike the others and the taken ones. Empty ones stay.
    [[nodiscard]] static QStringList distinctNames(const QStringList &names,
                                                   QString (*repair)(const QString &),
                                                   QSet<QString> taken = {});
    /// Whether the symbolic name is the text, or what became of it by these ways.
    [[nodiscard]] static bool isMadeFrom(const QString &symbolicName, const QString &text);

    /// Letters, digits and marks of all languages stay.
    [[nodiscard]] static QString replaceNonWordChars(QString text);
};
