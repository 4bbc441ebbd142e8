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
    void inheritDataType(const ZuVideNode *supertype);

    bool checkBeforeAccept() override;
    ZuVideNode *create() override;
};
