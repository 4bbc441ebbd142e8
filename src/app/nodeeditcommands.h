#pragma once

#include <QObject>

class ChangePropagation;
class DeletionPlan;
class ModelView;
class NodeDocuments;
class QWidget;
class ZuVideNode;

/// The commands that change the selected node by a dialog, outside its document, or delete it.
///
/// Each first asks about the edits of the open documents, and reloads them afterwards.
class NodeEditCommands : public QObject
{
    Q_OBJECT

public:
    NodeEditCommands(NodeDocuments *documents, ChangePropagation *changes, ModelView *view,
                     QWidget *window);

    void sltAddNode();
    void sltAddReference();
    void sltChangeNode();
    void sltAddArguments();
    void sltSelectAggregates();
    void sltSelectAdditionalReferences();
    void sltCheckChildren();
    void sltDeleteNode();

    /// Without a question. Refuses, with a warning, when a locked model would have to change.
    void deleteNode(ZuVideNode *node);

private:
    /// The selected node, once the documents have no edits left. Null when the command has to end.
    [[nodiscard]] ZuVideNode *nodeToChange() const;
    /// Runs a dialog that changes the node when it is accepted, and returns the node then.
    template <typename Dialog>
    ZuVideNode *changeBy();
    void carryOut(DeletionPlan &plan);
    void sltReferenceInserted(ZuVideNode *source, ZuVideNode *target);

    NodeDocuments *m_pDocuments;
    ChangePropagation *m_pChanges;
    ModelView *m_pView;
    QWidget *m_pWindow;
};
