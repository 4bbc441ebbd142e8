/*
 * Shows an editable document for the selected node while the extensions view is the central one.
 * It is created when CentralViews reports that the view was entered and given up when the view is
 * left, so the pointer is null in between and the methods have to expect that. Leaving goes
 * through checkDocument(), which can refuse.
 */
#include "extensionsview.h"

#include "app/savequestion.h"
#include "core/availablefeatures.h"
#include "documents/extensionsdocument.h"
#include "tree/treeview.h"
#include "tree/uainformationmodel.h"

bool ExtensionsView::customExtensionsEnabled()
{
    return AvailableFeatures::isExtensionsViewEnabled()
        || AvailableFeatures::isDocumentationEnabled();
}

ExtensionsView::ExtensionsView(const TreeView *tree, CentralViews *views, QObject *parent)
    : QObject(parent)
    , m_pTree(tree)
    , m_pViews(views)
{
    views->setLeaveQuestion(CentralViews::Extensions, [this] { return checkDocument(); });
    connect(views, &CentralViews::sigEntered, this, &ExtensionsView::sltEntered);
    connect(views, &CentralViews::sigLeft, this, &ExtensionsView::sltLeft);
}

bool ExtensionsView::hasEdits() const
{
    // A document without a node has nothing to save, so it does not count as edited.
    return m_pDocument && m_pDocument->modified() && m_pDocument->node();
}

void ExtensionsView::setEnabled(bool enabled)
{
    if (m_pDocument)
        m_pDocument->setEnabled(enabled);
}

bool ExtensionsView::checkDocument()
{
    if (!hasEdits())
        return true;
    switch (askToSave(tr("The extensions of the node have been modified."))) {
    case UserMessage::Answer::Save:
        // A refused save returns false and keeps the view open with the edits.
        return m_pDocument->save();
    case UserMessage::Answer::Discard:
        m_pDocument->cancel();
        return true;
    default:
        return false;
    }
}

void ExtensionsView::reload()
{
    if (m_pDocument)
        m_pDocument->setNode(UaInformationModel::node(m_pTree->selectedNode()));
}

void ExtensionsView::sltEntered(CentralViews::View view)
{
    if (view != CentralViews::Extensions)
        return;
    m_pDocument = new ExtensionsDocument(UaInformationModel::node(m_pTree->selectedNode()));
    connect(m_pDocument, &ExtensionsDocument::extensionsSaved, this,
            &ExtensionsView::extensionsSaved);
    m_pViews->addPane(m_pDocument);
}

void ExtensionsView::sltLeft()
{
    if (m_pDocument)
        m_pViews->removePane(std::exchange(m_pDocument, nullptr));
}

#include "moc_extensionsview.cpp"
