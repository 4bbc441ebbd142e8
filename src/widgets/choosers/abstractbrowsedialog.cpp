/*
 * Borrows the view of a shared BrowseTree for the life of the dialog. The layout makes the view a
 * child of the dialog, and the destructor takes it out again. Each change of the current node that
 * the view signals makes OK follow isSelectionAcceptable(), which subclasses may override.
 */
#include "abstractbrowsedialog.h"

#include "nodes/zuvidenode.h"
#include "widgets/buttonrow.h"
#include "widgets/choosers/browsetree.h"
#include "widgets/choosers/treeviewbrowsenode.h"

#include <QPushButton>
#include <QVBoxLayout>

AbstractBrowseDialog::AbstractBrowseDialog(std::shared_ptr<BrowseTree> tree, const QString &title,
                                           QWidget *parent)
    : QDialog(parent)
    , m_pTree(std::move(tree))
{
    setWindowTitle(title);
    auto *layout = new QVBoxLayout(this);
    layout->addWidget(m_pTree->view());
    m_pOkButton = addButtonRow(this, layout, ButtonCaptions::Plain);
    resize(440, 500);
    m_pTree->view()->setFocus();
    connect(m_pTree->view(), &TreeViewBrowseNode::sigCurrentChanges, this,
            &AbstractBrowseDialog::updateOkButton);
}

AbstractBrowseDialog::~AbstractBrowseDialog()
{
    // A widget deletes its children, but this view belongs to the BrowseTree, which others may
    // still hold. Without this line it would be deleted behind the back of its owner.
    m_pTree->view()->setParent(nullptr);
}

UaNodeId AbstractBrowseDialog::nodeId() const
{
    const ZuVideNode *node = m_pTree->selectedNode();
    return node ? node->nodeId() : UaNodeId();
}

bool AbstractBrowseDialog::isSelectionAcceptable() const
{
    return m_pTree->selectedNode();
}

void AbstractBrowseDialog::updateOkButton()
{
    m_pOkButton->setEnabled(isSelectionAcceptable());
}

#include "moc_abstractbrowsedialog.cpp"
