#pragma once

#include "views/browsehistory.h"
#include "views/expansion.h"
#include "views/nodegraph.h"
#include "views/paging.h"
#include "views/springlayout.h"

#include <QGraphicsView>

#include <optional>

class HierarchyArea;
class ModelScene;
class QMenu;

/// The graphical view: a node, the centre, with its neighbours. It never changes the model.
///
/// While it is hidden it only notes the centre, and draws it when it is shown again.
class ModelView : public QGraphicsView
{
    Q_OBJECT

public:
    explicit ModelView(QWidget *parent = nullptr);
    ~ModelView() override;

    // --- Browsing; each node is entered in the history, and a null one changes nothing ---

    /// For a row of the information model's tree.
    void sltReceivedIndex(const QModelIndex &index);
    /// Shows the node afresh.
    void sltReceivedBaseNode(ZuVideNode *node);
    /// Slides on to the node, and shows its neighbours in those directions.
    void insertReferences(ZuVideNode *node, bool inverse, bool forward);

    [[nodiscard]] const BrowseHistory &history() const { return m_history; }
    void sltBack();
    void sltForward();
    void clearHistory();

    // --- Following the model ---

    /// After the node or its references have changed.
    void updateNode(ZuVideNode *node);
    /// Takes the box, which may be null, out of the picture, with the neighbours that hang on it.
    void removeNode(GraphicsNode *item);
    /// After many nodes were deleted, replaced or renumbered: shows the centre afresh, or nothing
    /// when it is gone.
    void refresh();
    /// The breadcrumb bar and the history stay.
    void clear();
    void clearHierarchy();

    // --- The picture ---

    [[nodiscard]] ModelScene *modelScene() const { return m_pScene; }
    [[nodiscard]] const QList<GraphicsNode *> &nodes() const { return m_graph.nodes(); }
    /// Null when the node is not shown.
    [[nodiscard]] GraphicsNode *node(const UaNodeId &nodeId) const { return m_graph.node(nodeId); }
    [[nodiscard]] GraphicsNode *selectedNode() const;
    [[nodiscard]] GraphicsReference *selectedReference() const;
    /// Of the selected box, or the type of the selected line.
    [[nodiscard]] ZuVideNode *selectedTarget() const;
    /// Until the picture has come to rest.
    [[nodiscard]] bool isMoving() const { return m_layout.isRunning() || isAnimating(); }
    /// Brings a slide or the turning of a page to its end at once.
    void finishAnimations();

    // --- For the items ---

    [[nodiscard]] QMenu *nodeMenu() const { return m_pNodeMenu; }
    [[nodiscard]] QMenu *referenceMenu() const { return m_pReferenceMenu; }
    void selectOnly(QGraphicsItem *item);
    /// Turn a page of the neighbours of the box.
    void nextReferencedNodes(GraphicsNode *item);
    void lastReferencedNodes(GraphicsNode *item);
    void itemMoved();
    void itemHeld() { m_layout.hold(); }

signals:
    /// For a line it is the node of the reference type.
    void sigSelected(ZuVideNode *node);
    void sigHistoryChanged();

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseMoveEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;

private:
    [[nodiscard]] bool isAnimating() const
    {
        return m_expansion.isRunning() || m_paging.isRunning();
    }
    void reveivedBase(ZuVideNode *node);
    void drawCentre();
    void appendBrowseNode(ZuVideNode *node);

    void createMenus();
    void selectNextItem();
    void removeSelectedItem();
    void sltCollapseNode();
    void sltBrwoseRecursive();

    ModelScene *m_pScene;
    HierarchyArea *m_pHierarchyArea;
    QMenu *m_pNodeMenu = nullptr;
    QMenu *m_pReferenceMenu = nullptr;
    NodeGraph m_graph{ this };
    SpringLayout m_layout{ m_graph };
    Expansion m_expansion{ m_graph };
    Paging m_paging{ m_graph, m_expansion };
    BrowseHistory m_history;
    QPointer<ZuVideNode> m_pCentre;
    /// The centre waits until the view is shown.
    bool m_bPostponed = false;
    /// Where the mouse was, while the middle button drags the picture.
    std::optional<QPoint> m_dragPosition;
};
