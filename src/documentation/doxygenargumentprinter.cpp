/*
 * Joins the collected lines so that each starts with the prefix, and turns empty lines between
 * them into prefixed HTML line breaks.
 */
#include "doxygenargumentprinter.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

DoxygenArgumentPrinter::DoxygenArgumentPrinter(const QString &prefix)
    : DoxygenPrinter(Normal, 0)
    , m_strPrefix(prefix)
{}

QString DoxygenArgumentPrinter::content() const
{
    const QString lineBreak = u'\n' + m_strPrefix;
    return joinedLines(m_strPrefix, lineBreak, lineBreak + "<br>"_L1);
}

} // namespace NodeDocumentation
