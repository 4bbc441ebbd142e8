#pragma once

#include "widgets/choosers/dialogwidgettypeitalicabstract.h"

/// A type chooser in which abstract types cannot be chosen.
class DialogWidgetTypeNonAbstract final : public DialogWidgetTypeItalicAbstract
{
    Q_OBJECT

public:
    using DialogWidgetTypeItalicAbstract::DialogWidgetTypeItalicAbstract;

protected:
    [[nodiscard]] DialogBrowseNode *createBrowseDialog() override;
    [[nodiscard]] bool takesAbstractTypes() const override { return false; }
};
