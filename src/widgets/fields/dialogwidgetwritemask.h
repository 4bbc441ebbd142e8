#pragma once

#include "widgets/fields/dialogwidgetmask.h"

/// The WriteMask attribute.
class DialogWidgetWriteMask : public DialogWidgetMask
{
    Q_OBJECT

public:
    explicit DialogWidgetWriteMask(quint32 mask, QWidget *parent = nullptr);

signals:
    /// For every change of the text, also that of setNewMask(). It hides the signal of
    /// DialogWidgetMask, which reports the edits: name the class when connecting.
    void sigMaskChanged(quint32 mask);

protected:
    void sltButtonClicked() override;
};
