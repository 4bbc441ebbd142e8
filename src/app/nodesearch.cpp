/*
 * Takes a text, asks the finder for one hit after another and shows the first that has a place, in
 * the graphical view or, while that is hidden, in the tree. The finder keeps its position between
 * calls, so searching for the same text again goes on to the next hit. When nothing can be shown,
 * the reason goes out as the status text.
 */
#include "nodesearch.h"

#include "app/statustime.h"
#include "dialogs/project/dialogfindgraphicsnode.h"
#include "tree/treeview.h"
#include "views/modelview.h"

NodeSearch::NodeSearch(TreeView *tree, ModelView *view, QWidget *window)
    : QObject(window)
    , m_pTree(tree)
    , m_pView(view)
{}

void NodeSearch::sltFind()
{
    if (!m_pDialog) {
        m_pDialog = new DialogFindGraphicsNode(m_pView->parentWidget());
        connect(m_pDialog, &DialogFindGraphicsNode::sigResult, this, &NodeSearch::sltFindNode);
    }
    m_pDialog->ask();
}

void NodeSearch::sltFindNode(const QString &text)
{
    const QString problem = showNextHit(text.trimmed());
    emit statusChanged(problem, problem.isEmpty() ? StatusTime::UntilNext : StatusTime::Long);
}

QString NodeSearch::showNextHit(const QString &text)
{
    ZuVideNode *firstHit = m_finder.findNode(text);
    if (!firstHit) {
        const bool isNodeId = UaNodeId::fromString(text).identifierType() == UaNodeId::Numeric;
        return (isNodeId ? tr("There is no node %1.") : tr("No node has the BrowseName %1."))
            .arg(text);
    }
    bool isHidden = false;
    // The finder comes round to the first hit again, which ends the loop. With hits A, B and C of
    // which only C can be shown, A and B are passed over and C returns an empty text.
    ZuVideNode *hit = firstHit;
    do {
        if (show(hit))
            return {};
        // One filtered hit is enough for the message to name the filter.
        isHidden = isHidden || m_pTree->isFilteredOut(hit);
        hit = m_finder.findNode(text);
    } while (hit != firstHit);
    return (isHidden ? tr("The node %1 is hidden: the tree does not show its namespace.")
                     : tr("The node %1 has no place in the tree."))
        .arg(text);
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
