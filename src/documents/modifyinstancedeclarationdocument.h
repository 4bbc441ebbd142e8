/*
 * Adapts the type document to the members of a type by overriding loading, checking and saving,
 * while signals and the final reporting come from the base class.
 */
#pragma once

#include "documents/modifynodedocument.h"

/// Edits an Object or Variable inside a type.
class ModifyInstanceDeclarationDocument final : public ModifyNodeDocument
{
    Q_OBJECT

public:
    explicit ModifyInstanceDeclarationDocument(ZuVideNode *node, QWidget *parent = nullptr);

private:
    void reset() override;
    void enableFields();
    void setupTypeDefinition(const UaNodeId &typeId);
    void sltTypeDefinitionChanged(const UaNodeId &typeId) override;

    bool checkBeforeAccept() override;
    ZuVideNode *create() override;
};
