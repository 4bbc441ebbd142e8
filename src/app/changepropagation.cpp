/*
 * Carries changes of nodes to whatever shows them: the project tree, the trees of the browse
 * dialogs, the graphical view and the attributes. Deleted, modified and added nodes enter through
 * modelModified(), while lists of changed nodes go to the trees in one go. An update of the tree
 * can move its selection, so it runs with the selection's connections switched off, and the
 * selection is put right before they are switched on again. Without an information model in the
 * tree, the updates of nodes do nothing.
 */
#include "changepropagation.h"

#include "app/browsetrees.h"
#include "app/selectionviews.h"
#include "app/tracehelper.h"
#include "nodes/zuvidenode.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "views/modelview.h"

using namespace Qt::StringLiterals;

static QString nameInLog(const ZuVideNode *node)
{
    return u"NodeId %1, %2"_s.arg(node->nodeId().toString(), node->displayName().text());
}

ChangePropagation::ChangePropagation(TreeView *tree, ModelView *view, SelectionViews *selection,
                                     QObject *parent)
    : QObject(parent)
    , m_pTree(tree)
    , m_pView(view)
    , m_pSelection(selection)
{}

// The second node tells what has happened. Null means that node is being deleted, and it must
// still exist here, since its id and name are read. The same node twice means that it was
// modified. Two different nodes mean that other was added below node. With updateView the
// graphical view and the attributes follow, except after a deletion, which returns earlier.
void ChangePropagation::modelModified(ZuVideNode *node, ZuVideNode *other, bool updateView)
{
    if (!node || !informationModel())
        return;
    if (!other) { // the trees notice by themselves
        m_pView->removeNode(m_pView->node(node->nodeId()));
        Trace::writeLine(nameInLog(node) + " deleted."_L1, Trace::Info);
        return;
    }
    if (node->nodeId() == BaseNodeId::RootFolder)
        keepingSelection([this] { m_pTree->reset(); });
    if (other == node)
        showModified({ node });
    else
        nodeAdded(node, other);
    if (updateView) {
        m_pView->updateNode(node);
        m_pSelection->refreshAttributes();
    }
}

void ChangePropagation::sltTypeAdded(ZuVideNode *parent, ZuVideNode *node)
{
    modelModified(parent, node, true);
}

// Also makes the node the base of the graphical view, which modelModified() alone does not do for
// a modified node.
void ChangePropagation::sltNodeModified(ZuVideNode *node)
{
    modelModified(node, node, true);
    showInViews(node);
}

void ChangePropagation::sltExtensionsSaved()
{
    m_pSelection->refreshAttributes();
}

void ChangePropagation::showInViews(ZuVideNode *node)
{
    m_pView->sltReceivedBaseNode(node);
}

void ChangePropagation::updateTreeView(ZuVideNode *node)
{
    if (!node || !informationModel())
        return;
    updateBrowseTrees(node);
    informationModel()->updateNode(node->nodeId());
}

// Collects the ids first, so the project tree is updated once for the whole list and not once per
// node.
void ChangePropagation::updateTreeViews(const QList<ZuVideNode *> &nodes)
{
    if (!informationModel())
        return;
    QList<UaNodeId> ids;
    for (const ZuVideNode *node : nodes) {
        updateBrowseTrees(node);
        ids.append(node->nodeId());
    }
    informationModel()->updateNodes(ids);
}

void ChangePropagation::sltUpdateInformationModelTreeViews(const QList<UaNodeId> &ids)
{
    QList<ZuVideNode *> nodes;
    for (const UaNodeId &id : ids) {
        // Ids without a node, such as those of nodes deleted in the meantime, are left out.
        if (ZuVideNode *node = ZuVideNode::findNode(id))
            nodes.append(node);
    }
    keepingSelection([&] { updateTreeViews(nodes); });
}

// Drops the trees of the browse dialogs and has the ancestors looked up again before the selection
// is refreshed, so that the refresh does not meet outdated ones.
void ChangePropagation::refreshViews()
{
    clearBrowseTrees();
    if (UaInformationModel *model = informationModel())
        model->findAncestors(); // they may have been renumbered
    m_pSelection->refresh();
}

// An end that is not found is left out of the text, so with both missing it reads "Reference
// inserted."
void ChangePropagation::referenceInserted(const UaNodeId &source, const UaNodeId &target)
{
    QString text = u"Reference"_s;
    if (const ZuVideNode *node = ZuVideNode::findNode(source))
        text += " from "_L1 + node->displayName().text();
    if (const ZuVideNode *node = ZuVideNode::findNode(target))
        text += " to "_L1 + node->displayName().text();
    Trace::writeLine(text + " inserted."_L1, Trace::Info);
}

// Null when the tree has no model or one of another class, so callers have to check it.
UaInformationModel *ChangePropagation::informationModel() const
{
    return qobject_cast<UaInformationModel *>(m_pTree->model());
}

// Runs the update with the selection's connections off and compares the selected node before and
// after. If it is unchanged, nothing more happens. If none is left from before but the tree now
// has one selected, the graphical view follows to that one. If the old node still exists but is no
// longer selected, the tree is brought back to it.
void ChangePropagation::keepingSelection(const std::function<void()> &update)
{
    // A QPointer, because the update may delete the node. It then turns null, which is how the
    // check below tells a deleted node from one that merely lost the selection.
    const QPointer selected = UaInformationModel::node(m_pTree->selectedNode());
    m_pSelection->setConnectionsForInformationModels(false);
    update();
    ZuVideNode *current = UaInformationModel::node(m_pTree->selectedNode());
    if (!selected && current) { // it has taken the place of a node that is gone
        showInViews(current);
    } else if (selected != current) {
        updateTreeView(selected); // its new parent may not have been reported yet
        m_pTree->showNode(selected);
        emit sigSelectionMoved();
    }
    m_pSelection->setConnectionsForInformationModels(true);
}

void ChangePropagation::showModified(const QList<ZuVideNode *> &nodes)
{
    for (const ZuVideNode *node : nodes)
        TraceHelper::writeModifiedNode(node, Trace::Info);
    showWithParts(nodes);
}

// Differs from showModified() only in what it writes to the trace, as these nodes were changed by
// way of another one.
void ChangePropagation::showInstances(const QList<ZuVideNode *> &instances)
{
    for (const ZuVideNode *instance : instances)
        TraceHelper::writeEffect(instance, Trace::Info);
    showWithParts(instances);
}

/// Documents and types also change what stands below the node.
void ChangePropagation::showWithParts(const QList<ZuVideNode *> &nodes)
{
    // A node with three parts puts four entries into the list. They go to the trees in a single
    // update, under one pass of keepingSelection().
    QList<ZuVideNode *> withParts;
    for (ZuVideNode *node : nodes) {
        withParts.append(node);
        for (const QPointer<ZuVideNode> &part : node->modelChildrenAll())
            withParts.append(part);
    }
    keepingSelection([&] { updateTreeViews(withParts); });
}

// The parent is updated before the new node, so that the tree knows the place where the node
// belongs. The connections are off meanwhile, so if the tree does move to the node, the graphical
// view and sigSelectionMoved are served by hand. The trace line is written in either case.
void ChangePropagation::nodeAdded(ZuVideNode *parent, ZuVideNode *node)
{
    m_pSelection->setConnectionsForInformationModels(false);
    updateTreeView(parent);
    updateTreeView(node);
    if (m_pTree->showNode(node)) {
        showInViews(node);
        emit sigSelectionMoved();
    }
    m_pSelection->setConnectionsForInformationModels(true);
    Trace::writeLine(u"%1 with %2 references added."_s.arg(
                         nameInLog(node), QString::number(node->references().size())),
                     Trace::Info);
}

#include "moc_changepropagation.cpp"
