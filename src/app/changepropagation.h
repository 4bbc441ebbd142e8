#pragma once

#include "core/uanodeid.h"
#include "core/uaqualifiedname.h"

#include <QObject>

#include <functional>

class ModelView;
class SelectionViews;
class TreeView;
class UaInformationModel;
class ZuVideNode;

/// Whatever changes a node reports it here. The trees, the graphical view and the log follow.
class ChangePropagation : public QObject
{
    Q_OBJECT

public:
    ChangePropagation(TreeView *tree, ModelView *view, SelectionViews *selection, QObject *parent);

    /// With `other` null the node is about to be deleted, and leaves the graphical view. With the
    /// node itself it was modified; `updateView` redraws it. Any other node was added below it, and
    /// gets selected.
    void modelModified(ZuVideNode *node, ZuVideNode *other, bool updateView);

    void sltTypeAdded(ZuVideNode *parent, ZuVideNode *node);
    void sltNodeModified(ZuVideNode *node);
    void sltExtensionsSaved();

    // In the trees, with what stands below the nodes, and in the log.
    void showModified(const QList<ZuVideNode *> &nodes);
    /// Comes after the type, or the node in it, with which they changed.
    void showInstances(const QList<ZuVideNode *> &instances);
    /// In the graphical view and the attributes panel.
    void showInViews(ZuVideNode *node);
    /// The node's rows in all trees; nothing for null.
    void updateTreeView(ZuVideNode *node);
    /// The same for nodes that may be thousands.
    void updateTreeViews(const QList<ZuVideNode *> &nodes);
    /// The same for those of the nodes that exist.
    void sltUpdateInformationModelTreeViews(const QList<UaNodeId> &ids);
    /// No view follows the tree during the update, and its current node stays, wherever it moves.
    void keepingSelection(const std::function<void()> &update);
    /// After changes that were not reported one by one: the browse trees, the graphical view and
    /// the attributes start afresh.
    void refreshViews();

    /// Only tells the log.
    static void referenceInserted(const UaNodeId &source, const UaNodeId &target);

signals:
    /// The tree has another current row, which no view has followed.
    void sigSelectionMoved();

private:
    /// Null while no nodes are shown.
    [[nodiscard]] UaInformationModel *informationModel() const;
    void showWithParts(const QList<ZuVideNode *> &nodes);
    void nodeAdded(ZuVideNode *parent, ZuVideNode *node);

    TreeView *m_pTree;
    ModelView *m_pView;
    SelectionViews *m_pSelection;
};
