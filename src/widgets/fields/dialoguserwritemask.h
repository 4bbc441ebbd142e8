#pragma once

#include "widgets/fields/dialogwritemask.h"

/// The bits of a UserWriteMask: the boxes of those that the node's WriteMask lacks are cleared.
class DialogUserWriteMask final : public DialogWriteMask
{
    Q_OBJECT

public:
    DialogUserWriteMask(quint32 mask, quint32 writeMask, QWidget *parent = nullptr);
};
