/*
 * Keeps the user's access bits within a second mask, the access level. Each new level recomputes
 * the field through updateUserAccessMask(), and m_bSetByUser tells whether the user's bits or all
 * defined ones are the starting point.
 */
#include "dialogwidgetuseraccesslevel.h"

#include "widgets/fields/dialoguseraccesslevel.h"

DialogWidgetUserAccessLevel::DialogWidgetUserAccessLevel(quint32 userAccessLevel,
                                                         quint32 accessLevel, QWidget *parent)
    : DialogWidgetAccessLevel(userAccessLevel & accessLevel, parent)
    , m_iAccessLevel(accessLevel)
    , m_iUserAccessLevel(maskValue())
{}

void DialogWidgetUserAccessLevel::setNewMask(quint32 mask)
{
    DialogWidgetAccessLevel::setNewMask(mask);
    m_bSetByUser = false;
}

void DialogWidgetUserAccessLevel::sltReceivedAccessLevel(quint32 accessLevel)
{
    m_iAccessLevel = accessLevel;
    updateUserAccessMask();
}

void DialogWidgetUserAccessLevel::sltButtonClicked()
{
    DialogUserAccessLevel dialog(maskValue(), m_iAccessLevel, this);
    connect(&dialog, &DialogMask::sigSendMask, this,
            &DialogWidgetUserAccessLevel::sltUserAccessLevelChanged);
    dialog.exec();
}

void DialogWidgetUserAccessLevel::sltUserAccessLevelChanged(quint32 mask)
{
    sltSetMask(mask);
    m_iUserAccessLevel = mask;
    m_bSetByUser = true;
}

void DialogWidgetUserAccessLevel::updateUserAccessMask()
{
    constexpr quint32 definedBits = 0x7F;
    // Level 0x83 without a choice gives 0x03. After the choice 0x01, level 0x02 gives 0, and a
    // later level does not bring the lost bit back.
    m_iUserAccessLevel = m_iAccessLevel & (m_bSetByUser ? m_iUserAccessLevel : definedBits);
    // The base class is named because the override would reset m_bSetByUser and so forget the
    // user's choice.
    DialogWidgetAccessLevel::setNewMask(m_iUserAccessLevel);
}

#include "moc_dialogwidgetuseraccesslevel.cpp"
