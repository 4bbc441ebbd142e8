#pragma once

#include "documents/abstractnodedocument.h"

/// The document of an Object or Variable outside of types. Its tables follow the chosen type.
class AbstractInstanceDocument : public AbstractNodeDocument
{
    Q_OBJECT

protected:
    explicit AbstractInstanceDocument(QWidget *parent);

    [[nodiscard]] bool isTypeMode() const override { return false; }
    void sltTypeDefinitionChanged(const UaNodeId &typeId) override;
    /// Shows the buttons for the kinds of parts that the type has.
    void showPartButtons(ZuVideNode *type);
    /// Buttons and both tables for a new instance of the type.
    void showType(ZuVideNode *type);

    /// Asks about each abstract type that the user chose; false when one was not meant.
    [[nodiscard]] bool checkDataTypesAndTypeDefinitions() const;

private:
    void proposeName(const ZuVideNode *type);
};
