/*
 * Declares the editor of a reference type, whose own checks concern a new parent.
 */
#pragma once

#include "documents/abstractreferencedocument.h"

/// Edits a ReferenceType.
class ModifyReferenceTypeDocument final : public AbstractReferenceDocument
{
    Q_OBJECT

public:
    explicit ModifyReferenceTypeDocument(ZuVideNode *referenceType, QWidget *parent = nullptr);

signals:
    void typeModified(ZuVideNode *type);
    void typeMoved(quint16 oldNamespaceIndex, ZuVideNode *type);

private:
    void reset() override;
    [[nodiscard]] QString refusal() const override;
    // Needs parentNode() to be set, as it is dereferenced; refusal() sees to that. An empty text
    // means no objection.
    [[nodiscard]] QString parentRefusal() const;
    ZuVideNode *create() override;
};
