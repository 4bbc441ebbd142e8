#pragma once

#include "widgets/choosers/dialogwidgettype.h"

/// A type chooser over one or two roots. It keeps the recent types of any roots.
class DialogWidgetTypeDoubleRoot : public DialogWidgetType
{
    Q_OBJECT

public:
    /// The second root may be null.
    DialogWidgetTypeDoubleRoot(ZuVideNode *first, ZuVideNode *second, QWidget *parent = nullptr);

    /// As setRootNode(), which leaves the chooser without a second root.
    void setRootNodes(ZuVideNode *first, ZuVideNode *second);

protected:
    [[nodiscard]] RecentTypes::Preset preset() const override;
    [[nodiscard]] DialogBrowseNode *createBrowseDialog() override;
};
