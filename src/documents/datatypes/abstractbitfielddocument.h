#pragma once

#include "documents/datatypes/abstractdatatypedocument.h"

class OptionSetModel;
struct EnumContent;

/// The table of an option set's bits, of which the supertype says how many there can be.
class AbstractBitfieldDocument : public AbstractDataTypeDocument
{
    Q_OBJECT

protected:
    explicit AbstractBitfieldDocument(QWidget *parent);

    [[nodiscard]] OptionSetModel *table() const { return m_pTable; }
    /// In a new table.
    void showBits(const EnumContent &bits);
    /// Option sets below OptionSet are structures, and have encodings as those do.
    [[nodiscard]] static bool needsEncodings(const ZuVideNode *supertype);

    [[nodiscard]] QString refusal() const override;
    void newParentNode(ZuVideNode *oldParent, ZuVideNode *newParent) override;

private:
    OptionSetModel *m_pTable = nullptr;
};
