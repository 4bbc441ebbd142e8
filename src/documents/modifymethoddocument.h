#pragma once

#include "documents/abstractnodedocument.h"

/// Edits a Method. Its arguments are edited in the document of its parent.
class ModifyMethodDocument final : public AbstractNodeDocument
{
    Q_OBJECT

public:
    explicit ModifyMethodDocument(ZuVideNode *method, QWidget *parent = nullptr);

signals:
    void typeModified(ZuVideNode *method);

private:
    void reset() override;
    void enableFields();
    bool checkBeforeAccept() override;
    ZuVideNode *create() override;
};
