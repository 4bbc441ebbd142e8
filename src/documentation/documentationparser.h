#pragma once

#include "documentation/details.h"

#include <QString>

namespace NodeDocumentation {

class List;
class Table;

/// Reads the stored text form: paragraphs, "- " bullets and tables with '|' between the cells.
class DocumentationParser
{
public:
    explicit DocumentationParser(const QString &text);

    void process();
    [[nodiscard]] Details::Elements takeElements() { return std::move(m_lstElements); }

private:
    void processLine(const QString &line);
    void addBullet(const QString &line);
    void startTable(const QString &line);
    void addRow(const QString &line);

    List *m_pList = nullptr; ///< the list that the last line belongs to
    Table *m_pTable = nullptr; ///< the table that the last line belongs to
    Details::Elements m_lstElements;
    QString m_strText;
    bool m_bMarkdown;
};

} // namespace NodeDocumentation
