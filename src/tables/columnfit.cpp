#include "columnfit.h"

#include <QEvent>
#include <QHeaderView>
#include <QScopedValueRollback>
#include <QTreeView>

#include <algorithm>

static constexpr int iconWidth = 30;
/// A column up to this width holds a number or a flag, and would lose its title if it shrank.
static constexpr int narrowWidth = 140;
static constexpr double smallestShare = 0.5;
/// A font of this height needs no more than the usual widths.
static constexpr double smallFontHeight = 12;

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
{
    fit();
    restoreWidths();
    view->viewport()->installEventFilter(this);
    connect(view->header(), &QHeaderView::sectionResized, this, &ColumnFit::sltSectionResized);
}

void ColumnFit::setWantedWidth(QTreeView *view, int column, int width)
{
    auto *columns = view->findChild<ColumnFit *>();
    columns->m_hashWantedWidths.insert(column, width);
    if (!columns->m_bResized)
        columns->fit();
}

void ColumnFit::makeWider(QTreeView *view, int column, int width)
{
    auto *columns = view->findChild<ColumnFit *>();
    if (view->columnWidth(column) >= width)
        return;
    const QScopedValueRollback fitting(columns->m_bFitting, true);
    view->setColumnWidth(column, width);
    columns->m_bResized = true;
}

int ColumnFit::wantedWidth(int column) const
{
    const int width = m_lstIconColumns.contains(column)
        ? iconWidth
        : m_hashWantedWidths.value(column, column < 3 ? 200 : 150);
    return std::max(width, m_pView->header()->minimumSectionSize());
}

bool ColumnFit::eventFilter(QObject * /*watched*/, QEvent *event)
{
    if ((event->type() == QEvent::Resize || event->type() == QEvent::Show) && !m_bResized)
        fit();
    return false;
}

void ColumnFit::fit()
{
    int room = m_pView->viewport()->width();
    int wanted = 0;
    for (int column = 0; column < m_iColumns; ++column) {
        if (m_pView->isColumnHidden(column))
            continue;
        if (const int width = wantedWidth(column); width <= narrowWidth)
            room -= width;
        else
            wanted += width;
    }
    const double largestShare = std::max(m_pView->fontMetrics().height() / smallFontHeight, 1.0);
    const double share
        = std::clamp(double(room) / std::max(wanted, 1), smallestShare, largestShare);
    const QScopedValueRollback fitting(m_bFitting, true);
    for (int column = 0; column < m_iColumns; ++column) {
        const int width = wantedWidth(column);
        m_pView->setColumnWidth(column, width <= narrowWidth ? width : int(width * share));
    }
}

void ColumnFit::keepWidths() const
{
    for (int column = 0; column < m_iColumns; ++column) {
        if (!m_pView->isColumnHidden(column))
            chosenWidths()[m_kind].insert(column, m_pView->columnWidth(column));
    }
}

void ColumnFit::restoreWidths()
{
    const QScopedValueRollback fitting(m_bFitting, true);
    const QHash<int, int> widths = chosenWidths().value(m_kind);
    for (const auto &[column, width] : widths.asKeyValueRange())
        m_pView->setColumnWidth(column, width);
    m_bResized = !widths.isEmpty();
}

/// Columns that are hidden or shown change their width, too, and the last ones follow the view.
void ColumnFit::sltSectionResized(int column, int oldWidth, int newWidth)
{
    if (m_bFitting || oldWidth == 0 || newWidth == 0 || column >= m_iColumns - 1
        || m_lstIconColumns.contains(column))
        return;
    m_bResized = true;
    keepWidths();
}

#include "moc_columnfit.cpp"
