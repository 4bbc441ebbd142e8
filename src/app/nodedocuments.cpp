/*
 * Keeps the open documents in step with the row selected in the tree, and opens new ones for the
 * menu. Whatever would leave a document with edits goes through settleEdits(), which asks the
 * current view and then puts the selection back. Two members steer this: m_bFollowsTree is
 * switched off while the selection is moved from here, and m_lastPlace holds the place to return
 * to when the user cancels. As settling may delete nodes, node pointers are guarded across it.
 */
#include "nodedocuments.h"

#include "app/changepropagation.h"
#include "app/extensionsview.h"
#include "app/typesview.h"
#include "core/usermessage.h"
#include "documents/abstractnodedocument.h"
#include "nodes/zuvidenode.h"
#include "project/modellocking.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

#include <QScopedValueRollback>

#include <functional>

// Members are initialized in the order of their declaration, so m_pFactory has to stay declared
// before m_pTypes, which is given it.
NodeDocuments::NodeDocuments(TreeView *tree, CentralViews *views, ChangePropagation *changes,
                             QObject *parent)
    : QObject(parent)
    , m_pTree(tree)
    , m_pViews(views)
    , m_pChanges(changes)
    , m_pFactory(new DocumentFactory(changes, this))
    , m_pTypes(new TypesView(tree, views, m_pFactory, this))
    , m_pExtensions(new ExtensionsView(tree, views, this))
{
    connect(m_pTypes, &TypesView::sigAddSubtype, this, &NodeDocuments::sltAddSubtype);
    connect(m_pFactory, &DocumentFactory::addOptionSet, this, [this](ZuVideNode *supertype) {
        openAddDocument(&DocumentFactory::newOptionSetDocument, supertype);
    });
    connect(m_pFactory, &DocumentFactory::nodeToBeDeleted, this, &NodeDocuments::nodeToBeDeleted);
    connect(m_pExtensions, &ExtensionsView::extensionsSaved, changes,
            &ChangePropagation::sltExtensionsSaved);
    // The selection was moved by the program; noting the place keeps a later click on that row
    // from counting as a change.
    connect(changes, &ChangePropagation::sigSelectionMoved, this,
            [this] { m_lastPlace = currentPlace(); });
}

bool NodeDocuments::checkDocuments()
{
    // Without edits in the types view the extensions view is still asked. Otherwise settleEdits()
    // asks, and the document is finished only after a yes.
    m_pTypes->retireDocuments(); // hidden ones would follow each lock that changes
    if (!m_pTypes->hasEdits())
        return checkExtensionsDocument();
    if (!settleEdits())
        return false;
    m_pTypes->finishDocument();
    return true;
}

bool NodeDocuments::checkExtensionsDocument()
{
    return m_pExtensions->checkDocument();
}

void NodeDocuments::reloadDocuments()
{
    // The order matters: a document whose node is gone cannot be rebuilt, and one with edits must
    // not be, as that would drop the input.
    if (m_pTypes->leaveIfNodeIsGone())
        return;
    if (hasEdits())
        return m_pTypes->retireDocuments();
    m_pTypes->rebuild();
    m_pExtensions->reload();
}

void NodeDocuments::setEnabled(bool enabled)
{
    m_bFollowsTree = enabled;
    m_pTypes->setEnabled(enabled);
    m_pExtensions->setEnabled(enabled);
    // Catches up with a selection that moved while the documents were off.
    if (enabled)
        sltInformationModelClicked(m_pTree->selectedNode());
}

bool NodeDocuments::checkDialogIndex() const
{
    if (selectedNode())
        return true;
    const bool isLoaded = qobject_cast<UaInformationModel *>(m_pTree->model()) != nullptr;
    UserMessage{ .kind = UserMessage::Kind::Warning,
                 .title = tr("Warning"),
                 .text = isLoaded ? tr("No node selected") : tr("UA Information Model not loaded"),
                 .informativeText = isLoaded ? tr("Please select a node")
                                             : tr("Please load or create a UA Information Model.") }
        .show();
    return false;
}

ZuVideNode *NodeDocuments::selectedNode() const
{
    return UaInformationModel::node(m_pTree->selectedNode());
}

// --- Following the tree ---

void NodeDocuments::sltInformationModelClicked(const QModelIndex &index)
{
    // Ends here when the selection is being moved from this class, when the row is the one already
    // known, or when it has no node.
    if (!m_bFollowsTree || index == m_lastPlace.row || !selectedNode())
        return;
    // Notes the new place at once and keeps the former one, which is needed if the user cancels
    // below.
    const Place former = std::exchange(m_lastPlace, currentPlace());
    if (m_pTypes->leaveIfNodeIsGone())
        return;
    if (!hasEdits()) {
        showSelectedNode();
        return;
    }
    if (settleEdits()) {
        showSelectedNode();
        m_pChanges->showInViews(selectedNode()); // they have turned to the node that was saved
    } else {
        // The edits stay open, so the tree goes back to the row they belong to.
        select(former);
    }
    // A click goes on to highlight the row that is under the mouse by then.
    QTimer::singleShot(0, this, [this] { m_pTree->setCurrentIndex(m_pTree->selectedNode()); });
}

NodeDocuments::Place NodeDocuments::currentPlace() const
{
    return { m_pTree->selectedNode(), selectedNode() };
}

void NodeDocuments::select(const Place &place)
{
    // Without this, moving the row would come back as a click and ask about the edits again. The
    // former value returns at the end, so a call from settleEdits(), which has switched it off
    // already, leaves it off.
    const QScopedValueRollback following(m_bFollowsTree, false);
    // The row is preferred; the node serves when the row has gone from the tree, for instance
    // because it was moved. If both are gone the selection stays where it is.
    if (place.row.isValid())
        m_pTree->setCurrentIndex(place.row);
    else if (place.node)
        m_pTree->showNode(place.node);
    m_lastPlace = currentPlace();
}

bool NodeDocuments::hasEdits() const
{
    return m_pTypes->hasEdits() || m_pExtensions->hasEdits();
}

bool NodeDocuments::settleEdits()
{
    const QScopedValueRollback following(m_bFollowsTree, false);
    const Place place = currentPlace();
    const bool isSettled = m_pViews->mayLeave();
    select(place);
    return isSettled;
}

void NodeDocuments::showSelectedNode()
{
    m_pTypes->reload();
    m_pExtensions->reload();
}

// --- The menu ---

void NodeDocuments::sltModifyType()
{
    const QPointer node = selectedNode();
    if (!node || !settleEdits())
        return;
    // Applying the edits may have deleted the node, in which case the document is closed instead
    // of shown.
    if (node)
        m_pTypes->showNode(node);
    else
        m_pTypes->finishDocument();
}

void NodeDocuments::sltAddType()
{
    sltAddSubtype(selectedNode());
}

void NodeDocuments::sltAddInstance()
{
    openAddDocument(&DocumentFactory::newInstanceDocument, selectedNode());
}

void NodeDocuments::sltAddBitfieldType()
{
    openAddDocument(&DocumentFactory::newOptionSetDocument, selectedNode());
}

void NodeDocuments::sltAddHistory()
{
    openAddDocument(&DocumentFactory::newHistoryDocument, selectedNode());
}

void NodeDocuments::sltAddSubtype(ZuVideNode *supertype)
{
    if (!ModelLocking::createInstace()->allModelsLocked())
        openAddDocument(&DocumentFactory::newSubtypeDocument, supertype);
}

void NodeDocuments::openAddDocument(NewDocument newDocument, ZuVideNode *parent)
{
    const QPointer guarded = parent;
    if (!parent || !settleEdits())
        return;
    // The parent may have been deleted while the edits were settled, so the guard is tested before
    // the raw pointer is used. The factory may also return null; either way the former document is
    // finished.
    AbstractNodeDocument *document
        = guarded ? std::invoke(newDocument, m_pFactory, parent) : nullptr;
    if (!document)
        return m_pTypes->finishDocument();
    m_pTypes->showDocument(document);
    document->askForName(); // in the tree, typing it would select other nodes
}

#include "moc_nodedocuments.cpp"
