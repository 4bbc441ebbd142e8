#include "dialogwidgetaccesslevel.h"

#include "nodes/zuvidenode.h"
#include "widgets/fields/dialogaccesslevel.h"

DialogWidgetAccessLevel::DialogWidgetAccessLevel(quint32 mask, QWidget *parent)
    : DialogWidgetMask(mask, 0xFF, parent)
{
    DialogWidgetMask::setNewMask(mask); // with the names of its bits
    connect(this, &DialogWidgetMask::sigMaskChanged, this,
            [this] { emit sigAccessLevelMask(maskValue()); });
}

QString DialogWidgetAccessLevel::getMaskText() const
{
    return ZuVideNode::accessLevelToString(quint8(maskValue()));
}

void DialogWidgetAccessLevel::sltButtonClicked()
{
    DialogAccessLevel dialog(maskValue(), this);
    connect(&dialog, &DialogMask::sigSendMask, this, &DialogWidgetMask::sltSetMask);
    dialog.exec();
}

#include "moc_dialogwidgetaccesslevel.cpp"
