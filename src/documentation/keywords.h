#pragma once

#include <QString>

namespace NodeDocumentation {

/// The words that start a line of a documentation file.
class Keywords
{
public:
    enum Keyword : int {
        None = 0,
        Class = 1, ///< also an enumeration or a structure
        Details = 2,
        Brief = 3,
        Member = 4, ///< a variable or a method
        ToDo = 5,
        Table = 6, ///< no word, but an unescaped '|' in the line
        See = 7,
        Param = 8,
        InGroup = 9,
        DefGroup = 10
    };

    /// Takes a recognised word off the start of the line and trims the rest.
    [[nodiscard]] static Keyword getKeyword(QString &line);
    [[nodiscard]] static QString toString(Keyword keyword);
};

} // namespace NodeDocumentation
