/*
 * Declares the document that creates a ReferenceType below a given supertype.
 */
#pragma once

#include "documents/abstractreferencedocument.h"

/// Composes a new ReferenceType.
class AddReferenceTypeDocument final : public AbstractReferenceDocument
{
    Q_OBJECT

public:
    explicit AddReferenceTypeDocument(ZuVideNode *supertype, QWidget *parent = nullptr);

signals:
    // Sent when the edit is finished, with the parent then chosen.
    void referenceTypeAdded(ZuVideNode *supertype, ZuVideNode *newType);

private:
    ZuVideNode *create() override;
};
