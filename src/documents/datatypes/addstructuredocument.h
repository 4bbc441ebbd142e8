#pragma once

#include "documents/datatypes/abstractstructureddatatypedocument.h"

/// Adds a structure or union with its encodings and, if the user wants one, a VariableType.
class AddStructureDocument final : public AbstractStructuredDataTypeDocument
{
    Q_OBJECT

public:
    explicit AddStructureDocument(ZuVideNode *supertype, QWidget *parent = nullptr);

private:
    ZuVideNode *create() override;
};
