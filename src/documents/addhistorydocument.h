/*
 * Declares the document that adds a history configuration and reports it with a signal.
 */
#pragma once

#include "documents/abstracthistorydocument.h"

/// Composes a new history configuration for a node.
class AddHistoryDocument final : public AbstractHistoryDocument
{
    Q_OBJECT

public:
    explicit AddHistoryDocument(ZuVideNode *configuredNode, QWidget *parent = nullptr);

signals:
    // Sent after the edit is finished, when the rows and references are already applied.
    void nodeAdded(ZuVideNode *configuredNode, ZuVideNode *configuration);

private:
    void followConfiguredNode();
    void newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent) override;
    [[nodiscard]] QString refusal() const override;
    ZuVideNode *create() override;
};
