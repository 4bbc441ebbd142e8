#pragma once

#include "widgets/values/valuecelldelegate.h"

/// Edits the entries of an ArrayModel. Its empty row counts as the Null value.
class ArrayWidgetDelegate final : public ValueCellDelegate
{
public:
    using ValueCellDelegate::ValueCellDelegate;

    [[nodiscard]] QWidget *createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                                        const QModelIndex &index) const override;

protected:
    [[nodiscard]] UaValue cellValue(const QModelIndex &index) const override;
    void setCellValue(QAbstractItemModel *model, const QModelIndex &index, const UaValue &value,
                      bool isEntered) const override;
};
