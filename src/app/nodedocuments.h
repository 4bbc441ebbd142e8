#pragma once

#include <QObject>

class ZuVideNode;

/// The types view: the one document in which a node is edited, and the questions about edits that
/// were not applied.
class NodeDocuments : public QObject
{
    Q_OBJECT

public:
    /// Asks about the edits of the open node document, and applies or drops them. False when the
    /// user cancels or the edits are refused. Applying them may delete nodes and select another.
    [[nodiscard]] bool checkDocument();
    /// Before nodes are changed from outside: the same for the node and the extensions document.
    [[nodiscard]] bool checkDocuments();
    /// Afterwards: the open document shows its node afresh. When the node is gone, the document
    /// goes too, and the graphical view is entered; that also happens without this call.
    void reloadDocuments();

    /// False, after a warning, when no node is selected.
    [[nodiscard]] bool checkDialogIndex() const;
    /// That of the tree's current row; null when there is none.
    [[nodiscard]] ZuVideNode *selectedNode() const;

signals:
    /// A structure's document no longer wants its VariableType.
    void nodeToBeDeleted(ZuVideNode *variableType);
};
