#include "dialogwidgetwritemask.h"

#include "widgets/fields/dialogwritemask.h"

#include <QLineEdit>

DialogWidgetWriteMask::DialogWidgetWriteMask(quint32 mask, QWidget *parent)
    : DialogWidgetMask(mask, 0xFFFFFFFF, parent)
{
    // A line edit reports the edit first, so the mask is the new one by now.
    connect(lineEdit(), &QLineEdit::textChanged, this,
            [this] { emit sigMaskChanged(maskValue()); });
}

void DialogWidgetWriteMask::sltButtonClicked()
{
    DialogWriteMask dialog(maskValue(), this);
    connect(&dialog, &DialogMask::sigSendMask, this, &DialogWidgetMask::sltSetMask);
    dialog.exec();
}

#include "moc_dialogwidgetwritemask.cpp"
