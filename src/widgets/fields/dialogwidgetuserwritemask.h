#pragma once

#include "widgets/fields/dialogwidgetwritemask.h"

/// The UserWriteMask attribute. It follows the WriteMask; once the user chose its bits in the
/// dialog, it only loses those that the WriteMask loses.
class DialogWidgetUserWriteMask final : public DialogWidgetWriteMask
{
    Q_OBJECT

public:
    DialogWidgetUserWriteMask(quint32 userWriteMask, quint32 writeMask, QWidget *parent = nullptr);

    void sltSetWriteMask(quint32 writeMask);
    /// Takes the mask as the user's choice: the field follows no more.
    void sltSetMask(quint32 mask);

protected:
    void sltButtonClicked() override;

private:
    void adjustMask();

    quint32 m_iUserWriteMask;
    quint32 m_iWriteMask;
    bool m_bFollowing = true;
};
