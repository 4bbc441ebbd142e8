/*
 * Maps the command at the start of a line to a keyword and back, using one table for both
 * directions.
 */
#include "keywords.h"

#include "documentation/table.h"

#include <array>
#include <utility>

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

// The order matters to toString(), which returns the first match: Class gives "\class", not
// "\enum" or "\struct".
constexpr std::array g_keywords{
    std::pair{ "\\class"_L1, Keywords::Class },
    std::pair{ "\\details"_L1, Keywords::Details },
    std::pair{ "\\brief"_L1, Keywords::Brief },
    std::pair{ "\\var"_L1, Keywords::Member },
    std::pair{ "\\fn"_L1, Keywords::Member },
    std::pair{ "\\enum"_L1, Keywords::Class },
    std::pair{ "\\struct"_L1, Keywords::Class },
    std::pair{ "\\todo"_L1, Keywords::ToDo },
    std::pair{ "\\see"_L1, Keywords::See },
    std::pair{ "\\param"_L1, Keywords::Param },
    std::pair{ "\\ingroup"_L1, Keywords::InGroup },
    std::pair{ "\\defgroup"_L1, Keywords::DefGroup },
};

} // namespace

Keywords::Keyword Keywords::getKeyword(QString &line)
{
    for (const auto &[text, keyword] : g_keywords) {
        // Only the start is compared: "\param Handle the pump" gives Param and leaves "Handle the
        // pump".
        if (line.startsWith(text)) {
            line = line.mid(text.size()).trimmed();
            return keyword;
        }
    }
    // The line stays unchanged here. The full qualification is needed because Table is also an
    // enumerator of this class.
    return ::NodeDocumentation::Table::hasSeparator(line) ? Table : None;
}

QString Keywords::toString(Keyword keyword)
{
    if (keyword == Table)
        return u"Table"_s;
    for (const auto &[text, code] : g_keywords) {
        if (code == keyword)
            return text;
    }
    return {};
}

} // namespace NodeDocumentation
