/*
 * Carries out the menu commands that change, add to or delete the selected node through dialogs.
 * Most start with nodeToChange(), which settles open edits before a dialog sees the node, and end
 * by telling ChangePropagation and reloading the documents. Some dialogs report each change by
 * signals while they are open; for others the change is reported after they were accepted.
 * Deletion works from a DeletionPlan, which is questioned first and carried out last.
 */
#include "nodeeditcommands.h"

#include "app/changepropagation.h"
#include "app/nodedocuments.h"
#include "core/usermessage.h"
#include "dialogs/node/dialogaddadditionalreferences.h"
#include "dialogs/node/dialogaddarguments.h"
#include "dialogs/node/dialogaddreference.h"
#include "dialogs/node/dialogaggregates.h"
#include "dialogs/node/dialogchangenode.h"
#include "dialogs/node/dialogcheckchildren.h"
#include "dialogs/node/dialogdeletereferencednodes.h"
#include "services/edits/declaredchildren.h"
#include "services/edits/deletionplan.h"
#include "services/edits/nodeedit.h"
#include "services/instances/instantiator.h"
#include "views/modelview.h"
#include "widgets/waitcursor.h"

namespace {

void warn(const QString &text, const QString &informativeText)
{
    UserMessage{ .kind = UserMessage::Kind::Warning,
                 .title = NodeEditCommands::tr("Warning"),
                 .text = text,
                 .informativeText = informativeText }
        .show();
}

/// False, after a warning with that text, for a node of the base model.
bool checkOwnNode(const ZuVideNode *node, const QString &refusal)
{
    if (node->nodeId().namespaceIndex() != 0)
        return true;
    warn(NodeEditCommands::tr("Node with namespace index 0 selected"), refusal);
    return false;
}

/// Keeps a mandatory part, as the table of the node that has it does, unless the user insists.
bool mayLeaveHolder(ZuVideNode *node)
{
    // The text that the part comes back is left empty for a node without a parent and for an
    // instance declaration; the question itself is still left to DeclaredChildren.
    const ZuVideNode *holder = node->modelParent();
    const QString consequence = !holder || Instantiator::isInstanceDeclaration(node)
        ? QString()
        : NodeEditCommands::tr("It comes back with the next change of %1.")
              .arg(holder->displayName().text());
    return DeclaredChildren::mayLeaveHolder(
        node, NodeEditCommands::tr("Delete Node"),
        NodeEditCommands::tr("%1 is a mandatory part of %2. Delete it all the same?"), consequence);
}

bool checkUnlocked(const DeletionPlan &plan)
{
    // An empty refusal means that the plan may go ahead; any other text is shown as the warning.
    const QString refusal = plan.refusal();
    if (!refusal.isEmpty())
        warn(refusal, {});
    return refusal.isEmpty();
}

} // namespace

NodeEditCommands::NodeEditCommands(NodeDocuments *documents, ChangePropagation *changes,
                                   ModelView *view, QWidget *window)
    : QObject(window)
    , m_pDocuments(documents)
    , m_pChanges(changes)
    , m_pView(view)
    , m_pWindow(window)
{}

ZuVideNode *NodeEditCommands::nodeToChange() const
{
    if (!m_pDocuments->checkDialogIndex())
        return nullptr;
    // Guarded, because applying the edits in checkDocuments() may delete this very node. The
    // result is then null, just as after a cancel or without a selection, so callers need a single
    // test.
    const QPointer<ZuVideNode> node = m_pDocuments->selectedNode();
    return m_pDocuments->checkDocuments() ? node.data() : nullptr;
}

// --- Dialogs that stay open and report each change ---

void NodeEditCommands::sltAddNode()
{
    ZuVideNode *parent = nodeToChange();
    if (!parent)
        return;
    DialogNodeManagement dialog(parent, m_pWindow);
    connect(&dialog, &DialogNodeManagement::modelModified, m_pChanges,
            &ChangePropagation::modelModified);
    dialog.exec();
    // Needed however the dialog was closed, since its changes have been made and reported while it
    // was open.
    m_pDocuments->reloadDocuments();
}

void NodeEditCommands::sltChangeNode()
{
    ZuVideNode *node = nodeToChange();
    if (!node || !checkOwnNode(node, tr("You must not modify a node with namepace index 0")))
        return;
    // Kept for the comparison after the dialog, in which the id may be changed. The views look up
    // nodes by id, so a new one calls for a full refresh and not just an update of this node.
    const UaNodeId formerId = node->nodeId();
    DialogChangeNode dialog(node, m_pWindow);
    connect(&dialog, &DialogChangeNode::modelModified, m_pChanges,
            &ChangePropagation::modelModified);
    connect(&dialog, &DialogChangeNode::instancesUpdated, m_pChanges,
            &ChangePropagation::showInstances);
    dialog.exec();
    if (node->nodeId() != formerId)
        m_pChanges->refreshViews();
    m_pDocuments->reloadDocuments();
}

void NodeEditCommands::sltAddReference()
{
    const QPointer<ZuVideNode> node = m_pDocuments->selectedNode();
    if (!m_pDocuments->checkDocuments())
        return;
    DialogAddReference dialog(node, m_pWindow);
    connect(&dialog, &DialogAddReference::sigReferenceInserted, this,
            &NodeEditCommands::sltReferenceInserted);
    dialog.exec();
    m_pDocuments->reloadDocuments();
}

void NodeEditCommands::sltReferenceInserted(ZuVideNode *source, ZuVideNode *target)
{
    ChangePropagation::referenceInserted(source->nodeId(), target->nodeId());
    // A reference shows at both of its ends, so the tree and the view are updated for the source
    // as well as the target.
    for (ZuVideNode *end : { source, target }) {
        m_pChanges->updateTreeView(end);
        m_pView->updateNode(end);
    }
}

// --- Dialogs that change the node when they are accepted ---

void NodeEditCommands::sltAddArguments()
{
    ZuVideNode *method = nodeToChange();
    if (!method)
        return;
    // Tested after the open edits are settled, so a warning here can follow a question about them.
    if (method->nodeClass() != ZuVideNode::Method) {
        warn(tr("No method selected"), tr("Please select a method"));
        return;
    }
    DialogAddArguments dialog(method, m_pWindow);
    connect(&dialog, &DialogAddArguments::modelModified, m_pChanges,
            &ChangePropagation::modelModified);
    connect(&dialog, &DialogAddArguments::instancesUpdated, m_pChanges,
            &ChangePropagation::showInstances);
    if (dialog.exec() != QDialog::Accepted)
        return;
    m_pView->refresh();
    m_pDocuments->reloadDocuments();
}

// Runs a dialog that is built from the node and the window and reports nothing itself. The node
// comes back when the dialog was accepted; null stands for no node, a cancelled question or a
// rejected dialog.
template <typename Dialog>
ZuVideNode *NodeEditCommands::changeBy()
{
    ZuVideNode *node = nodeToChange();
    if (!node || Dialog(node, m_pWindow).exec() != QDialog::Accepted)
        return nullptr;
    m_pChanges->modelModified(node, node, true);
    m_pDocuments->reloadDocuments();
    return node;
}

void NodeEditCommands::sltSelectAggregates()
{
    changeBy<DialogAggregates>();
}

void NodeEditCommands::sltCheckChildren()
{
    ZuVideNode *node = nodeToChange();
    if (!node)
        return;
    // Does not go through changeBy(), because the dialog has to outlive its acceptance: the
    // instances it updated are read from it below.
    DialogCheckChildren dialog(node, m_pWindow);
    if (dialog.exec() != QDialog::Accepted)
        return;
    m_pChanges->modelModified(node, node, true);
    m_pChanges->showInstances(dialog.updatedInstances());
    m_pDocuments->reloadDocuments();
    m_pView->refresh(); // it may show nodes below those that went
}

void NodeEditCommands::sltSelectAdditionalReferences()
{
    ZuVideNode *node = changeBy<DialogAddAdditionalReferences>();
    const WaitCursor cursor;
    NodeEdit edit;
    edit.touchInstances(node);
    m_pChanges->showInstances(edit.report());
}

// --- Deleting ---

void NodeEditCommands::sltDeleteNode()
{
    ZuVideNode *node = nodeToChange();
    if (!node || !checkOwnNode(node, tr("You must not delete a node with namepace index 0")))
        return;
    // The plan is made before the questions, which draw on it, and changes nothing until
    // carryOut().
    DeletionPlan plan(node);
    // The order decides what the user sees: a locked model ends it with a warning before any
    // question, then come the mandatory part, the nodes below, and work that would be lost. The
    // first no ends the command with nothing deleted.
    if (!checkUnlocked(plan) || !mayLeaveHolder(node)
        || (node->hasHierarchicalReference()
            && DialogDeleteReferencedNodes(m_pWindow).exec() != QDialog::Accepted)
        || !plan.lostWork().mayGo(tr("Delete Node")))
        return;
    carryOut(plan);
    m_pDocuments->reloadDocuments();
}

void NodeEditCommands::deleteNode(ZuVideNode *node)
{
    // Asks none of the questions of sltDeleteNode(); a locked model still stops it with a warning.
    // The documents are not reloaded here either.
    if (DeletionPlan plan(node); checkUnlocked(plan))
        carryOut(plan);
}

void NodeEditCommands::carryOut(DeletionPlan &plan)
{
    const WaitCursor waitCursor;
    // The views are told while the nodes still exist, because their ids are read to find the
    // matching items. After plan.carryOut() these pointers may be null.
    const QList<QPointer<ZuVideNode>> nodes = plan.nodes();
    m_pChanges->modelModified(nodes.first(), nullptr, true);
    for (const ZuVideNode *node : nodes)
        m_pView->removeNode(m_pView->node(node->nodeId()));
    m_pView->clearHierarchy();

    // From here on the nodes are gone. What is left to show comes from the plan: the parents they
    // had, whose rows in the tree need an update, and the other nodes that changed with the
    // deletion.
    plan.carryOut();
    m_pChanges->updateTreeViews(plan.formerParents());
    m_pChanges->showModified(plan.changedNodes());
}

#include "moc_nodeeditcommands.cpp"
