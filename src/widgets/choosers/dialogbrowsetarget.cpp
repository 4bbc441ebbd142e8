/*
 * Opens a dialog on the tree below RootFolder and holds that tree in s_pTargetTree for the dialogs
 * that follow. The static methods reach the held tree without a dialog: updateNode() does nothing
 * while there is none, and after clearTreeView() the next dialog builds a new one.
 */
#include "dialogbrowsetarget.h"

#include "nodes/zuvidenode.h"
#include "tree/uainformationmodeltarget.h"
#include "widgets/choosers/browsetree.h"

#include <QCoreApplication>

using namespace Qt::StringLiterals;

namespace {

std::shared_ptr<BrowseTree> s_pTargetTree;

std::shared_ptr<BrowseTree> treeFor(quint16 namespaceIndex)
{
    ZuVideNode *root = ZuVideNode::findNode(BaseNodeId::RootFolder);
    if (!s_pTargetTree)
        qAddPostRoutine(DialogBrowseTarget::clearTreeView); // no widget may outlive the application
    if (!s_pTargetTree || !s_pTargetTree->hasRoot(root)) {
        s_pTargetTree = BrowseTree::below(root, [namespaceIndex](ZuVideNode *top) {
            return new UaInformationModelTarget(namespaceIndex, top);
        });
    }
    // The creator above runs only for a new tree, so a kept one still has the source namespace of
    // an earlier dialog.
    static_cast<UaInformationModelTarget *>(s_pTargetTree->model())->setIdxSource(namespaceIndex);
    return s_pTargetTree;
}

} // namespace

DialogBrowseTarget::DialogBrowseTarget(quint16 namespaceIndex, QWidget *parent)
    : AbstractBrowseDialog(treeFor(namespaceIndex), tr("Browse Node"), parent)
    , m_geometry(this, u"BrowseTarget"_s, u"WidowGeometry"_s)
{
    updateOkButton();
}

void DialogBrowseTarget::updateNode(const UaNodeId &nodeId)
{
    if (s_pTargetTree)
        s_pTargetTree->model()->updateNode(nodeId);
}

void DialogBrowseTarget::clearTreeView()
{
    s_pTargetTree.reset();
}

#include "moc_dialogbrowsetarget.cpp"
