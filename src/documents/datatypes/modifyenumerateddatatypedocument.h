/*
 * Form for an existing enumeration: it loads the stored values, works out what changed entries
 * mean for existing data, and can refuse to replace a property.
 */
#pragma once

#include "documents/datatypes/abstractenumerateddatatypedocument.h"

/// Edits an enumeration.
class ModifyEnumeratedDataTypeDocument final : public AbstractEnumeratedDataTypeDocument
{
    Q_OBJECT

public:
    explicit ModifyEnumeratedDataTypeDocument(ZuVideNode *node, QWidget *parent = nullptr);

private:
    void reset() override;
    QList<ValueUpdate::Change> valueChanges() const override;
    QString refusal() const override;
    ZuVideNode *create() override;
};
