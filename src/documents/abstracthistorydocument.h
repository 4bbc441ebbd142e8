#pragma once

#include "documents/abstractnodedocument.h"

/// The document of the Object that says how the history of its parent is kept.
class AbstractHistoryDocument : public AbstractNodeDocument
{
    Q_OBJECT

protected:
    explicit AbstractHistoryDocument(QWidget *parent);

    [[nodiscard]] bool isTypeMode() const override;
    void sltTypeDefinitionChanged(const UaNodeId &typeId) override;
    bool checkBeforeAccept() override;
    /// Lets the Type Definition chooser offer the types of configurations.
    void updateWidgets();
};
