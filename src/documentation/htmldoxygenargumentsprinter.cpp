/*
 * Renders documentation so that it fits on one line: lines are joined with blanks, empty lines
 * turn into HTML line breaks, and tables are written as HTML, which needs no line breaks between
 * rows.
 */
#include "htmldoxygenargumentsprinter.h"

#include "documentation/table.h"

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

void HtmlDoxygenArgumentsPrinter::writeTable(const Table *table)
{
    QString text = u"<table><tr>"_s;
    for (const QString &title : table->headerData())
        text += "<th>"_L1 + title + "</th>"_L1;
    text += "</tr>"_L1;
    for (int row = 0; row < table->rows(); ++row) {
        text += "<tr>"_L1;
        for (int column = 0; column < table->columns(); ++column)
            text += "<td>"_L1 + cellText(table->element(row, column)) + "</td>"_L1;
        text += "</tr>"_L1;
    }
    m_lstLines.append(text + "</table>"_L1);
}

QString HtmlDoxygenArgumentsPrinter::content() const
{
    return joinedLines(QString(), u" "_s, u"<br>"_s);
}

QString HtmlDoxygenArgumentsPrinter::cellText(const Paragraph *cell) const
{
    // A null element gives an empty cell, so the columns after it keep their place.
    if (!cell)
        return {};
    HtmlDoxygenArgumentsPrinter printer(namespaceMapping());
    printer.writeParagraph(cell);
    return printer.content();
}

} // namespace NodeDocumentation
