/*
 * Checks all cells after each change of an item, and appends a row once none is empty. insertRow()
 * creates no items, so the slot does not set itself off again.
 */
#include "growingtable.h"

#include <QHeaderView>

GrowingTable::GrowingTable(int columns, QWidget *parent)
    : QTableWidget(1, columns, parent)
{
    horizontalHeader()->setStretchLastSection(true);
    connect(this, &QTableWidget::itemChanged, this, &GrowingTable::sltItemChanged);
}

QString GrowingTable::text(int row, int column) const
{
    const QTableWidgetItem *cell = item(row, column);
    return cell ? cell->text() : QString();
}

void GrowingTable::finishEditing()
{
    // Tells the base class that the current cell was left, which commits and closes its editor.
    // The current cell stays the same.
    if (state() == EditingState)
        currentChanged({}, currentIndex());
}

void GrowingTable::sltItemChanged()
{
    for (int row = rowCount() - 1; row >= 0; --row) {
        for (int column = 0; column < columnCount(); ++column) {
            if (text(row, column).isEmpty())
                return;
        }
    }
    insertRow(rowCount());
}

#include "moc_growingtable.cpp"
