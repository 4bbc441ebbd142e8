#pragma once

#include "widgets/fields/dialogmask.h"

/// The bits of a WriteMask.
class DialogWriteMask : public DialogMask
{
    Q_OBJECT

public:
    explicit DialogWriteMask(quint32 mask, QWidget *parent = nullptr);
};
