#pragma once

#include <QObject>
#include <QPersistentModelIndex>
#include <QPointer>

class AbstractNodeDocument;
class CentralViews;
class ChangePropagation;
class DocumentFactory;
class ExtensionsView;
class TreeView;
class TypesView;
class ZuVideNode;

/// Opens the documents that the tree and its menu ask for, and sees to it that no edit in them is
/// dropped without a question.
class NodeDocuments : public QObject
{
    Q_OBJECT

public:
    NodeDocuments(TreeView *tree, CentralViews *views, ChangePropagation *changes, QObject *parent);

    /// Before nodes are changed from outside: asks about the edits of the open document, and
    /// applies or drops them. False when the user cancels or the edits are refused. Applying them
    /// may delete nodes; the selected one stays selected.
    [[nodiscard]] bool checkDocuments();
    /// The same for the extensions view alone.
    [[nodiscard]] bool checkExtensionsDocument();
    /// Afterwards: the open document shows the selected node afresh, unless it has edits. When its
    /// node is gone the graphical view is entered; that also happens without this call.
    void reloadDocuments();
    /// While it is false the documents take no input, and the tree opens none.
    void setEnabled(bool enabled);

    /// False, after a warning, when no node is selected.
    [[nodiscard]] bool checkDialogIndex() const;
    /// That of the tree's current row; null when there is none.
    [[nodiscard]] ZuVideNode *selectedNode() const;

    /// Another row has become the current one.
    void sltInformationModelClicked(const QModelIndex &index);

    // For the selected node.
    void sltModifyType();
    void sltAddType();
    void sltAddInstance();
    void sltAddBitfieldType();
    void sltAddHistory();

signals:
    /// A structure's document no longer wants its VariableType.
    void nodeToBeDeleted(ZuVideNode *variableType);

private:
    using NewDocument = AbstractNodeDocument *(DocumentFactory::*)(ZuVideNode *);

    /// A row of the tree, and its node for the case that the row moves.
    struct Place
    {
        QPersistentModelIndex row;
        QPointer<ZuVideNode> node;
    };

    [[nodiscard]] Place currentPlace() const;
    /// The documents don't follow.
    void select(const Place &place);
    [[nodiscard]] bool hasEdits() const;
    /// Asks the question of the current view, which may move the selection, and moves it back.
    [[nodiscard]] bool settleEdits();
    void showSelectedNode();
    void sltAddSubtype(ZuVideNode *supertype);
    void openAddDocument(NewDocument newDocument, ZuVideNode *parent);

    TreeView *m_pTree;
    CentralViews *m_pViews;
    ChangePropagation *m_pChanges;
    DocumentFactory *m_pFactory;
    TypesView *m_pTypes;
    ExtensionsView *m_pExtensions;
    /// Where the tree stood before its current row changed.
    Place m_lastPlace;
    bool m_bFollowsTree = true;
};
