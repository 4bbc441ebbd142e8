#include "valuetreeview.h"

#include <QHeaderView>

#include <algorithm>
#include <utility>

ValueTreeView::ValueTreeView(QWidget *parent)
    : QTreeView(parent)
{
    setEditTriggers(AllEditTriggers);
    setVerticalScrollMode(ScrollPerPixel); // for tall editors
    header()->setStretchLastSection(false);
}

QSize ValueTreeView::minimumSizeHint() const
{
    return { QTreeView::minimumSizeHint().width(), neededHeight() };
}

void ValueTreeView::updateGeometries()
{
    QTreeView::updateGeometries();
    const int needed = neededHeight();
    if (std::exchange(m_iNeededHeight, needed) != needed)
        updateGeometry();
}

int ValueTreeView::neededHeight() const
{
    const int least = 6 * fontMetrics().height();
    const int most = 24 * fontMetrics().height();
    int rows = 0;
    for (QModelIndex row = model() ? model()->index(0, 0, rootIndex()) : QModelIndex();
         row.isValid() && rows < most; row = indexBelow(row))
        rows += rowHeight(row);
    return std::clamp(rows, least, most) + header()->sizeHint().height() + 2 * frameWidth();
}

#include "moc_valuetreeview.cpp"
