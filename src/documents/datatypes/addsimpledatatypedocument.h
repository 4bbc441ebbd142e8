#pragma once

#include "documents/datatypes/abstractdatatypedocument.h"

/// Adds a data type that has neither values nor fields.
class AddSimpleDataTypeDocument final : public AbstractDataTypeDocument
{
    Q_OBJECT

public:
    explicit AddSimpleDataTypeDocument(ZuVideNode *supertype, QWidget *parent = nullptr);

private:
    ZuVideNode *create() override;
    void sltAddSubtype() override;
};
