/*
 * Passes a changed node, or the wish to clear, on to the three browse dialogs, so callers need not
 * know which of them keep trees. The node must not be null, as its id is read here.
 */
#include "browsetrees.h"

#include "nodes/zuvidenode.h"
#include "widgets/choosers/dialogbrowsenode.h"
#include "widgets/choosers/dialogbrowseparent.h"
#include "widgets/choosers/dialogbrowsetarget.h"

void updateBrowseTrees(const ZuVideNode *node)
{
    DialogBrowseNode::updateTreeViews(node);
    DialogBrowseTarget::updateNode(node->nodeId());
    DialogBrowseParent::updateTreeView(node);
}

void clearBrowseTrees()
{
    DialogBrowseNode::clearTreeViews();
    DialogBrowseParent::clearTreeView();
    DialogBrowseTarget::clearTreeView();
}
