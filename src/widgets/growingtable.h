#pragma once

#include <QTableWidget>

/// A table of texts that gets another row as soon as every cell is filled.
class GrowingTable : public QTableWidget
{
    Q_OBJECT

public:
    /// Starts with one empty row.
    explicit GrowingTable(int columns, QWidget *parent = nullptr);

    /// Empty for a cell that was never edited.
    [[nodiscard]] QString text(int row, int column) const;
    /// Takes over what is being typed: a shortcut presses a button without moving the focus.
    void finishEditing();

private:
    void sltItemChanged();
};
