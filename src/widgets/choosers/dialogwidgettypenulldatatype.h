#pragma once

#include "widgets/choosers/dialogwidgettypedoubleitalic.h"

#include <memory>

/// The chooser for the data type of a union's field: its entry "NULL" stands for the null NodeId.
class DialogWidgetTypeNullDataType final : public DialogWidgetTypeDoubleItalic
{
    Q_OBJECT

public:
    explicit DialogWidgetTypeNullDataType(QWidget *parent = nullptr);
    ~DialogWidgetTypeNullDataType() override;

private:
    std::unique_ptr<ZuVideNode> m_pNullDataTypeNode;
};
