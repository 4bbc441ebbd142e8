/*
 * Form for a new option set that starts out below the supertype it is given.
 */
#pragma once

#include "documents/datatypes/abstractbitfielddocument.h"

/// Adds an option set.
class AddBitfieldDocument final : public AbstractBitfieldDocument
{
    Q_OBJECT

public:
    explicit AddBitfieldDocument(ZuVideNode *supertype, QWidget *parent = nullptr);

private:
    ZuVideNode *create() override;
};
