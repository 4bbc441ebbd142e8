/*
 * Shows the mask by the names of its bits and lets a modal dialog change it.
 */
#include "dialogwidgeteventnotifier.h"

#include "nodes/zuvidenode.h"
#include "widgets/fields/dialogeventnotifier.h"

DialogWidgetEventNotifier::DialogWidgetEventNotifier(quint32 mask, QWidget *parent)
    : DialogWidgetMask(mask, 0xFF, parent)
{
    // The base constructor cannot do this, as a virtual call from there does not reach
    // getMaskText() of this class.
    DialogWidgetMask::setNewMask(mask); // with the names of its bits
}

QString DialogWidgetEventNotifier::getMaskText() const
{
    return ZuVideNode::eventNotifierToString(quint8(maskValue()));
}

void DialogWidgetEventNotifier::sltButtonClicked()
{
    DialogEventNotifier dialog(maskValue(), this);
    connect(&dialog, &DialogMask::sigSendMask, this, &DialogWidgetMask::sltSetMask);
    dialog.exec();
}

#include "moc_dialogwidgeteventnotifier.cpp"
