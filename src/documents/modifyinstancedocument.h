#pragma once

#include "documents/abstractinstancedocument.h"

/// Edits an Object or Variable outside of types.
class ModifyInstanceDocument final : public AbstractInstanceDocument
{
    Q_OBJECT

public:
    explicit ModifyInstanceDocument(ZuVideNode *node, QWidget *parent = nullptr);

signals:
    /// For other nodes that lost or got a child, and last for the edited one.
    void instanceModified(ZuVideNode *node);

private:
    void reset() override;
    void enableFields();
    bool checkBeforeAccept() override;
    ZuVideNode *create() override;
};
