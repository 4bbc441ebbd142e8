#pragma once

#include <QPointer>
#include <QTimer>
#include <QTreeView>

class QMenu;
class ZuVideNode;

/// The view of the information model's tree.
class TreeView : public QTreeView
{
    Q_OBJECT

public:
    explicit TreeView(QWidget *parent = nullptr);

    /// Each entry has its Command as data. The view shows those that fit the node; the
    /// menu stays with its owner.
    void setContextMenu(QMenu *menu);
    /// Invalid when there is none.
    [[nodiscard]] QModelIndex selectedNode() const { return currentIndex(); }

    /// Selects a row of the node, and opens what is above it. False when it has none.
    bool showNode(ZuVideNode *node);
    /// Whether the filter leaves out the namespace of the node.
    [[nodiscard]] bool isFilteredOut(const ZuVideNode *node) const;

    void doItemsLayout() override;
    void dataChanged(const QModelIndex &topLeft, const QModelIndex &bottomRight,
                     const QList<int> &roles = {}) override;

signals:
    void sigCurrentChanged(const QModelIndex &current);
    /// A click on the row that was current before it.
    void sigCurrentClicked(const QModelIndex &current);

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void currentChanged(const QModelIndex &current, const QModelIndex &previous) override;
    void contextMenuEvent(QContextMenuEvent *event) override;

private:
    void sltFitColumn();
    void sltClicked(const QModelIndex &index);

    QPointer<QMenu> m_pContextMenu;
    /// Waits until the rows of one change are all there.
    QTimer m_fitTimer;
    bool m_bPressedCurrent = false;
    /// The pressed row did not become the current one, so the menu would be another node's.
    bool m_bPressRefused = false;
};
