#pragma once

#include "documents/abstractinstancedocument.h"

/// Composes a new Object or Variable with the parts of its type.
class AddInstanceDocument final : public AbstractInstanceDocument
{
    Q_OBJECT

public:
    explicit AddInstanceDocument(ZuVideNode *parentNode, QWidget *parent = nullptr);

signals:
    void instanceAdded(ZuVideNode *parent, ZuVideNode *newNode);

private:
    void sltNodeClassChanged(ZuVideNode::NodeClass nodeClass) override;
    bool checkBeforeAccept() override;
    ZuVideNode *create() override;
};
