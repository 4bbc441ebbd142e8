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
    void followReferenceType(const UaNodeId &typeId) override { showType(typeId); }
    /// The buttons that add parts; the nodes of standard models have none.
    void showButtonsFor(ZuVideNode *type);
    /// Buttons and both tables for an instance of the type.
    void showType(const UaNodeId &typeId);

    /// Asks about each abstract type that the user chose; false when one was not meant.
    [[nodiscard]] bool checkDataTypesAndTypeDefinitions() const;

private:
    void proposeName(const ZuVideNode *type);
};
