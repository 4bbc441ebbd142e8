#pragma once

#include "documents/abstractnodedocument.h"

/// Composes a new ObjectType or VariableType with its instance declarations.
class AddNodeDocument final : public AbstractNodeDocument
{
    Q_OBJECT

public:
    explicit AddNodeDocument(ZuVideNode *supertype, QWidget *parent = nullptr);

signals:
    void typeAdded(ZuVideNode *supertype, ZuVideNode *newType);

private:
    void setNewType(ZuVideNode::NodeClass nodeClass);
    void inheritDataType(const ZuVideNode *supertype);

    void newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent) override;
    bool checkBeforeAccept() override;
    ZuVideNode *create() override;
};
