#include "table.h"

#include "documentation/abstracttextprinter.h"
#include "documentation/paragraph.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

/// What splitLine() reads back as one cell.
QString escaped(QString text)
{
    return text.replace(u'|', "\\|"_L1);
}

QString cellText(AbstractTextPrinter *printer, const Paragraph *cell)
{
    printer->initialize();
    printer->writeParagraph(cell);
    const QString text = printer->content();
    printer->clear();
    return escaped(text);
}

/// The text as it stands in its column, with the separator to the next one.
QString alignedCell(QString text, qsizetype column, const QList<qsizetype> &widths)
{
    if (column > 0)
        text.prepend(u' ');
    if (column + 1 < widths.size())
        text = text.leftJustified(widths.at(column)) + u'|';
    return text;
}

} // namespace

Table::Table(const QStringList &header)
    : m_lstHeader(header)
{}

Table::~Table() = default;

int Table::addRow()
{
    m_lstRows.emplace_back(static_cast<std::size_t>(columns()));
    return rows() - 1;
}

bool Table::contains(int row, int column) const
{
    return row >= 0 && row < rows() && column >= 0 && column < columns();
}

const Paragraph *Table::element(int row, int column) const
{
    return contains(row, column) ? m_lstRows[row][column].get() : nullptr;
}

void Table::setTableElement(int row, int column, std::unique_ptr<Paragraph> paragraph)
{
    if (contains(row, column))
        m_lstRows[row][column] = std::move(paragraph);
}

QStringList Table::splitLine(const QString &line)
{
    QStringList cells;
    QString cell;
    for (qsizetype i = 0; i < line.size(); ++i) {
        if (line.at(i) == u'\\' && i + 1 < line.size() && line.at(i + 1) == u'|') {
            cell += u'|';
            ++i;
        } else if (line.at(i) == u'|') {
            cells.append(cell.trimmed());
            cell.clear();
        } else {
            cell += line.at(i);
        }
    }
    cells.append(cell.trimmed());
    return cells;
}

bool Table::hasSeparator(const QString &line)
{
    return line.count(u'|') > line.count("\\|"_L1);
}

bool Table::isRuleLine(const QStringList &cells)
{
    return std::all_of(cells.begin(), cells.end(),
                       [](const QString &cell) { return cell.count(u'-') == cell.length(); });
}

QString Table::toString(AbstractTextPrinter *cellPrinter) const
{
    QStringList titles;
    QList<qsizetype> widths;
    for (const QString &title : m_lstHeader) {
        titles.append(escaped(title));
        widths.append(titles.last().length());
    }

    QList<QStringList> texts;
    for (const Row &row : m_lstRows) {
        QStringList cells;
        for (qsizetype column = 0; column < columns(); ++column) {
            cells.append(row[column] ? cellText(cellPrinter, row[column].get()) : QString());
            widths[column] = std::max(widths.at(column), cells.last().length());
        }
        texts.append(cells);
    }
    for (qsizetype column = 0; column < columns(); ++column)
        widths[column] += column == 0 ? 1 : 2; // later columns start with a blank

    QString header;
    QStringList rules;
    for (qsizetype column = 0; column < columns(); ++column) {
        header += alignedCell(titles.at(column), column, widths);
        rules.append(QString(widths.at(column), u'-'));
    }

    QStringList lines{ header, rules.join(u'|') };
    for (qsizetype row = 0; row < rows(); ++row) {
        QString line;
        for (qsizetype column = 0; column < columns(); ++column) {
            if (m_lstRows[row][column])
                line += alignedCell(texts.at(row).at(column), column, widths);
        }
        lines.append(line);
    }
    return lines.join(u'\n');
}

void Table::print(AbstractPrinter *printer) const
{
    printer->writeTable(this);
}

} // namespace NodeDocumentation
