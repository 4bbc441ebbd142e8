/*
 * Keeps the graphical view and the attributes panel in step with the two trees. A new row in the
 * model tree goes to the graphical view, whose own selection signal then brings the node here for
 * the panel. m_pNode and m_pProjectItem hold what the panel shows; setting one clears the other,
 * and refreshAttributes() picks the panel's content from them.
 */
#include "selectionviews.h"

#include "project/projectmodel.h"
#include "project/treeviewproject.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"
#include "views/attributesmodel.h"
#include "views/modelview.h"

SelectionViews::SelectionViews(const TreeViewProject *projectTree, const TreeView *modelTree,
                               ModelView *view, QObject *parent)
    : QObject(parent)
    , m_pModelTree(modelTree)
    , m_pView(view)
    , m_pAttributes(new AttributesModel(this))
{
    connect(modelTree, &TreeView::sigCurrentChanged, this, &SelectionViews::sltCurrentChanged);
    // A click goes straight to the view, so it works even while m_bConnected is false.
    connect(modelTree, &TreeView::sigCurrentClicked, view, &ModelView::sltReceivedIndex);
    connect(view, &ModelView::sigSelected, this, &SelectionViews::sltNodeSelecetd);
    connect(projectTree, &TreeViewProject::sigCurrentChanged, this,
            &SelectionViews::sltProjectClicked);
    // The row may still be current from before a node was shown.
    connect(projectTree, &QTreeView::clicked, this, &SelectionViews::sltProjectClicked);
}

void SelectionViews::sltCurrentChanged(const QModelIndex &index)
{
    if (!m_bConnected)
        return;
    // The view moves first, so that receivers of the signal find it at the new row.
    m_pView->sltReceivedIndex(index);
    emit sigCurrentChanged(index);
}

void SelectionViews::sltNodeSelecetd(ZuVideNode *node)
{
    m_pNode = node;
    m_pProjectItem.clear();
    refreshAttributes();
}

void SelectionViews::followCentralView()
{
    ZuVideNode *node = m_pView->isHidden() ? UaInformationModel::node(m_pModelTree->selectedNode())
                                           : m_pView->selectedTarget();
    // A project item stays in the panel until the user selects something else, and null never
    // empties the panel here.
    if (node && node != m_pNode && !m_pProjectItem)
        sltNodeSelecetd(node);
}

void SelectionViews::sltProjectClicked(const QModelIndex &index)
{
    ProjectModelNode *item = index.isValid() ? ProjectModel::node(index) : nullptr;
    // The group of models has no attributes of its own, so the panel keeps its content.
    if (!item || item->type() == ProjectModelNode::Models)
        return;
    m_pNode.clear();
    m_pProjectItem = item;
    refreshAttributes();
    if (const auto *model = qobject_cast<ProjectModelNodeModel *>(item))
        ProjectModel::current()->modelSelected(model);
}

void SelectionViews::refresh()
{
    m_pView->refresh();
    refreshAttributes();
}

void SelectionViews::refreshAttributes()
{
    // Both pointers turn null when their object is deleted; the panel then gets a null node.
    if (!m_pProjectItem)
        m_pAttributes->sltSetNodeData(m_pNode);
    else if (const auto *model = qobject_cast<ProjectModelNodeModel *>(m_pProjectItem))
        m_pAttributes->sltSetModelData(model);
    else if (m_pProjectItem->type() == ProjectModelNode::Templates)
        m_pAttributes->setTemplateSetData(ProjectModel::current());
    else
        m_pAttributes->sltSetProjectData(ProjectModel::current());
}

void SelectionViews::clear()
{
    m_pView->clear();
    m_pView->clearHierarchy();
    m_pView->clearHistory();
    sltNodeSelecetd(nullptr);
}

#include "moc_selectionviews.cpp"
