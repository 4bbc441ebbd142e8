#pragma once

#include "core/uanodeidhash.h"
#include "views/graphicsnode.h"
#include "views/graphicsreference.h"

#include <QHash>
#include <QObject>

class ModelScene;
class ModelView;

/// The boxes and lines in the scene of a view. They come and go only here.
class NodeGraph : public QObject
{
    Q_OBJECT

public:
    explicit NodeGraph(ModelView *view);

    [[nodiscard]] ModelScene *scene() const;
    /// In the order in which they came.
    [[nodiscard]] const QList<GraphicsNode *> &nodes() const { return m_lstNodes; }
    /// Null when the node is not shown.
    [[nodiscard]] GraphicsNode *node(const UaNodeId &nodeId) const;
    /// The boxes to which the user has browsed, the centre last.
    [[nodiscard]] const QList<GraphicsNode *> &expandedNodes() const { return m_lstExpandedNodes; }
    void setCentre(GraphicsNode *item);

    GraphicsNode *addNode(const UaNodeId &nodeId, const QPointF &position);
    /// Nothing happens when the reference has its line already.
    void addLine(GraphicsNode *start, GraphicsNode *end, UaReference *reference,
                 GraphicsReference::Lane lane = {});

    /// With its lines.
    void deleteNode(GraphicsNode *item);
    void deleteLine(GraphicsReference *line);
    /// The neighbours that hang on the box alone, unless the user has browsed to them.
    void removeNodesWithSingleReference(const GraphicsNode *item);
    /// Keeps only the lines to boxes to which the user has browsed.
    void collapse(GraphicsNode *item);
    void clear();

    /// For what began to fade and stays after all.
    void restoreOpacity();

signals:
    void sigDeleting(const GraphicsNode *item);

private:
    ModelView *m_pView;
    QList<GraphicsNode *> m_lstNodes;
    QList<GraphicsNode *> m_lstExpandedNodes;
    /// By the node, whose NodeId may change. An entry may outlive its node.
    QHash<const ZuVideNode *, GraphicsNode *> m_mapLoaded;
    QHash<UaNodeId, GraphicsNode *> m_mapMissing;
};
