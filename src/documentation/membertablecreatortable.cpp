#include "membertablecreatortable.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace NodeDocumentation {

namespace {

QString formattedLine(const QStringList &cells, const QList<qsizetype> &widths)
{
    const qsizetype last = widths.size() - 1;
    QString line;
    for (qsizetype column = 0; column < last; ++column) {
        const QString cell = column == 0 ? cells.at(column) : u' ' + cells.at(column);
        line += cell.leftJustified(widths.at(column)) + u'|';
    }
    // Doxygen drops a row that ends in an empty cell.
    return line + u' ' + (cells.at(last).isEmpty() ? u"&nbsp;"_s : cells.at(last));
}

} // namespace

MemberTableCreatorTable::MemberTableCreatorTable(const QStringList &header)
    : m_lstHeader(header)
{}

void MemberTableCreatorTable::addRow(const QStringList &row)
{
    QStringList cells = row;
    cells.resize(std::max(cells.size(), m_lstHeader.size()));
    m_lstRows.append(cells);
}

QStringList MemberTableCreatorTable::toFormatedStringList() const
{
    const QList<qsizetype> widths = columnWidths();
    QStringList rules;
    for (const qsizetype width : widths)
        rules.append(QString(width, u'-'));

    QStringList lines{ formattedLine(m_lstHeader, widths), rules.join(u'|') };
    for (const QStringList &row : m_lstRows)
        lines.append(formattedLine(row, widths));
    return lines;
}

QList<qsizetype> MemberTableCreatorTable::columnWidths() const
{
    const qsizetype last = m_lstHeader.size() - 1;
    QList<qsizetype> widths;
    for (qsizetype column = 0; column <= last; ++column) {
        qsizetype width = m_lstHeader.at(column).length();
        for (const QStringList &row : m_lstRows)
            width = std::max(width, row.at(column).length());
        widths.append(column == 0 || column == last ? width + 1 : width + 2);
    }
    return widths;
}

} // namespace NodeDocumentation
