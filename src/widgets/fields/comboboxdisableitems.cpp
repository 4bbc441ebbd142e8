#include "comboboxdisableitems.h"

#include <QStandardItemModel>

void ComboBoxDisableItems::setItemEnabled(int row, bool enabled)
{
    const auto *items = qobject_cast<QStandardItemModel *>(model());
    QStandardItem *item = items ? items->item(row) : nullptr;
    if (!item)
        return;
    item->setEnabled(enabled);
    item->setSelectable(enabled);
    item->setData(enabled ? QVariant() : palette().color(QPalette::Disabled, QPalette::Text),
                  Qt::ForegroundRole);
}

void ComboBoxDisableItems::setAllItemsEnabled(bool enabled)
{
    for (int row = 0; row < count(); ++row)
        setItemEnabled(row, enabled);
}

#include "moc_comboboxdisableitems.cpp"
