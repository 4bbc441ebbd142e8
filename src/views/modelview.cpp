/*
 * Shows a centre node with its neighbours and keeps the graph, the layout, the two animations, the
 * history and the breadcrumb bar in step. A new centre passes through reveivedBase() to
 * drawCentre(), which builds the picture anew, and itemMoved() then sets the layout going.
 * Selections leave as sigSelected, which also feeds the breadcrumb bar; a click there comes back
 * as a new centre. What arrives while the view is hidden is drawn by the show event.
 */
#include "modelview.h"

#include "nodes/zuvidenode.h"
#include "project/projectupdate.h"
#include "tree/uainformationmodel.h"
#include "views/hierarchyarea.h"
#include "views/modelscene.h"

#include <QHideEvent>

static constexpr int barHeight = 40;

ModelView::ModelView(QWidget *parent)
    : QGraphicsView(parent)
    , m_pScene(new ModelScene(this))
    , m_pHierarchyArea(new HierarchyArea(this))
{
    setScene(m_pScene);
    setViewportUpdateMode(BoundingRectViewportUpdate);
    setRenderHints(QPainter::Antialiasing | QPainter::TextAntialiasing);
    setResizeAnchor(AnchorViewCenter);
    setWhatsThis(tr("This view shows the current selected node and its referenced nodes.\n"
                    "The shape of the shown nodes represents their UA nodeclass. The reference "
                    "types are specified by their arrow head.\n"
                    "Furthermore this view supports graphical browsing by doubleclicking a node."));
    createMenus();

    connect(m_pHierarchyArea, &HierarchyArea::sigBaseToView, this, &ModelView::sltReceivedBaseNode);
    connect(this, &ModelView::sigSelected, m_pHierarchyArea, &HierarchyArea::sltBaseNode);
    // The layout is stopped when an animation starts, so the end of the animation has to set it
    // going again.
    connect(&m_expansion, &Animation::sigStopped, this, &ModelView::itemMoved);
    connect(&m_paging, &Animation::sigStopped, this, &ModelView::itemMoved);
    connect(ProjectUpdate::createInstance(), &ProjectUpdate::modelRemoved, this,
            &ModelView::refresh);
}

ModelView::~ModelView()
{
    clear(); // the items point to the view
}

void ModelView::sltReceivedIndex(const QModelIndex &index)
{
    sltReceivedBaseNode(UaInformationModel::node(index));
}

void ModelView::sltReceivedBaseNode(ZuVideNode *node)
{
    reveivedBase(node);
    appendBrowseNode(node);
}

void ModelView::insertReferences(ZuVideNode *node, bool inverse, bool forward)
{
    // A hidden view has nothing to slide, so the plain way notes the centre for later; it also
    // ignores null.
    if (!node || !isVisible()) {
        sltReceivedBaseNode(node);
        return;
    }
    GraphicsNode *item = m_graph.node(node->nodeId());
    if (!item) {
        // A node outside the picture starts a new one with its box at the origin. clear() drops
        // m_pCentre too, so the centre is set only after this.
        clear();
        item = m_graph.addNode(node->nodeId(), {});
        m_pScene->setBorder({});
    }
    m_pCentre = node;
    m_paging.stop();
    m_expansion.start(item, { .inverse = inverse, .forward = forward });
    m_layout.stop();
    selectOnly(item);
    appendBrowseNode(node);
    emit sigSelected(node);
}

// Makes no entry in the history, so that sltBack() and sltForward() can show a node while they
// move through it.
void ModelView::reveivedBase(ZuVideNode *node)
{
    if (!node)
        return;
    m_pCentre = node;
    drawCentre();
    emit sigSelected(node);
}

// Empties the graph before it looks at the centre or the visibility, which is why clear() can use
// it to wipe the picture.
void ModelView::drawCentre()
{
    m_graph.clear();
    m_layout.stop();
    m_bPostponed = !isVisible();
    if (!m_pCentre || m_bPostponed)
        return;
    GraphicsNode *item = m_graph.addNode(m_pCentre->nodeId(), {});
    m_graph.setCentre(item);
    Neighbourhood::insertAllReferencedNodes(m_graph, item);
    selectOnly(item);
    m_pScene->setBorder({});
    itemMoved();
}

void ModelView::appendBrowseNode(ZuVideNode *node)
{
    if (!node)
        return;
    m_history.append(node);
    emit sigHistoryChanged();
}

void ModelView::sltBack()
{
    reveivedBase(m_history.back());
    emit sigHistoryChanged();
}

void ModelView::sltForward()
{
    reveivedBase(m_history.forward());
    emit sigHistoryChanged();
}

void ModelView::clearHistory()
{
    m_history = {};
    emit sigHistoryChanged();
}

void ModelView::updateNode(ZuVideNode *node)
{
    GraphicsNode *item = node ? m_graph.node(node->nodeId()) : nullptr;
    if (!item)
        return;
    // The outdated picture is thrown away; drawCentre() sets m_bPostponed, and the next show event
    // draws the current state.
    if (!isVisible()) {
        drawCentre();
        return;
    }
    m_paging.stop();
    Neighbourhood::update(m_graph, item);
    itemMoved();
}

void ModelView::removeNode(GraphicsNode *item)
{
    if (!item)
        return;
    // The neighbours go first: the box must still be there to tell which of them hang on it.
    m_graph.removeNodesWithSingleReference(item);
    m_graph.deleteNode(item);
}

void ModelView::refresh()
{
    drawCentre();
    // sltBaseNode() ignores null, so the buttons of a centre that is gone have to be removed here.
    clearHierarchy();
    m_pHierarchyArea->sltBaseNode(m_pCentre);
}

void ModelView::clear()
{
    m_pCentre.clear();
    drawCentre();
}

void ModelView::clearHierarchy()
{
    m_pHierarchyArea->clear();
}

void ModelView::finishAnimations()
{
    m_expansion.finish();
    m_paging.finish();
}

void ModelView::nextReferencedNodes(GraphicsNode *item)
{
    m_paging.start(item, GraphicsMoreReferences::Next);
    m_layout.stop();
}

void ModelView::lastReferencedNodes(GraphicsNode *item)
{
    m_paging.start(item, GraphicsMoreReferences::Last);
    m_layout.stop();
}

void ModelView::itemMoved()
{
    if (isVisible() && !isAnimating())
        m_layout.start();
}

void ModelView::resizeEvent(QResizeEvent *event)
{
    QGraphicsView::resizeEvent(event);
    m_pHierarchyArea->setGeometry(QRect(viewport()->pos(), QSize(viewport()->width(), barHeight)));
    m_pScene->updateBorder();
    // The bar covers the top of the viewport. Taking its height off at both ends keeps the area
    // centred: 800 by 600 leaves 800 by 520.
    m_layout.fitInto(viewport()->size().shrunkBy({ 0, barHeight, 0, barHeight }));
    itemMoved();
}

void ModelView::showEvent(QShowEvent *event)
{
    QGraphicsView::showEvent(event);
    if (m_bPostponed)
        drawCentre();
    else
        itemMoved();
}

void ModelView::hideEvent(QHideEvent *event)
{
    QGraphicsView::hideEvent(event);
    finishAnimations();
    // Comes last, so that the layout rests whatever the end of the animations has set off.
    m_layout.stop();
}

void ModelView::scrollContentsBy(int dx, int dy)
{
    QGraphicsView::scrollContentsBy(dx, dy);
    m_pScene->updateBorder();
}

#include "moc_modelview.cpp"
