/*
 * Splits the viewport width of a tree view among its columns. fit() first takes off the widths
 * that are fixed, then deals out the rest to the text columns in proportion to their wanted
 * widths. It runs again when the viewport is resized or shown, when a header edge is dragged and
 * when a width is set from outside. Dragged widths also go into a hash shared by the whole
 * program, which a new table of the same kind copies when it is built.
 */
#include "columnfit.h"

#include <QEvent>
#include <QHeaderView>
#include <QScopedValueRollback>
#include <QTreeView>

#include <algorithm>

static constexpr int iconWidth = 30;
/// A column up to this width holds a number or a flag, and would lose its title if it shrank.
static constexpr int narrowWidth = 90;
static constexpr double smallestShare = 0.5;

/// By column, for each kind of table.
static QHash<QByteArray, QHash<int, int>> &chosenWidths()
{
    static QHash<QByteArray, QHash<int, int>> s_hashWidths;
    return s_hashWidths;
}

ColumnFit::ColumnFit(QTreeView *view, const QByteArray &kind, int columns,
                     const QList<int> &iconColumns)
    : QObject(view)
    , m_pView(view)
    , m_kind(kind)
    , m_iColumns(columns)
    , m_lstIconColumns(iconColumns)
    , m_hashChosenWidths(chosenWidths().value(kind))
{
    view->header()->setMinimumSectionSize(iconWidth); // a large font would ask for more
    fit();
    view->viewport()->installEventFilter(this);
    connect(view->header(), &QHeaderView::sectionResized, this, &ColumnFit::sltSectionResized);
}

// The view must already have its ColumnFit, which is looked up among its children and used at
// once.
void ColumnFit::setWantedWidth(QTreeView *view, int column, int width)
{
    auto *columns = view->findChild<ColumnFit *>();
    columns->m_hashWantedWidths.insert(column, width);
    columns->fit();
}

void ColumnFit::makeWider(QTreeView *view, int column, int width)
{
    if (view->columnWidth(column) >= width)
        return;
    auto *columns = view->findChild<ColumnFit *>();
    // This goes into the table's own hash only, and m_bFitting keeps the resize that follows from
    // reaching the shared one.
    columns->m_hashChosenWidths.insert(column, width);
    columns->fit();
}

int ColumnFit::wantedWidth(int column) const
{
    return m_hashWantedWidths.value(column, column < 3 ? 200 : 150);
}

std::optional<int> ColumnFit::fixedWidth(int column) const
{
    // A chosen width comes first, so it also overrides the rule for narrow columns below.
    if (const auto chosen = m_hashChosenWidths.constFind(column);
        chosen != m_hashChosenWidths.constEnd())
        return *chosen;
    if (m_lstIconColumns.contains(column))
        return iconWidth;
    if (const int width = wantedWidth(column); width <= narrowWidth)
        return std::max({ width, iconWidth, m_pView->header()->sectionSizeHint(column) });
    return {};
}

bool ColumnFit::eventFilter(QObject * /*watched*/, QEvent *event)
{
    if (event->type() == QEvent::Resize || event->type() == QEvent::Show)
        fit();
    return false;
}

void ColumnFit::fit(int position)
{
    const auto stays
        = [&](int column) { return m_pView->header()->visualIndex(column) < position; };
    int room = m_pView->viewport()->width();
    int wanted = 0;
    for (int column = 0; column < m_iColumns; ++column) {
        if (m_pView->isColumnHidden(column))
            continue;
        if (stays(column))
            room -= m_pView->columnWidth(column);
        else if (const std::optional<int> width = fixedWidth(column))
            room -= *width;
        else
            wanted += wantedWidth(column);
    }
    // With a viewport of 800, four icons of 30 and texts wanting 200, 200 and 150, room is 680 and
    // wanted 550. The share of about 1.236 gives 247, 247 and 185. In a viewport of 300 the share
    // stops at 0.5, and the columns reach beyond the view.
    const double share = std::max(double(room) / std::max(wanted, 1), smallestShare);
    const QScopedValueRollback fitting(m_bFitting, true);
    for (int column = 0; column < m_iColumns; ++column) {
        if (!stays(column))
            m_pView->setColumnWidth(column,
                                    fixedWidth(column).value_or(int(wantedWidth(column) * share)));
    }
}

/// Columns that are hidden or shown change their width, too, and the last one follows the view.
void ColumnFit::sltSectionResized(int column, int oldWidth, int newWidth)
{
    // One past the column's visual place: this equals count() for the last section, and is where
    // fit() starts, so columns up to the dragged one keep their widths.
    const int position = m_pView->header()->visualIndex(column) + 1;
    if (m_bFitting || oldWidth == 0 || newWidth == 0 || position == m_pView->header()->count()
        || m_lstIconColumns.contains(column))
        return;
    m_hashChosenWidths.insert(column, newWidth);
    chosenWidths()[m_kind].insert(column, newWidth);
    fit(position); // the edge stays under the mouse
}

#include "moc_columnfit.cpp"
