#pragma once

#include "widgets/fields/dialogmask.h"

/// The bits of an AccessLevel.
class DialogAccessLevel : public DialogMask
{
    Q_OBJECT

public:
    explicit DialogAccessLevel(quint32 mask, QWidget *parent = nullptr);
};
