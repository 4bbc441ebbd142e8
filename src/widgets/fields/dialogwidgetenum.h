#pragma once

#include "core/uanodeid.h"

#include <QWidget>

class QComboBox;

/// Chooses a value of an enumeration among its EnumStrings or EnumValues.
class DialogWidgetEnum : public QWidget
{
    Q_OBJECT

public:
    explicit DialogWidgetEnum(const UaNodeId &dataTypeId, QWidget *parent = nullptr);

    /// -1 when nothing is chosen.
    [[nodiscard]] int value() const;
    /// A value that the enumeration lacks leaves nothing chosen.
    void setValue(int value);
    /// Leaves nothing chosen.
    void clear();

signals:
    /// Also for the changes of the setter.
    void enumChanged();

private:
    QComboBox *m_pBox;
};
