/*
 * A mask field for eight bits that shows their names and opens its own dialog.
 */
#pragma once

#include "widgets/fields/dialogwidgetmask.h"

/// The EventNotifier attribute.
class DialogWidgetEventNotifier final : public DialogWidgetMask
{
    Q_OBJECT

public:
    explicit DialogWidgetEventNotifier(quint32 mask, QWidget *parent = nullptr);

    [[nodiscard]] QString getMaskText() const override;

protected:
    void sltButtonClicked() override;
};
