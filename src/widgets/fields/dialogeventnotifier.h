#pragma once

#include "widgets/fields/dialogmask.h"

/// The bits of an EventNotifier.
class DialogEventNotifier final : public DialogMask
{
    Q_OBJECT

public:
    explicit DialogEventNotifier(quint32 mask, QWidget *parent = nullptr);
};
