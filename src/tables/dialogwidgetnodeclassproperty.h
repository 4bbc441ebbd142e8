#pragma once

#include "widgets/fields/dialogwidgetnodeclass.h"

/// Chooses the class of a child among those that its parent may have, or none.
class DialogWidgetNodeClassProperty final : public DialogWidgetNodeClass
{
    Q_OBJECT

public:
    explicit DialogWidgetNodeClassProperty(ZuVideNode::NodeClass parentClass,
                                           QWidget *parent = nullptr);

    void reset() override;

private:
    ZuVideNode::NodeClass m_eParentClass;
};
