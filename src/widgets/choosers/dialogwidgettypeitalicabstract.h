#pragma once

#include "widgets/choosers/dialogwidgettype.h"

/// A type chooser that leaves abstract types out of the recent ones. Its tree shows them in
/// italics, and asks before it takes one.
class DialogWidgetTypeItalicAbstract : public DialogWidgetType
{
    Q_OBJECT

public:
    explicit DialogWidgetTypeItalicAbstract(ZuVideNode *root, QWidget *parent = nullptr);

protected:
    [[nodiscard]] RecentTypes::Preset preset() const override;
    [[nodiscard]] DialogBrowseNode *createBrowseDialog() override;
};
