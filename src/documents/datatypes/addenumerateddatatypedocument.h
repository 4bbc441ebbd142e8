/*
 * Form for a new enumeration: the base class runs the table, and create makes the type.
 */
#pragma once

#include "documents/datatypes/abstractenumerateddatatypedocument.h"

/// Adds an enumeration.
class AddEnumeratedDataTypeDocument final : public AbstractEnumeratedDataTypeDocument
{
    Q_OBJECT

public:
    explicit AddEnumeratedDataTypeDocument(ZuVideNode *supertype, QWidget *parent = nullptr);

private:
    ZuVideNode *create() override;
};
