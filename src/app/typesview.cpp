/*
 * Manages which document the types view shows, and when documents are reused, hidden or removed.
 * showNode() loads a node into the current document if the kind fits, else takes a hidden one or
 * has a new one made; showDocument() then puts it in place of the old. m_pDocument, m_eKind and
 * m_bReusable describe the current document and are reset together in takeDocument(). Leaving the
 * view drops every document, hidden ones too.
 */
#include "typesview.h"

#include "app/savequestion.h"
#include "documents/abstractnodedocument.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

#include <QScopedValueRollback>

using Kind = DocumentFactory::Kind;

TypesView::TypesView(const TreeView *tree, CentralViews *views, DocumentFactory *factory,
                     QObject *parent)
    : QObject(parent)
    , m_pTree(tree)
    , m_pViews(views)
    , m_pFactory(factory)
{
    views->setLeaveQuestion(CentralViews::Types, [this] { return checkDocument(); });
    connect(views, &CentralViews::sigEntered, this, &TypesView::sltEntered);
    connect(views, &CentralViews::sigLeft, this, [this](CentralViews::View view) {
        if (view == CentralViews::Types) {
            dropDocument();
            dropHiddenDocuments();
        }
    });
    // With its interval of zero it fires once control is back in the event loop.
    m_goneTimer.setSingleShot(true);
    connect(&m_goneTimer, &QTimer::timeout, this, &TypesView::leaveIfNodeIsGone);
}

bool TypesView::hasEdits() const
{
    if (!m_pDocument)
        return false;
    // Ends the typing in a cell, so that modified() counts it.
    m_pDocument->clearSelection();
    return m_pDocument->modified();
}

void TypesView::setEnabled(bool enabled)
{
    m_bEnabled = enabled;
    enableDocument();
}

bool TypesView::checkDocument()
{
    if (m_bChecking) // the question is on the screen
        return false;
    // A deleted node leaves nothing to save to, so its edits raise no question. A new node has no
    // kind and is still asked about.
    if (!hasEdits() || (m_eKind && !m_pDocument->node()))
        return true;
    const QScopedValueRollback checking(m_bChecking, true);
    switch (askToSave(tr("The node has been modified."))) {
    case UserMessage::Answer::Save:
        // False when saving is refused, which keeps the user in the document.
        return m_pDocument->saveDocument();
    case UserMessage::Answer::Discard:
        m_pDocument->cancelDocument();
        return true;
    default:
        return false;
    }
}

void TypesView::finishDocument()
{
    if (m_eReturnView == CentralViews::Types)
        reload();
    else if (m_pDocument)
        m_pViews->enter(m_eReturnView);
}

void TypesView::showNode(ZuVideNode *node)
{
    const Kind kind = DocumentFactory::kindOf(node);
    // A new node's document has no kind and so never matches.
    if (kind == m_eKind && m_bReusable) {
        watch(node);
        m_pDocument->setOtherTypeNode(node);
        return;
    }
    // Taken out of the map, as a document is either hidden or shown; null if there is none of this
    // kind.
    AbstractNodeDocument *hidden = m_mapHidden.take(kind);
    if (hidden)
        hidden->reopen(node);
    showDocument(hidden ? hidden : m_pFactory->newModifyDocument(node));
    // Set only now, because showDocument() still needs the old kind to file the old document and
    // then resets it.
    m_eKind = kind;
    // Loading a node would enable the documents of the two base types again.
    m_bReusable = kind != Kind::BaseEnumeration && kind != Kind::BaseStructure;
    watch(node);
    enableDocument();
}

void TypesView::showDocument(AbstractNodeDocument *document)
{
    putDocumentAside();
    m_pDocument = document;
    connect(document, &AbstractNodeDocument::ok, this, &TypesView::sltDocumentSaved);
    connect(document, &AbstractNodeDocument::cancel, this, &TypesView::sltDocumentEnded);
    // takeDocument() leaves this connection in place, so a reopened document would otherwise emit
    // twice.
    connect(document, &AbstractNodeDocument::sigAddSubtype, this, &TypesView::sigAddSubtype,
            Qt::UniqueConnection);
    // Read before entering, which changes the current view. m_pDocument is set by then, so
    // sltEntered() does not load another.
    m_eReturnView = m_pViews->currentView();
    if (m_eReturnView != CentralViews::Types)
        m_pViews->enter(CentralViews::Types);
    m_pViews->addPane(document);
}

void TypesView::reload()
{
    if (m_pViews->currentView() != CentralViews::Types || leaveIfNodeIsGone())
        return;
    ZuVideNode *node = UaInformationModel::node(m_pTree->selectedNode());
    if (!node && m_pDocument)
        node = m_pDocument->node();
    if (node)
        showNode(node);
    else
        m_pViews->enter(CentralViews::Graphical);
}

void TypesView::rebuild()
{
    // showDocument() would record the types view as the one to return to, since it is current
    // during a rebuild.
    const QScopedValueRollback sameReturn(m_eReturnView);
    retireDocuments();
    reload();
}

void TypesView::retireDocuments()
{
    m_bReusable = false;
    dropHiddenDocuments();
}

bool TypesView::leaveIfNodeIsGone()
{
    if (m_bChecking || !m_pDocument || !m_eKind || m_pDocument->node())
        return false;
    m_pViews->enter(CentralViews::Graphical);
    return true;
}

void TypesView::sltEntered(CentralViews::View view)
{
    if (view == CentralViews::Types && !m_pDocument)
        reload();
}

/// The document has read its node afresh already, which takes long with thousands of rows.
void TypesView::sltDocumentSaved()
{
    ZuVideNode *node = m_pDocument->node();
    // The document may stay only if it was opened from this view and still shows the selected node
    // in the right kind.
    const bool isShown = m_eReturnView == CentralViews::Types && node && m_eKind
        && *m_eKind == DocumentFactory::kindOf(node)
        && node == UaInformationModel::node(m_pTree->selectedNode());
    if (!isShown)
        sltDocumentEnded();
}

void TypesView::sltDocumentEnded()
{
    if (!m_bChecking)
        finishDocument();
}

void TypesView::watch(const ZuVideNode *node)
{
    disconnect(m_watch);
    m_watch = connect(node, &QObject::destroyed, &m_goneTimer, qOverload<>(&QTimer::start));
}

void TypesView::putDocumentAside()
{
    // m_bReusable is tested first: it is false without a document, which keeps the null pointer
    // from being used.
    if (!m_bReusable || !m_pDocument->node() || m_pDocument->modified())
        return dropDocument();
    const Kind kind = *m_eKind;
    m_mapHidden.insert(kind, takeDocument());
    m_pViews->hidePane(m_mapHidden.value(kind));
}

void TypesView::dropDocument()
{
    if (m_pDocument)
        m_pViews->removePane(takeDocument());
}

void TypesView::dropHiddenDocuments()
{
    for (AbstractNodeDocument *document : std::exchange(m_mapHidden, {}))
        m_pViews->removePane(document);
}

/// It may still ask for a subtype, after its ok().
AbstractNodeDocument *TypesView::takeDocument()
{
    disconnect(m_pDocument, &AbstractNodeDocument::ok, this, nullptr);
    disconnect(m_pDocument, &AbstractNodeDocument::cancel, this, nullptr);
    m_eKind.reset();
    m_bReusable = false;
    return std::exchange(m_pDocument, nullptr);
}

void TypesView::enableDocument()
{
    // An empty kind differs from Other, so the document of a new node takes input.
    if (m_pDocument)
        m_pDocument->setEnabled(m_bEnabled && m_eKind != Kind::Other);
}

#include "moc_typesview.cpp"
