/*
 * A combo box that keeps each rank as item data, so ranks are found by value and the rows can be
 * rebuilt.
 */
#include "dialogwidgetvaluerank.h"

#include "nodes/zuvidenode.h"
#include "services/values/valuefit.h"

DialogWidgetValueRank::DialogWidgetValueRank(QWidget *parent)
    : QComboBox(parent)
{
    constexpr int any = -2;
    offer(any);
}

int DialogWidgetValueRank::valueRank() const
{
    return currentData().toInt();
}

void DialogWidgetValueRank::setValueRank(int valueRank)
{
    if (findData(valueRank) < 0)
        addRank(valueRank);
    setCurrentIndex(findData(valueRank));
}

void DialogWidgetValueRank::setBound(int bound)
{
    // The rebuild passes through other rows, which must not look like a choice.
    const QSignalBlocker notChosen(this);
    // Read before clear(), since an empty box would give 0, which is itself a rank.
    const int current = valueRank();
    clear();
    offer(bound);
    setValueRank(current);
}

void DialogWidgetValueRank::offer(int bound)
{
    // This is the order of the entries; the first that fits becomes the current one.
    for (const int valueRank : { -1, 1, -2, 0, -3, 2, 3, 4 }) {
        if (rankFits(valueRank, bound))
            addRank(valueRank);
    }
}

void DialogWidgetValueRank::addRank(int valueRank)
{
    addItem(ZuVideNode::valueRankToString(valueRank), valueRank);
}

#include "moc_dialogwidgetvaluerank.cpp"
