/*
 * Keeps the boxes and lines of a scene in step with the lists and the two hashes that lead from a
 * node to its box. Boxes whose node is loaded are found by the node's address, the others by
 * NodeId. A line is registered at both its ends, so it has to go through deleteLine(), and a box
 * through deleteNode(), which undo these entries before the object is destroyed.
 */
#include "nodegraph.h"

#include "nodes/zuvidenode.h"
#include "views/graphicsnode.h"
#include "views/modelscene.h"
#include "views/modelview.h"

NodeGraph::NodeGraph(ModelView *view)
    : m_pView(view)
{}

ModelScene *NodeGraph::scene() const
{
    return m_pView->modelScene();
}

GraphicsNode *NodeGraph::node(const UaNodeId &nodeId) const
{
    const ZuVideNode *node = ZuVideNode::findNode(nodeId);
    GraphicsNode *item = node ? m_mapLoaded.value(node) : m_mapMissing.value(nodeId);
    // A hash entry may outlive its node, so the box found may have another node by now, or none;
    // the comparison turns such a hit into null.
    return item && item->node() == node ? item : nullptr;
}

void NodeGraph::setCentre(GraphicsNode *item)
{
    m_lstExpandedNodes.removeOne(item);
    m_lstExpandedNodes.append(item);
}

GraphicsNode *NodeGraph::addNode(const UaNodeId &nodeId, const QPointF &position)
{
    auto *item = new GraphicsNode(nodeId, m_pView);
    m_lstNodes.append(item);
    if (item->node())
        m_mapLoaded.insert(item->node(), item);
    else
        m_mapMissing.insert(nodeId, item);
    item->setPos(position);
    scene()->addItem(item);
    return item;
}

void NodeGraph::addLine(GraphicsNode *start, GraphicsNode *end, UaReference *reference,
                        GraphicsReference::Lane lane)
{
    const auto showsIt = [&](const GraphicsReference *line) {
        return line->startItem() == start && line->endItem() == end
            && line->referenceType() == reference->referenceType();
    };
    // A line stands in the lists of both its ends, so the shorter one is enough: with 3 references
    // here and 2000 there, 3 are looked at.
    const bool startHasFewer = start->references().size() < end->references().size();
    if (start == end || std::ranges::any_of((startHasFewer ? start : end)->references(), showsIt))
        return;
    auto *line = new GraphicsReference(start, end, reference, lane);
    start->addReference(line);
    end->addReference(line);
    scene()->addItem(line);
}

void NodeGraph::deleteNode(GraphicsNode *item)
{
    emit sigDeleting(item);
    while (!item->references().isEmpty())
        deleteLine(item->references().constLast());
    m_lstNodes.removeOne(item);
    m_lstExpandedNodes.removeOne(item);
    if (item->node()) {
        m_mapLoaded.remove(item->node());
    } else {
        // Without the node its former key in m_mapLoaded is unknown, so the entries are searched
        // by their box.
        const auto isItem = [item](const auto &entry) { return entry.value() == item; };
        m_mapLoaded.removeIf(isItem);
        m_mapMissing.removeIf(isItem);
    }
    delete item;
}

void NodeGraph::deleteLine(GraphicsReference *line)
{
    for (GraphicsNode *item : { line->startItem(), line->endItem() }) {
        item->removeReference(line);
        item->setExpanded(false);
    }
    delete line;
}

void NodeGraph::removeNodesWithSingleReference(const GraphicsNode *item)
{
    for (GraphicsNode *leaf : item->leaves()) {
        if (!m_lstExpandedNodes.contains(leaf))
            deleteNode(leaf);
    }
}

void NodeGraph::collapse(GraphicsNode *item)
{
    removeNodesWithSingleReference(item);
    // Copied after the leaves have gone, so it holds no deleted lines, and deleteLine() can
    // shorten the box's own list during the loop.
    for (GraphicsReference *line : QList(item->references())) {
        if (!m_lstExpandedNodes.contains(line->otherItem(item)))
            deleteLine(line);
    }
    item->setExpanded(false);
}

void NodeGraph::clear()
{
    while (!m_lstNodes.isEmpty())
        deleteNode(m_lstNodes.constFirst());
    scene()->resetSize();
}

void NodeGraph::restoreOpacity()
{
    const QList<QGraphicsItem *> items = scene()->items();
    for (QGraphicsItem *item : items)
        item->setOpacity(1);
}

#include "moc_nodegraph.cpp"
