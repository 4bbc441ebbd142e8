/*
 * Keeps the user's write bits within the write mask. While m_bFollowing is set, a new write mask
 * is taken over whole; a choice in the dialog ends that through sltSetMask().
 */
#include "dialogwidgetuserwritemask.h"

#include "widgets/fields/dialoguserwritemask.h"

DialogWidgetUserWriteMask::DialogWidgetUserWriteMask(quint32 userWriteMask, quint32 writeMask,
                                                     QWidget *parent)
    : DialogWidgetWriteMask(userWriteMask, parent)
    , m_iUserWriteMask(userWriteMask)
    , m_iWriteMask(writeMask)
{
    setWindowTitle(tr("UserWriteMask"));
}

void DialogWidgetUserWriteMask::sltSetWriteMask(quint32 writeMask)
{
    m_iWriteMask = writeMask;
    if (m_bFollowing)
        m_iUserWriteMask = writeMask;
    adjustMask();
}

void DialogWidgetUserWriteMask::sltSetMask(quint32 mask)
{
    m_iUserWriteMask = mask;
    m_bFollowing = false;
    // The class is named, or the slot would call itself.
    DialogWidgetMask::sltSetMask(mask);
    emit sigMaskChanged(mask);
}

void DialogWidgetUserWriteMask::sltButtonClicked()
{
    DialogUserWriteMask dialog(maskValue(), m_iWriteMask, this);
    connect(&dialog, &DialogMask::sigSendMask, this, &DialogWidgetUserWriteMask::sltSetMask);
    dialog.exec();
}

void DialogWidgetUserWriteMask::adjustMask()
{
    // After the choice 0x5, the write mask 0x4 leaves 0x4; the lost bit stays lost when the mask
    // grows again.
    m_iUserWriteMask &= m_iWriteMask;
    setNewMask(m_iUserWriteMask);
}

#include "moc_dialogwidgetuserwritemask.cpp"
