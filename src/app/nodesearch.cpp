#include "nodesearch.h"

#include "app/statustime.h"
#include "dialogs/project/dialogfindgraphicsnode.h"
#include "tree/treeview.h"
#include "views/modelview.h"

NodeSearch::NodeSearch(TreeView *tree, ModelView *view, QWidget *window)
    : QObject(window)
    , m_pTree(tree)
    , m_pView(view)
    , m_pWindow(window)
{}

void NodeSearch::sltFind()
{
    if (!m_pDialog) {
        m_pDialog = new DialogFindGraphicsNode(m_pWindow);
        connect(m_pDialog, &DialogFindGraphicsNode::sigResult, this, &NodeSearch::sltFindNode);
    }
    m_pDialog->show();
    m_pDialog->activateWindow();
    m_pDialog->setFocus(Qt::OtherFocusReason);
}

void NodeSearch::sltFindNode(const QString &text)
{
    ZuVideNode *node = m_finder.findNode(text);
    if (!node)
        emit statusChanged(tr("There is no node %1.").arg(text), StatusTime::Long);
    else if (!showFirstWithPlace(node, text))
        emit statusChanged(tr("The node %1 has no place in the tree.").arg(text), StatusTime::Long);
    else
        emit statusChanged({}, StatusTime::UntilNext);
}

bool NodeSearch::showFirstWithPlace(ZuVideNode *firstHit, const QString &text)
{
    ZuVideNode *hit = firstHit;
    do {
        if (show(hit))
            return true;
        hit = m_finder.findNode(text);
    } while (hit != firstHit);
    return false;
}

bool NodeSearch::show(ZuVideNode *node)
{
    if (m_pView->isHidden()) {
        m_pTree->setFocus(); // for the keys that follow when the dialog is closed
        return m_pTree->showNode(node);
    }
    m_pView->insertReferences(node, true, true);
    return true;
}

void NodeSearch::clear()
{
    m_finder.clear();
    if (m_pDialog)
        m_pDialog->hide();
}

#include "moc_nodesearch.cpp"
