#pragma once

#include "widgets/fields/dialogwidgetmask.h"

/// The AccessLevel attribute.
class DialogWidgetAccessLevel : public DialogWidgetMask
{
    Q_OBJECT

public:
    explicit DialogWidgetAccessLevel(quint32 mask, QWidget *parent = nullptr);

    [[nodiscard]] QString getMaskText() const override;

signals:
    /// Comes with sigMaskChanged().
    void sigAccessLevelMask(quint32 mask);

protected:
    void sltButtonClicked() override;
};
