#include "nodesearch.h"

#include "app/statustime.h"
#include "dialogs/project/dialogfindgraphicsnode.h"
#include "tree/treeview.h"

NodeSearch::NodeSearch(TreeView *tree, QWidget *window)
    : QObject(window)
    , m_pTree(tree)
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
        emit statusChanged(tr("There is no node %1.").arg(text), StatusTime::UntilNext);
    else if (!m_pTree->showNode(node))
        emit statusChanged(tr("The node %1 has no place in the tree.").arg(text),
                           StatusTime::UntilNext);
    else
        emit statusChanged({}, StatusTime::UntilNext);
}

void NodeSearch::clear()
{
    m_finder.clear();
    if (m_pDialog)
        m_pDialog->hide();
}

#include "moc_nodesearch.cpp"
