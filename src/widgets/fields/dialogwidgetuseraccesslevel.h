#pragma once

#include "widgets/fields/dialogwidgetaccesslevel.h"

/// The UserAccessLevel attribute. It follows the AccessLevel; once the user chose its bits in the
/// dialog, it only loses those that the AccessLevel loses.
class DialogWidgetUserAccessLevel final : public DialogWidgetAccessLevel
{
    Q_OBJECT

public:
    /// Starts with the bits that both have.
    DialogWidgetUserAccessLevel(quint32 userAccessLevel, quint32 accessLevel,
                                QWidget *parent = nullptr);

    /// Lets the field follow again.
    void setNewMask(quint32 mask) override;
    void sltReceivedAccessLevel(quint32 accessLevel);

protected:
    void sltButtonClicked() override;

private:
    void sltUserAccessLevelChanged(quint32 mask);
    void updateUserAccessMask();

    quint32 m_iAccessLevel;
    quint32 m_iUserAccessLevel;
    bool m_bSetByUser = false;
};
