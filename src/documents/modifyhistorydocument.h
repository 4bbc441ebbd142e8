#pragma once

#include "documents/abstracthistorydocument.h"

/// Edits a history configuration.
class ModifyHistoryDocument final : public AbstractHistoryDocument
{
    Q_OBJECT

public:
    explicit ModifyHistoryDocument(ZuVideNode *configuration, QWidget *parent = nullptr);

signals:
    /// For other nodes that lost or got a child, and last for the edited one.
    void instanceModified(ZuVideNode *node);

private:
    void reset() override;
    ZuVideNode *create() override;
};
