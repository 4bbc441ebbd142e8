#pragma once

#include "widgets/choosers/dialogwidgettypedoubleroot.h"

/// A type chooser over one or two roots whose tree shows abstract types in italics, and asks before
/// it takes one.
class DialogWidgetTypeDoubleItalic : public DialogWidgetTypeDoubleRoot
{
    Q_OBJECT

public:
    using DialogWidgetTypeDoubleRoot::DialogWidgetTypeDoubleRoot;

protected:
    [[nodiscard]] DialogBrowseNode *createBrowseDialog() override;
};
