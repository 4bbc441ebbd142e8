#pragma once

#include "documentation/printable.h"

#include <QStringList>

#include <memory>
#include <vector>

namespace NodeDocumentation {

class AbstractTextPrinter;
class Paragraph;

/// A table whose column count is fixed by its header.
class Table final : public Element
{
public:
    explicit Table(const QStringList &header);
    ~Table() override;

    [[nodiscard]] QStringList headerData() const { return m_lstHeader; }
    [[nodiscard]] int columns() const { return static_cast<int>(m_lstHeader.size()); }
    [[nodiscard]] int rows() const { return static_cast<int>(m_lstRows.size()); }
    /// Appends a row of empty cells and returns its index.
    int addRow();
    /// Null for an empty cell and outside the table.
    [[nodiscard]] const Paragraph *element(int row, int column) const;
    /// Does nothing outside the table.
    void setTableElement(int row, int column, std::unique_ptr<Paragraph> paragraph);

    /// The cells of a line, without the white space around them. "\|" stands for a '|' in a cell.
    [[nodiscard]] static QStringList splitLine(const QString &line);
    /// Whether the line has more than one cell.
    [[nodiscard]] static bool hasSeparator(const QString &line);
    /// Whether the cells make the line of dashes below a header.
    [[nodiscard]] static bool isRuleLine(const QStringList &cells);

    /// The table as aligned text. The cell printer has to render a paragraph on one line.
    [[nodiscard]] QString toString(AbstractTextPrinter *cellPrinter) const;

    void print(AbstractPrinter *printer) const override;

private:
    using Row = std::vector<std::unique_ptr<Paragraph>>;

    [[nodiscard]] bool contains(int row, int column) const;

    QStringList m_lstHeader;
    std::vector<Row> m_lstRows;
};

} // namespace NodeDocumentation
