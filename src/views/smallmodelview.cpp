/*
 * Shows the scene at a tenth of its size and turns mouse positions into places in it.
 */
#include "smallmodelview.h"

#include "views/modelscene.h"

#include <QMouseEvent>

SmallModelView::SmallModelView(ModelScene *scene, QWidget *parent)
    : QGraphicsView(scene, parent)
    , m_pScene(scene)
{
    setWhatsThis(tr("View of the information model"));
    setRenderHint(QPainter::Antialiasing);
    setResizeAnchor(AnchorViewCenter);
    scale(0.1, 0.1);
}

void SmallModelView::moveRect(const QMouseEvent *event)
{
    // During a move button() is empty, while buttons() still tells what is held down, so dragging
    // works too.
    if (isInteractive() && event->buttons().testFlag(Qt::LeftButton))
        m_pScene->setBorder(mapToScene(event->pos()));
}

#include "moc_smallmodelview.cpp"
