#pragma once

#include "documents/datatypes/abstractbitfielddocument.h"

/// Edits an option set.
class ModifyBitfieldDocument final : public AbstractBitfieldDocument
{
    Q_OBJECT

public:
    explicit ModifyBitfieldDocument(ZuVideNode *node, QWidget *parent = nullptr);

    /// Emits ok() only when there was nothing to apply: after edits the document stays open.
    bool saveDocument() override;

private:
    void reset() override;
    QList<ValueUpdate::Change> valueChanges() const override;
    ZuVideNode *create() override;
};
