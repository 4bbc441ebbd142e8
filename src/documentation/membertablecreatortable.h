#pragma once

#include <QList>
#include <QStringList>

namespace NodeDocumentation {

/// Lays texts out as a table that Doxygen understands.
class MemberTableCreatorTable
{
public:
    explicit MemberTableCreatorTable(const QStringList &header);

    /// Missing cells at the end of the row stay empty.
    void addRow(const QStringList &row);
    [[nodiscard]] int rows() const { return static_cast<int>(m_lstRows.size()); }

    /// The header, the line of dashes and the rows.
    [[nodiscard]] QStringList toFormatedStringList() const;

private:
    [[nodiscard]] QList<qsizetype> columnWidths() const;

    QStringList m_lstHeader;
    QList<QStringList> m_lstRows;
};

} // namespace NodeDocumentation
