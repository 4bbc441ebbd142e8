#pragma once

#include "documents/abstractnodedocument.h"

/// Edits an ObjectType or VariableType with its instance declarations. Also shows a View.
class ModifyNodeDocument : public AbstractNodeDocument
{
    Q_OBJECT

public:
    explicit ModifyNodeDocument(ZuVideNode *node, QWidget *parent = nullptr);

signals:
    /// For other nodes that lost or got a child, and last for the edited one.
    void typeModified(ZuVideNode *node);
    void typeMoved(quint16 oldNamespaceIndex, ZuVideNode *node);

protected:
    /// Loads nothing.
    explicit ModifyNodeDocument(QWidget *parent);

    void reset() override;
    bool checkBeforeAccept() override;
    ZuVideNode *create() override;
    /// The end of create(), after the parent was applied.
    ZuVideNode *applyAndReport(NodeEdit &edit, ZuVideNode *formerParent);

private:
    void rootReferenceChooser();
};
