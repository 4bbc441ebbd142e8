/*
 * Turns mouse, wheel, key and menu input into selections and changes of the picture. The menu
 * actions and keys work on what is selected in the scene at that moment, and a selected box goes
 * before a selected line. From there the calls lead to insertReferences(), the graph or the
 * recursive browsing. The middle button and the plain wheel are handled here, while the wheel with
 * Ctrl is left to the scene.
 */
#include "modelview.h"
#include "nodes/zuvidenode.h"
#include "views/modelscene.h"
#include "widgets/waitcursor.h"

#include <QKeyEvent>
#include <QMenu>
#include <QScrollBar>

namespace {

// The match on type() is what permits the static cast. Null when nothing of that type is selected.
template <typename Item>
Item *firstSelected(const QGraphicsScene *scene)
{
    const QList<QGraphicsItem *> items = scene->selectedItems();
    const auto found = std::ranges::find(items, int(Item::Type), &QGraphicsItem::type);
    return found == items.end() ? nullptr : static_cast<Item *>(*found);
}

} // namespace

void ModelView::createMenus()
{
    const auto add = [this](QMenu *menu, const QString &text, const QString &help, auto slot) {
        menu->addAction(text, this, slot)->setWhatsThis(help);
    };
    m_pNodeMenu = new QMenu(tr("Node Menu"), this);
    // The lambdas look up the selection when the action is triggered, not when the menu is built.
    // The two flags are inverse and forward, in this order.
    add(m_pNodeMenu, tr("All References"), tr("Shows all referenced nodes."),
        [this] { insertReferences(selectedTarget(), true, true); });
    add(m_pNodeMenu, tr("All References From this Node"),
        tr("Shows all nodes that are referenced by this node"),
        [this] { insertReferences(selectedTarget(), false, true); });
    add(m_pNodeMenu, tr("All References To this Node"),
        tr("Shows all nodes thathave references to this node"),
        [this] { insertReferences(selectedTarget(), true, false); });
    m_pNodeMenu->addSeparator();
    add(m_pNodeMenu, tr("Remove Node"),
        tr("Removes this node from the view.nThe node is not deleted from the model."),
        &ModelView::removeSelectedItem);
    add(m_pNodeMenu, tr("Collapse"), tr("Removes the referenced nodes from the view."),
        &ModelView::sltCollapseNode);

    m_pReferenceMenu = new QMenu(tr("Reference Menu"), this);
    add(m_pReferenceMenu, tr("Browse Recursive"),
        tr("Shows all nodes that are referenced by the source node of the selected reference "
           "recursively with the same reference type."),
        &ModelView::sltBrwoseRecursive);
}

GraphicsNode *ModelView::selectedNode() const
{
    return firstSelected<GraphicsNode>(m_pScene);
}

GraphicsReference *ModelView::selectedReference() const
{
    return firstSelected<GraphicsReference>(m_pScene);
}

// A line stands for its reference type, so browsing from a selected line leads to the node of the
// type. Null when nothing is selected or that node is not loaded.
ZuVideNode *ModelView::selectedTarget() const
{
    if (const GraphicsNode *item = selectedNode())
        return item->node();
    const GraphicsReference *line = selectedReference();
    return line ? line->typeNode() : nullptr;
}

// The item must not be null.
void ModelView::selectOnly(QGraphicsItem *item)
{
    m_pScene->clearSelection();
    item->setSelected(true);
}

// Steps through the boxes and lines and from the last back to the first. Other items, such as the
// border rectangle of the scene, are skipped, and without a selection nothing happens.
void ModelView::selectNextItem()
{
    QList<QGraphicsItem *> all = items();
    all.removeIf([](const QGraphicsItem *item) {
        return item->type() != GraphicsNode::Type && item->type() != GraphicsReference::Type;
    });
    const auto selected = std::ranges::find_if(all, &QGraphicsItem::isSelected);
    if (selected == all.end())
        return;
    selectOnly(selected + 1 == all.end() ? all.first() : *(selected + 1));
    emit sigSelected(selectedTarget());
}

void ModelView::removeSelectedItem()
{
    // A box takes along the neighbours that hang on it; a line goes alone.
    if (GraphicsNode *item = selectedNode())
        removeNode(item);
    else if (GraphicsReference *line = selectedReference())
        m_graph.deleteLine(line);
}

void ModelView::sltCollapseNode()
{
    if (GraphicsNode *item = selectedNode())
        m_graph.collapse(item);
}

void ModelView::sltBrwoseRecursive()
{
    const GraphicsReference *line = selectedReference();
    if (!line || !line->startItem()->node())
        return;
    const WaitCursor cursor;
    // browseRecursive() clears the graph and with it this line, which must not be used afterwards.
    // The reference type is returned by value, so the argument outlives the line.
    Neighbourhood::browseRecursive(m_graph, line->startItem()->node(), line->referenceType());
    itemMoved();
}

void ModelView::mousePressEvent(QMouseEvent *event)
{
    // Returning before the base class keeps the press from the scene, so that dragging leaves the
    // selection alone.
    if (event->button() == Qt::MiddleButton) {
        m_dragPosition = event->pos();
        viewport()->setCursor(Qt::SizeAllCursor);
        return;
    }
    QGraphicsView::mousePressEvent(event);
    // The base class has let the scene update the selection by now.
    if (selectedNode() || selectedReference())
        emit sigSelected(selectedTarget());
}

void ModelView::mouseMoveEvent(QMouseEvent *event)
{
    if (!m_dragPosition) {
        QGraphicsView::mouseMoveEvent(event);
        return;
    }
    // The exchange stores the new position and yields the former one. From x 100 to 110 the delta
    // is 10 and the scroll bar goes back by 10, so the picture moves along with the mouse.
    const QPoint delta = event->pos() - std::exchange(*m_dragPosition, event->pos());
    horizontalScrollBar()->setValue(horizontalScrollBar()->value() - delta.x());
    verticalScrollBar()->setValue(verticalScrollBar()->value() - delta.y());
}

void ModelView::mouseReleaseEvent(QMouseEvent *event)
{
    if (std::exchange(m_dragPosition, {}))
        viewport()->unsetCursor();
    QGraphicsView::mouseReleaseEvent(event);
}

void ModelView::wheelEvent(QWheelEvent *event)
{
    if (event->modifiers().testFlag(Qt::ControlModifier)) {
        QGraphicsView::wheelEvent(event); // the scene zooms
        return;
    }
    // One notch, a delta of 120, multiplies the distance by about 1.41, and one notch back by
    // about 0.71. The layout then has to run for the boxes to follow.
    m_layout.scaleDistance(ModelScene::wheelFactor(event->angleDelta().y()));
    itemMoved();
    event->accept();
}

void ModelView::keyPressEvent(QKeyEvent *event)
{
    if (event->key() == Qt::Key_Return || event->key() == Qt::Key_Enter)
        insertReferences(selectedTarget(), true, true);
    else if (event->key() == Qt::Key_F5)
        selectNextItem();
    else if (event->matches(QKeySequence::Delete))
        removeSelectedItem();
    else
        QGraphicsView::keyPressEvent(event);
}
