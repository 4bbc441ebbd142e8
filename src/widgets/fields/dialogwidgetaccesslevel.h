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
    /// The user typed a number, or chose the bits in the dialog.
    void sigAccessLevelMask(quint32 mask);

protected:
    void sltButtonClicked() override;

private:
    void sltAccessLevelMaskChanged(const QString &text);
};
