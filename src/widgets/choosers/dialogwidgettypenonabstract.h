#pragma once

#include "widgets/choosers/dialogwidgettypeitalicabstract.h"

/// A type chooser in whose tree abstract types cannot be selected.
class DialogWidgetTypeNonAbstract final : public DialogWidgetTypeItalicAbstract
{
    Q_OBJECT

public:
    using DialogWidgetTypeItalicAbstract::DialogWidgetTypeItalicAbstract;

protected:
    [[nodiscard]] DialogBrowseNode *createBrowseDialog() override;
};
