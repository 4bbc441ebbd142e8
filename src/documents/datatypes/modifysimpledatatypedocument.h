#pragma once

#include "documents/datatypes/abstractdatatypedocument.h"

/// Edits a data type that is no enumeration, option set or structure.
class ModifySimpleDataTypeDocument final : public AbstractDataTypeDocument
{
    Q_OBJECT

public:
    explicit ModifySimpleDataTypeDocument(ZuVideNode *node, QWidget *parent = nullptr);

signals:
    /// The user asks for the document of a new option set below the type.
    void addOptionSet(ZuVideNode *type);

private:
    void reset() override;
    ZuVideNode *create() override;
    void sltAddOptionSetType();
};
