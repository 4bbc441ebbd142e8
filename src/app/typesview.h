#pragma once

#include "app/centralviews.h"
#include "app/documentfactory.h"

#include <QTimer>

#include <optional>

class TreeView;

/// The central view with the one document in which a node is edited, or a new one is composed.
/// Without a node to show it gives way to the graphical view.
class TypesView : public QObject
{
    Q_OBJECT

public:
    TypesView(const TreeView *tree, CentralViews *views, DocumentFactory *factory, QObject *parent);

    /// Null while another view is shown.
    [[nodiscard]] AbstractNodeDocument *document() const { return m_pDocument; }
    /// Also what is being typed into a cell.
    [[nodiscard]] bool hasEdits() const;
    /// While it is false, neither this document nor the next takes input.
    void setEnabled(bool enabled);

    /// Asks about the edits, and applies or drops them. False when the user cancels or they are
    /// refused. The document stays: the caller shows another, or calls finishDocument().
    [[nodiscard]] bool checkDocument();
    /// What follows OK and Cancel: back to the view from which the document was opened.
    void finishDocument();

    // These enter the view, and replace the document without a question.

    /// In the document that showed another node of its kind, if there is one.
    void showNode(ZuVideNode *node);
    /// Takes the document of a new node over.
    void showDocument(AbstractNodeDocument *document);

    // These do nothing while another view is shown.

    /// The selected node, read afresh.
    void reload();
    /// The same in a new document.
    void rebuild();
    /// From now on nodes get new documents: fields list the models and types as they were when they
    /// were made.
    void retireDocuments();

    /// Enters the graphical view when the document's node was deleted, and says so.
    bool leaveIfNodeIsGone();

signals:
    void sigAddSubtype(ZuVideNode *supertype);

private:
    void sltEntered(CentralViews::View view);
    void sltDocumentSaved();
    void sltDocumentEnded();
    void watch(const ZuVideNode *node);
    /// Before another is shown: hides it for the next node of its kind, if it can show one. Making
    /// a document takes longer than all else that a click does.
    void putDocumentAside();
    void dropDocument();
    void dropHiddenDocuments();
    [[nodiscard]] AbstractNodeDocument *takeDocument();
    void enableDocument();

    const TreeView *m_pTree;
    CentralViews *m_pViews;
    DocumentFactory *m_pFactory;
    AbstractNodeDocument *m_pDocument = nullptr;
    std::optional<DocumentFactory::Kind> m_eKind; ///< none for the document of a new node
    bool m_bReusable = false; ///< for other nodes of that kind
    QMap<DocumentFactory::Kind, AbstractNodeDocument *> m_mapHidden;
    CentralViews::View m_eReturnView = CentralViews::Types;
    QMetaObject::Connection m_watch;
    /// Waits until the deletion that took the node is complete.
    QTimer m_goneTimer;
    bool m_bChecking = false;
    bool m_bEnabled = true;
};
