#pragma once

#include "documents/datatypes/abstractdatatypedocument.h"

class EnumeratedDataTypeModel;
class QButtonGroup;
struct EnumContent;

/// The table of an enumeration's values, below the buttons that say how they are numbered.
class AbstractEnumeratedDataTypeDocument : public AbstractDataTypeDocument
{
    Q_OBJECT

protected:
    explicit AbstractEnumeratedDataTypeDocument(QWidget *parent);

    [[nodiscard]] EnumeratedDataTypeModel *table() const { return m_pTable; }
    /// In a new table.
    void showValues(const EnumContent &content);
    void setValuesEnabled(bool enabled);

    bool checkBeforeAccept() override;
    [[nodiscard]] QString refusal() const override;

private:
    void addNumberingButtons();
    void sltNumberingChosen(int numbering);

    EnumeratedDataTypeModel *m_pTable = nullptr;
    QButtonGroup *m_pNumbering;
};
