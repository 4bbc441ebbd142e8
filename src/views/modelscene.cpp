#include "modelscene.h"

#include "views/graphicsnode.h"
#include "views/nodetexts.h"

#include <QGraphicsSceneEvent>
#include <QGraphicsView>

#include <cmath>

static constexpr QRectF startSize(-3000, -3000, 6000, 6000);

ModelScene::ModelScene(QObject *parent)
    : QGraphicsScene(startSize, parent)
{
    setItemIndexMethod(NoIndex); // everything moves
    setBackgroundBrush(Qt::white); // the notation is black, on a dark theme too
    m_pBorderItem = addRect({}, QPen(Qt::black, 0));
    m_pBorderItem->setZValue(-1);
}

void ModelScene::makeRoom(const QRectF &area)
{
    constexpr double margin = 300; // so that it grows in few steps
    if (!sceneRect().contains(area))
        setSceneRect(sceneRect().united(area.adjusted(-margin, -margin, margin, margin)));
}

void ModelScene::resetSize()
{
    setSceneRect(startSize);
}

double ModelScene::wheelFactor(int delta)
{
    return std::exp2(delta / 240.0);
}

void ModelScene::scaleView(double factor, const QPointF &point)
{
    QGraphicsView *view = views().value(0);
    if (!view)
        return;
    const double scale = view->transform().m11() * factor;
    if (scale < 0.1 || scale > 10)
        return;
    const QPointF formerMiddle = middle();
    view->scale(factor, factor);
    setBorder(point + (formerMiddle - point) / factor);
}

QPointF ModelScene::middle() const
{
    const QGraphicsView *view = views().value(0);
    return view ? view->mapToScene(view->viewport()->rect()).boundingRect().center() : QPointF();
}

void ModelScene::setBorder(const QPointF &point)
{
    if (QGraphicsView *view = views().value(0))
        view->centerOn(point);
    updateBorder();
}

void ModelScene::updateBorder()
{
    if (const QGraphicsView *view = views().value(0)) {
        // Just outside, so that only the overview shows it.
        const QRect area = view->viewport()->rect().adjusted(-3, -3, 3, 3);
        m_pBorderItem->setRect(view->mapToScene(area).boundingRect());
    }
}

/// The menu gets the release of the button: the item would go on holding the mouse.
void ModelScene::contextMenuEvent(QGraphicsSceneContextMenuEvent *event)
{
    if (QGraphicsItem *grabber = mouseGrabberItem())
        grabber->ungrabMouse();
    QGraphicsScene::contextMenuEvent(event);
}

void ModelScene::wheelEvent(QGraphicsSceneWheelEvent *event)
{
    if (!event->modifiers().testFlag(Qt::ControlModifier)) {
        QGraphicsScene::wheelEvent(event);
        return;
    }
    scaleView(wheelFactor(event->delta()), event->scenePos());
    event->accept();
}

/// A tool tip walks what is below its node, so it is only written when it is wanted.
void ModelScene::helpEvent(QGraphicsSceneHelpEvent *event)
{
    if (auto *item = qgraphicsitem_cast<GraphicsNode *>(itemAt(event->scenePos(), {})))
        item->setToolTip(NodeTexts::toolTip(item->node()));
    QGraphicsScene::helpEvent(event);
}

#include "moc_modelscene.cpp"
