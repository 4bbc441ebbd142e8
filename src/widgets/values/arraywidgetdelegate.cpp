/*
 * Opens an editor for the data type that the model names, and passes values between the model's
 * cells and the base delegate, with Null standing for the empty row in both directions.
 */
#include "arraywidgetdelegate.h"

#include "widgets/values/arraymodel.h"
#include "widgets/values/dialogwidgetvalue2.h"

QWidget *ArrayWidgetDelegate::createEditor(QWidget *parent, const QStyleOptionViewItem &option,
                                           const QModelIndex &index) const
{
    const UaNodeId dataType = UaNodeId::fromString(index.data(ArrayModel::DataTypeRole).toString());
    return openValueEditor(new DialogWidgetValue2(dataType, -1, parent), option, index);
}

UaValue ArrayWidgetDelegate::cellValue(const QModelIndex &index) const
{
    // The row at arrayLength() is the one behind the last entry.
    if (index.row() == static_cast<const ArrayModel *>(index.model())->arrayLength())
        return {};
    return index.data(ArrayModel::ValueRole).value<UaValue>();
}

void ArrayWidgetDelegate::setCellValue(QAbstractItemModel *model, const QModelIndex &index,
                                       const UaValue &value, bool /*isEntered*/) const
{
    // A new entry that is taken back is the empty row again.
    if (value.isNull())
        static_cast<ArrayModel *>(model)->sltRemoveChild(index.siblingAtRow(index.row() + 1));
    // The row removed above lies behind this one, so the index still fits.
    model->setData(index, QVariant::fromValue(value), ArrayModel::ValueRole);
}
