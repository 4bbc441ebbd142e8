/*
 * Fits the column of a tree to its rows and tells apart what a press on a row means. A single-shot
 * timer gathers layouts, expanding, scrolling and wider names into one fit. Each press is compared
 * with the current row before and after the base class handles it; clicks and the context menu use
 * the results. Which menu entries show is decided by commandsFor() for the current node.
 */
#include "treeview.h"

#include "nodes/zuvidenode.h"
#include "services/checks/modelrefusals.h"
#include "tree/nodecommands.h"
#include "tree/uainformationmodel.h"

#include <QContextMenuEvent>
#include <QHeaderView>
#include <QMenu>
#include <QScrollBar>
#include <QToolTip>

#include <algorithm>

TreeView::TreeView(QWidget *parent)
    : QTreeView(parent)
{
    setHeaderHidden(true);
    setIndentation(14); // types stand seven levels deep, and more
    setUniformRowHeights(true); // a folder may hold thousands of nodes
    header()->setResizeContentsPrecision(200); // some screens around the rows in sight
    m_fitTimer.setSingleShot(true);
    connect(&m_fitTimer, &QTimer::timeout, this, &TreeView::sltFitColumn);
    // Starting a running timer sets it back, so a burst of signals ends in one fit.
    connect(this, &QTreeView::expanded, &m_fitTimer, qOverload<>(&QTimer::start));
    connect(verticalScrollBar(), &QScrollBar::valueChanged, &m_fitTimer,
            qOverload<>(&QTimer::start));
    connect(this, &QTreeView::clicked, this, &TreeView::sltClicked);
}

void TreeView::doItemsLayout()
{
    QTreeView::doItemsLayout();
    m_fitTimer.start();
}

void TreeView::dataChanged(const QModelIndex &topLeft, const QModelIndex &bottomRight,
                           const QList<int> &roles)
{
    QTreeView::dataChanged(topLeft, bottomRight, roles);
    // Only a row that is laid out and too narrow for its new name asks for a fit. A shorter name
    // leaves the column as it is for now.
    const QRect row = visualRect(topLeft);
    if (row.isValid() && row.width() < sizeHintForIndex(topLeft).width())
        m_fitTimer.start();
}

/// Long names are reached with the scroll bar. The header could do this itself, but measures them
/// again for each node that changes.
void TreeView::sltFitColumn()
{
    // Without rows the hint is -1, which as a minimum would mean the default of the style.
    header()->setMinimumSectionSize(std::max(sizeHintForColumn(0), 1));
}

void TreeView::setContextMenu(QMenu *menu)
{
    m_pContextMenu = menu;
}

bool TreeView::showNode(ZuVideNode *node)
{
    auto *informationModel = qobject_cast<UaInformationModel *>(model());
    const QModelIndex index = informationModel ? informationModel->provideRow(node) : QModelIndex();
    if (!index.isValid())
        return false;
    // Measured before the row becomes current, because setCurrentIndex() may scroll by itself.
    const bool isInSight = visualRect(index).intersects(viewport()->rect());
    setCurrentIndex(index);
    if (!isInSight) { // at the edge, a scroll bar that comes later would cover it
        scrollTo(currentIndex(), PositionAtCenter);
        horizontalScrollBar()->setValue(0);
    }
    return true;
}

bool TreeView::isFilteredOut(const ZuVideNode *node) const
{
    const auto *informationModel = qobject_cast<const UaInformationModel *>(model());
    return informationModel && !informationModel->isShown(node);
}

void TreeView::mousePressEvent(QMouseEvent *event)
{
    const QPersistentModelIndex pressed = indexAt(event->pos());
    // Has to be read before the base class moves the current row. With A current, a press on A
    // sets this flag; a press on B clears it, and if A is still current afterwards,
    // m_bPressRefused is set.
    m_bPressedCurrent = pressed == currentIndex();
    QTreeView::mousePressEvent(event);
    m_bPressRefused = pressed.isValid() && pressed != currentIndex();
}

void TreeView::sltClicked(const QModelIndex &index)
{
    if (m_bPressedCurrent)
        emit sigCurrentClicked(index);
}

void TreeView::currentChanged(const QModelIndex &current, const QModelIndex &previous)
{
    QTreeView::currentChanged(current, previous);
    emit sigCurrentChanged(current);
}

void TreeView::contextMenuEvent(QContextMenuEvent *event)
{
    ZuVideNode *node = UaInformationModel::node(selectedNode());
    const bool fromKeyboard = event->reason() == QContextMenuEvent::Keyboard;
    // The menu key means the current row, so an earlier refused press does not hold it back.
    if (!m_pContextMenu || !node || (m_bPressRefused && !fromKeyboard))
        return;
    const QList<Command> commands = commandsFor(node);
    for (QAction *entry : m_pContextMenu->actions())
        entry->setVisible(commands.contains(entry->data().value<Command>()));
    const QPoint position = fromKeyboard
        ? viewport()->mapToGlobal(visualRect(selectedNode()).bottomLeft())
        : event->globalPos();
    // With all entries hidden the menu would be empty, so a tip takes its place.
    if (commands.isEmpty())
        QToolTip::showText(position, ModelRefusals::noRoomAbove(node->nodeId().namespaceIndex()));
    else
        m_pContextMenu->popup(position);
}

#include "moc_treeview.cpp"
