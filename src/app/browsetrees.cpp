#include "browsetrees.h"

#include "widgets/choosers/dialogbrowsenode.h"
#include "widgets/choosers/dialogbrowseparent.h"

void clearBrowseTrees()
{
    DialogBrowseNode::clearTreeViews();
    DialogBrowseParent::clearTreeView();
}
