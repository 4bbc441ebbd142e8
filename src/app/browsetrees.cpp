#include "browsetrees.h"

#include "widgets/choosers/dialogbrowsenode.h"
#include "widgets/choosers/dialogbrowseparent.h"
#include "widgets/choosers/dialogbrowsetarget.h"

void clearBrowseTrees()
{
    DialogBrowseNode::clearTreeViews();
    DialogBrowseParent::clearTreeView();
    DialogBrowseTarget::clearTreeView();
}
